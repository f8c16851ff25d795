#include "engine/data/preferences.h"

#include <algorithm>

#include "engine/core/log.h"
#include "engine/data/digest.h"
#include "engine/data/files.h"
#include "engine/data/json.h"

namespace engine {

namespace {
/// One line with a check sum, then `{"key": [type, value] …}`. A file cut in the middle is seen at once.
constexpr std::string_view kFirstLine = "copper-ladle-preferences ";

OrderedMap<std::string, Preferences::Value> parse(std::string_view text) {
    const size_t line = text.find('\n');
    if (!text.starts_with(kFirstLine) || line == std::string_view::npos) throw DataError("it has no first line");
    const std::string_view body = text.substr(line + 1);
    if (text.substr(kFirstLine.size(), line - kFirstLine.size()) != toText(crc32(body)))
        throw DataError("its check sum is wrong");
    OrderedMap<std::string, Preferences::Value> values;
    const Any tree = parseJson(body);  // outlives the loop, which a temporary would not
    for (const auto& [key, entry] : tree.map()) {
        const Any::List& pair = entry.list();
        const std::string type = pair.size() == 2 ? pair[0].get<std::string>() : "";
        if (type == "i")
            values.set(key, pair[1].get<int>());
        else if (type == "f")
            values.set(key, pair[1].get<float>());
        else if (type == "s")
            values.set(key, pair[1].get<std::string>());
        else
            throw DataError(concat("the key ", key, " has no value"));
    }
    return values;
}
}

Preferences::Preferences(std::string file) : file_(std::move(file)) {
    if (file_.empty()) return;
    const std::optional<std::string> text = files::read(file_);
    if (!text) return;
    try {
        values_ = saved_ = parse(*text);
    } catch (const std::exception& error) {
        const std::string aside = file_ + ".damaged";
        logError("the stored preferences cannot be read (", error.what(), "); they are put aside as ", aside);
        files::rename(file_, aside);
    }
}

const Preferences::Value* Preferences::find(std::string_view key) const { return values_.find(key); }
int Preferences::getInt(std::string_view key, int otherwise) const {
    const Value* value = find(key);
    const int* found = value ? std::get_if<int>(value) : nullptr;
    return found ? *found : otherwise;
}
float Preferences::getFloat(std::string_view key, float otherwise) const {
    const Value* value = find(key);
    const float* found = value ? std::get_if<float>(value) : nullptr;
    return found ? *found : otherwise;
}
std::string Preferences::getText(std::string_view key, std::string otherwise) const {
    const Value* value = find(key);
    const std::string* found = value ? std::get_if<std::string>(value) : nullptr;
    return found ? *found : std::move(otherwise);
}
void Preferences::setInt(std::string_view key, int value) { values_.set(std::string(key), value); }
void Preferences::setFloat(std::string_view key, float value) { values_.set(std::string(key), value); }
void Preferences::setText(std::string_view key, std::string value) { values_.set(std::string(key), std::move(value)); }
bool Preferences::has(std::string_view key) const { return values_.contains(key); }
void Preferences::remove(std::string_view key) { values_.erase(key); }
void Preferences::clear() { values_.clear(); }

std::vector<std::string> Preferences::keys() const {
    std::vector<std::string> all = values_.keys();
    std::ranges::sort(all);
    return all;
}

bool Preferences::save() {
    if (!file_.empty()) {
        Any::Map entries;
        for (const auto& [key, value] : values_) {
            constexpr const char* kTypes[] = {"i", "f", "s"};
            entries.set(key, Any::List{kTypes[value.index()], std::visit([](const auto& v) { return Any(v); }, value)});
        }
        const std::string body = writeJson(entries);
        if (!files::replace(file_, concat(kFirstLine, crc32(body), "\n", body))) return false;
    }
    saved_ = values_;
    return true;
}

}
