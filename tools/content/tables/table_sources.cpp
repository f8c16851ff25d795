#include <filesystem>

#include "engine/data/commented_json.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "tools/content/tables/tables.h"

namespace content {

namespace {

using engine::Any;

/// "Food.jsonl", "maps/5/Food.jsonl" and "Food/drinks.jsonl" all belong to Food.
std::string tableOf(const std::filesystem::path& file) {
    const std::string name = file.stem();
    return std::isupper(uint8_t(name[0])) ? name : file.parent_path().filename().string();
}

/// Takes the entries of one file in their order, and gives each row the columns that it shares with others.
class FileReader {
public:
    FileReader(std::string name, std::vector<SourceRow>& rows, Report& report)
        : name_(std::move(name)), rows_(rows), report_(report) {}

    void read(std::string_view text) {
        const engine::CommentedJson source(text);
        size_t done = 0;
        for (const auto& object : source.objects) {
            if (object.begin < done) continue;  // inside a row
            expectBlank(source.plain, done, object.begin);
            take(std::string_view(source.plain).substr(object.begin, object.end - object.begin), placeOf(object.line));
            done = object.end;
        }
        expectBlank(source.plain, done, source.plain.size());
    }

private:
    std::string placeOf(ptrdiff_t line) const { return engine::concat(name_, ":", line); }

    void expectBlank(std::string_view text, size_t from, size_t to) {
        const size_t at = text.find_first_not_of(" \t\r\n", from);
        if (at < to)
            report_.error(placeOf(1 + std::ranges::count(text.substr(0, at), '\n')),
                          "a row is written as {\"column\": value, …}");
    }

    void take(std::string_view text, const std::string& place) {
        try {
            const Any entry = engine::parseJson(text);
            if (entry.map().size() == 1 && entry["defaults"].isMap())
                defaults_ = entry["defaults"];
            else if (entry.map().size() == 1 && entry["group"].isMap())
                group_ = entry["group"];
            else
                rows_.push_back({withShared(entry), place});
        } catch (const engine::DataError& fault) { report_.error(place, fault.what()); }
    }

    Any withShared(const Any& own) const {
        Any::Map columns;
        for (const Any* layer : {&defaults_, &group_, &own})
            for (const auto& [column, value] : layer->map()) columns.set(column, value);
        return columns;
    }

    std::string name_;
    std::vector<SourceRow>& rows_;
    Report& report_;
    Any defaults_, group_;
};

}

Sources readTables(Build& build) {
    Sources tables;
    for (const std::string& file : build.sources("tables"))
        if (file.ends_with(".jsonl"))
            FileReader(file.substr(build.source.size() + 1), tables[tableOf(file)], build.report)
                .read(engine::files::read(file).value_or(""));
    return tables;
}

}
