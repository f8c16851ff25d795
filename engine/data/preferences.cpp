/*
 * Keeps typed values under text keys in memory and stores them as one line with a check sum
 * followed by JSON. The constructor loads the file through load() and parse(), and turns to the
 * copy beside it if the file is missing or damaged. Setters change `values_` alone; save() writes
 * the file, then the copy, and only then lets `saved_` follow. Since load() puts a damaged file
 * aside before anything new is written, a save does not overwrite it.
 */
#include "engine/data/preferences.h"

#include <algorithm>
#include <filesystem>

#include "engine/core/faults.h"
#include "engine/data/digest.h"
#include "engine/data/files.h"
#include "engine/data/json.h"

namespace engine {

namespace {
/// One line with a check sum, then `{"key": [type, value] …}`. A file cut in the middle is seen at once.
constexpr std::string_view kFirstLine = "copper-ladle-preferences ";

// Throws on whatever does not fit, and load() takes that as damage. The first line must be written
// just as save() does it, because the check sum is compared as text.
OrderedMap<std::string, Preferences::Value> parse(std::string_view text) {
    const size_t line = text.find('\n');
    if (!text.starts_with(kFirstLine) || line == std::string_view::npos) throw DataError("it has no first line");
    const std::string_view body = text.substr(line + 1);
    // The first line's fixed part has no line break, so `line` lies behind it and the subtraction
    // cannot wrap.
    if (text.substr(kFirstLine.size(), line - kFirstLine.size()) != toText(crc32(body)))
        throw DataError("its check sum is wrong");
    OrderedMap<std::string, Preferences::Value> values;
    const Any tree = parseJson(body);  // outlives the loop, which a temporary would not
    for (const auto& [key, entry] : tree.map()) {
        const Any::List& pair = entry.list();
        // An entry that is no pair gets the type "" and falls through to the error below.
        const std::string type = pair.size() == 2 ? pair[0].get<std::string>() : "";
        // The letter decides, not the look of the number: ["f", 1] comes back as the float 1,
        // which JSON alone could not tell from an int.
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

std::string copyOf(const std::string& file) { return file + ".copy"; }

/// Empty when there is no such file, or when it was damaged and has been put aside.
std::optional<OrderedMap<std::string, Preferences::Value>> load(const std::string& file) {
    std::error_code ignored;
    // Looks at a link itself, so one whose target is gone does not count as a missing file. Other
    // errors do not either; they go on to the read.
    if (std::filesystem::symlink_status(file, ignored).type() == std::filesystem::file_type::not_found) return {};
    const std::optional<std::string> text = files::read(file);
    if (!text) throw std::runtime_error(concat("the save ", file, " cannot be opened; it is left as it is"));
    try {
        return parse(*text);
    } catch (const std::exception& error) {
        const std::string damage = concat("the save ", file, " is damaged (", error.what(), ")");
        const std::optional<std::string> aside = files::putAside(file);
        // Without this the caller would go on as if there were no save, and the next one would
        // replace the damaged file.
        if (!aside) throw std::runtime_error(damage + " and cannot be put aside");
        logFault(damage, " and is put aside as ", *aside);
        return {};
    }
}

/// Not flushed, so that a save waits for the disk only once: when power is lost, the file itself is whole.
void writeCopy(const std::string& file, std::string_view text) {
    files::Stream copy(copyOf(file));
    // Cut to the new length, so that a longer older copy leaves no tail. A failure is only logged,
    // as the file itself has been written by then.
    if (!copy.isOpen() || !copy.truncate(int64_t(text.size())) || !copy.write(text))
        logFault("the copy of the save ", file, " cannot be written");
}
}

Preferences::Preferences(std::string file) : file_(std::move(file)) {
    if (file_.empty()) return;
    if (const auto stored = load(file_)) {
        values_ = saved_ = *stored;
    } else if (const auto copy = load(copyOf(file_))) {
        // Saved again at once, so that the file exists beside its copy before the game changes
        // anything. If neither can be loaded, the values start empty.
        values_ = saved_ = *copy;
        logFault("the game goes on with the last good save, ", copyOf(file_));
        save();
    }
}

const Preferences::Value* Preferences::find(std::string_view key) const { return values_.find(key); }
// The stored type must match, here and in the two getters below: a float 2.0 under the key gives
// `otherwise`, not 2.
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

// On failure `saved_` and the old copy stay as they were and the new values remain in memory, so a
// later call can try again. Without a file name only `saved_` is updated.
bool Preferences::save() {
    if (!file_.empty()) {
        Any::Map entries;
        for (const auto& [key, value] : values_) {
            // In the order of the alternatives of Value, as index() picks the letter: int 0, float
            // 1, text 2. A change there must be made here and in parse().
            constexpr const char* kTypes[] = {"i", "f", "s"};
            entries.set(key, Any::List{kTypes[value.index()], std::visit([](const auto& v) { return Any(v); }, value)});
        }
        const std::string body = writeJson(entries);
        const std::string text = concat(kFirstLine, crc32(body), "\n", body);
        hasFailed_ = !files::replace(file_, text);
        if (hasFailed_) {
            logFault("the game cannot be saved as ", file_);
            return false;
        }
        // Comes after the file has been replaced, so that at least one of the two is whole at any
        // moment.
        writeCopy(file_, text);
    }
    saved_ = values_;
    return true;
}

}
