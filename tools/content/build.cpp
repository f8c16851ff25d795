#include "tools/content/build.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <filesystem>
#include <future>
#include <thread>

#include "engine/core/text.h"
#include "engine/data/files.h"

namespace content {

namespace fs = std::filesystem;

void Report::error(std::string_view place, std::string_view text) {
    const auto [line, isNew] = said_.insert(engine::concat(place, ": ", text, "\n"));
    if (isNew) std::fputs(line->c_str(), stderr);
}
void Report::note(std::string_view text) { std::printf("%.*s\n", int(text.size()), text.data()); }

bool Build::isUpToDate(const std::vector<std::string>& inputs, const std::vector<std::string>& outputs) {
    made.insert(outputs.begin(), outputs.end());
    std::error_code error;
    fs::file_time_type newest = fs::file_time_type::min();
    for (const std::string& input : inputs) newest = std::max(newest, fs::last_write_time(input, error));
    return std::ranges::all_of(outputs, [&](const std::string& output) {
        const auto written = fs::last_write_time(target + "/" + output, error);
        return !error && written >= newest;
    });
}

void Build::write(const std::string& path, std::string_view bytes) const {
    if (engine::files::replace(target + "/" + path, bytes)) return;
    std::error_code ignored;
    const bool isFull = fs::space(target, ignored).available < bytes.size();
    throw std::runtime_error(engine::concat(target, "/", path, " cannot be written: ",
                                            isFull ? "the disk is full" : "is it somebody else's, or read-only?"));
}

void Build::update(const std::string& path, std::string_view bytes) {
    made.insert(path);
    const std::string file = target + "/" + path;
    if (!engine::files::exists(file) || engine::files::read(file) != bytes) write(path, bytes);
}

void Build::removeStale() const {
    for (const std::string& file : engine::files::list(target, true))
        if (!made.contains(file.substr(target.size() + 1))) engine::files::remove(file);
}

std::vector<std::string> Build::sources(std::string_view folder) const {
    std::vector<std::string> all = engine::files::list(source + "/" + std::string(folder), true);
    std::ranges::sort(all);
    return all;
}

void spread(size_t count, const std::function<void(size_t)>& work) {
    std::atomic<size_t> next = 0;
    std::vector<std::future<void>> workers;
    for (unsigned i = 0; i < std::clamp(std::thread::hardware_concurrency(), 1u, 16u); ++i)
        workers.push_back(std::async(std::launch::async, [&] {
            for (size_t n = next++; n < count; n = next++) work(n);
        }));
    for (auto& worker : workers) worker.get();
}

void copyFiles(Build& build) {
    for (const std::string& file : build.sources(".")) {
        const std::string path = fs::relative(file, build.source).string();
        const std::string top = path.substr(0, path.find('/'));
        if (top == "tables" || top == "art" || top == "sounds" || path.ends_with(".md")) continue;
        if (const auto bytes = engine::files::read(file)) build.update(path, *bytes);
    }
}

}
