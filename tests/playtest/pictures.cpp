#include "engine/app/parts.h"
#include "engine/app/window.h"
#include "engine/draw/camera.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/texture.h"
#include "tests/playtest/command.h"
#include "tests/playtest/jobs.h"
#include "tests/playtest/screen_check.h"
#include "tests/playtest/tour.h"
#include "tests/playtest/watch.h"

namespace playtest {

namespace {

using engine::Any;
using engine::concat;
using engine::Pixels;
using enum engine::SystemLanguage;

std::map<std::string, const Tour*>& tours() {
    static std::map<std::string, const Tour*> all;
    return all;
}

struct Variant {
    std::string_view name;
    engine::SystemLanguage language = English;
    int width = 1280, height = 720;
};
constexpr Variant kVariants[] = {{"English"},
                                 {"20x9", English, 1600, 720},
                                 {"4x3", English, 1024, 768},
                                 {"German", German},
                                 {"French", French},
                                 {"Spanish", Spanish},
                                 {"Portuguese", Portuguese},
                                 {"Japanese", Japanese},
                                 {"Korean", Korean},
                                 {"ChineseTraditional", ChineseTraditional}};

/// Lends the game a painter for single frames: drawing them all would take most of the time.
class Photographer {
public:
    explicit Photographer(const Variant& variant)
        : window_({.width = variant.width, .height = variant.height, .offscreen = true}), painter_(window_.painter()) {}

    Pixels take() {
        auto& painter = engine::App::current()->parts().painter;
        painter.swap(painter_);
        const auto paint = [] {
            return engine::renderToPixels(engine::screen().windowWidth, engine::screen().windowHeight);
        };
        paint();  // texts are sharp from their second picture at one size on
        const Pixels pixels = paint();
        painter.swap(painter_);
        return pixels;
    }

private:
    engine::Window window_;
    std::unique_ptr<engine::Painter> painter_;
};

/// Returns the files that it wrote; an empty `folder` only checks.
Any play(const Tour& tour, const Variant& variant, uint64_t seed, const std::string& folder) {
    std::optional<Photographer> photographer;
    if (!folder.empty()) photographer.emplace(variant);
    TestGame::Options start = tour.start;
    start.seed = seed;
    start.language = variant.language;
    start.windowWidth = variant.width;
    start.windowHeight = variant.height;
    TestGame game(start);
    Flashes flashes;
    if (&variant == kVariants)  // they are the same in all
        game.engine().onStep = [&] {
            for (const std::string& fault : flashes.look()) ADD_FAILURE() << fault;
        };
    Watch watch;
    Any::List files;
    tour.play(game, [&](const std::string& name) {
        watch.look();
        for (const std::string& fault : screenFaults()) ADD_FAILURE() << name << ": " << fault;
        if (!photographer) return;
        const std::string file =
            concat(folder, "/", name, &variant == kVariants ? "" : concat("-", variant.name), ".png");
        if (!engine::writePng(file, photographer->take())) throw std::runtime_error(file + " cannot be written");
        files.push_back(file);
    });
    watch.comeToRest(game);
    return files;
}

void writeContactSheet(const std::vector<std::string>& files, const std::string& sheetFile) {
    constexpr int kWidth = 384, kHeight = 216, kGap = 6;
    const int count = int(files.size()), columns = int(std::ceil(std::sqrt(count)));
    Pixels sheet(columns * (kWidth + kGap), (count + columns - 1) / columns * (kHeight + kGap));
    for (int i = 0; i < count; ++i) {
        const Pixels whole = engine::decodePicture(engine::files::read(files[i]).value()).value();
        const float scale = std::min(float(kWidth) / float(whole.width), float(kHeight) / float(whole.height));
        const Pixels small = whole.scaledTo(int(float(whole.width) * scale), int(float(whole.height) * scale));
        for (int y = 0; y < small.height; ++y)
            std::copy_n(small.at(0, y), small.width * 4,
                        sheet.at(i % columns * (kWidth + kGap), i / columns * (kHeight + kGap) + y));
    }
    if (!engine::writePng(sheetFile, sheet)) throw std::runtime_error(sheetFile + " cannot be written");
}

}

Tour::Tour(std::string name, TestGame::Options start, Play play) : start(std::move(start)), play(std::move(play)) {
    if (!tours().try_emplace(name, this).second) throw std::logic_error("two tours are called " + name);
}

int pictures(const std::vector<std::string>& words) {
    const Arguments arguments(words, {"--tour", "--variant"});
    if (arguments.plain().size() != 1) throw std::runtime_error("pictures wants one folder to write into");
    const std::string folder = arguments.plain()[0], onlyVariant = arguments.text("--variant");
    const uint64_t seed = arguments.seed();
    engine::files::makeFolders(folder);

    std::vector<Job> jobs;
    for (const Variant& variant : kVariants) {
        if (!onlyVariant.empty() && variant.name != onlyVariant) continue;
        const std::string into = !onlyVariant.empty() || &variant == kVariants ? folder : "";
        for (const auto& [name, tour] : tours())
            if (name.starts_with(arguments.text("--tour")))
                jobs.push_back(
                    {concat("pictures ", folder, " --tour ", name, " --variant ", variant.name, " --seed ", seed),
                     [&variant, tour = tour, seed, into] { return play(*tour, variant, seed, into); }});
    }
    if (jobs.empty()) throw std::runtime_error("there is no such tour or variant");

    const std::vector<Outcome> outcomes = runJobs(jobs);
    std::vector<std::string> files;
    for (const Outcome& outcome : outcomes)
        for (const Any& file : outcome.result.list()) files.push_back(file.get<std::string>());
    if (!files.empty()) writeContactSheet(files, folder + "/contact-sheet.png");
    return conclude(concat(files.size(), " pictures in ", folder, "; tours"), outcomes);
}

}
