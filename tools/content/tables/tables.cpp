#include "tools/content/tables/tables.h"

#include <algorithm>
#include <array>
#include <set>

#include "engine/core/text.h"
#include "engine/data/files.h"
#include "engine/data/json.h"
#include "engine/data/nrbf.h"
#include "engine/data/property_list.h"
#include "game/config/tables/all.h"
#include "tools/content/tables/shorthand.h"

namespace content {

namespace {

using engine::Any;
using engine::concat;

struct Language {
    std::string_view column;  ///< in the rows of texts
    std::string_view name;    ///< ends the name of its file; English has the plain one
};
constexpr std::array<Language, 8> kLanguages{{{"en", ""},
                                              {"de", "German"},
                                              {"fr", "French"},
                                              {"es", "Spanish"},
                                              {"pt", "Portuguese"},
                                              {"ja", "Japanese"},
                                              {"ko", "Korean"},
                                              {"zh", "ChineseTraditional"}}};

std::map<std::string, std::string, std::less<>> places;  // "FoodConfigTemplateByte:5101" → "tables/Food.jsonl:3"

bool isPlain(const Any& value) { return value.isText() || value.isNumber(); }

std::string plainText(const Any& value) {
    if (value.isText()) return value.get<std::string>();
    return value.isInteger() ? engine::toText(value.get<int64_t>()) : engine::toText(value.get<double>());
}

std::string textOf(const Any& value) {
    if (isPlain(value)) return plainText(value);
    if (!value.isList() || !std::ranges::all_of(value.list(), isPlain)) return engine::writeJson(value);
    std::vector<std::string> entries;
    for (const Any& entry : value.list()) entries.push_back(plainText(entry));
    return concat("[", engine::joinTexts(entries, ","), "]");
}

/// Puts a written value into a column; throws with what was expected there.
void setColumn(const engine::Field& column, const Any& value, void* row) {
    void* to = column.in(row);
    switch (column.type->kind) {
        case engine::Kind::Text:
            if (value.isNone() || value.isBool()) break;
            *static_cast<std::string*>(to) = textOf(value);
            return;
        case engine::Kind::Int:
            if (!value.isInteger() || value.get<int64_t>() != value.get<int>()) break;
            *static_cast<int*>(to) = value.get<int>();
            return;
        case engine::Kind::Float:
            if (!value.isNumber()) break;
            *static_cast<float*>(to) = value.get<float>();
            return;
        default:
            if (!value.isBool()) break;
            *static_cast<bool*>(to) = value.get<bool>();
            return;
    }
    const char* expected = column.type->kind == engine::Kind::Text    ? "a text, a number or a list"
                           : column.type->kind == engine::Kind::Int   ? "a whole number"
                           : column.type->kind == engine::Kind::Float ? "a number"
                                                                      : "true or false";
    throw engine::DataError(concat("expected ", expected, ", not ", engine::writeJson(value)));
}

/// The rows of a table in their binary form. All faults are reported; what has one is left out.
std::string compile(const zr::TableInfo& table, const std::vector<SourceRow>& rows, Report& report) {
    const engine::FieldType& list = *table.rows;
    const engine::TypeInfo& rowType = list.item->record();
    const engine::Field& keyColumn = *rowType.field("key");
    void* all = list.create();
    size_t count = 0;
    for (const SourceRow& source : rows) {
        list.resize(all, count + 1);
        void* row = list.at(all, count);
        for (const auto& [name, value] : source.columns.map()) {
            const engine::Field* column = rowType.field(name);
            try {
                if (!column) throw engine::DataError("there is no such column");
                setColumn(*column, expandShorthand(name, value), row);
            } catch (const engine::DataError& fault) {
                report.error(source.place, concat("\"", name, "\": ", fault.what()));
            }
        }
        const std::string& key = *static_cast<const std::string*>(keyColumn.in(row));
        if (key.empty())
            report.error(source.place, "a row needs a \"key\"");
        else if (const auto [known, isNew] = places.try_emplace(concat(table.name, ":", key), source.place); !isNew)
            report.error(source.place, concat("the key \"", key, "\" stands at ", known->second, " already"));
        else
            ++count;
    }
    list.resize(all, count);
    const std::string bytes = engine::writeTable(all, list, table.name, table.rowName());
    list.destroy(all);
    return bytes;
}

/// The marks in a text that code replaces: %d, %s, {0} …
std::multiset<std::string> marks(const std::string& text) {
    std::multiset<std::string> found;
    for (size_t i = 0; i + 1 < text.size(); ++i) {
        if (text[i] == '%' && (text[i + 1] == 'd' || text[i + 1] == 's')) found.insert(text.substr(i, 2));
        if (text[i] == '{') found.insert(text.substr(i, 3));
    }
    return found;
}

/// One row of texts holds all languages, so that none can be forgotten. Line breaks become the two characters that the
/// game unfolds.
void buildTexts(Build& build, const zr::TableInfo& table, const std::vector<SourceRow>& rows) {
    for (const Language& language : kLanguages) {
        std::vector<SourceRow> texts;
        for (const SourceRow& row : rows) {
            const std::string text = row.columns[language.column].get<std::string>();
            const auto fault = [&](std::string_view what) {
                build.report.error(row.place, concat("\"", language.column, "\": ", what));
            };
            if (text.empty()) fault("every text needs all eight languages");
            if (text.find('\\') != std::string::npos) fault("no backslash; a line break is written as \\n in JSON");
            if (text.ends_with(':')) fault("a blank belongs behind the colon, since something follows it");
            if (marks(text) != marks(row.columns["en"].get<std::string>()))
                fault("%d, %s, {0} and {1} must stand in it exactly as in English");
            texts.push_back(
                {Any::Map{{"key", row.columns["key"]}, {"text", engine::replaceAll(text, "\n", "\\n")}}, row.place});
        }
        if (!language.name.empty())
            std::erase_if(places, [&](auto& place) { return place.first.starts_with(table.name); });
        const std::string ending = language.name.empty() ? "" : concat("_", language.name);
        build.update(concat("Config/", table.name, ending), compile(table, texts, build.report));
    }
    for (const SourceRow& row : rows)
        for (const auto& [name, text] : row.columns.map())
            if (name != "key" && std::ranges::find(kLanguages, name, &Language::column) == kLanguages.end())
                build.report.error(row.place, concat("\"", name, "\" is no language of the game"));
}

/// What the billing service knows of the shop: its products at their prices. Offers that are bought once only are not
/// consumed.
void buildProducts(Build& build, const std::vector<SourceRow>& shop, const std::vector<SourceRow>& offers) {
    std::set<std::string> once;
    for (const SourceRow& offer : offers)
        if (offer.columns["productType"] == Any(2)) once.insert(textOf(offer.columns["product_id"]));
    Any::List products;
    for (const SourceRow& row : shop) {
        const std::string id = textOf(row.columns["product_id"]);
        products.push_back(Any::Map{{"productID", id},
                                    {"productType", once.contains(id) ? "2" : "1"},
                                    {"productPrice", engine::format("${0:F2}", row.columns["price"].get<double>())}});
    }
    build.update("store/productInfo.plist", engine::writePropertyList(products));
}

}

std::string sourceName(std::string_view table) {
    for (const std::string_view ending : {"ConfigTemplateByte", "ConfigTemlateByte", "TemplateByte"})
        if (table.ends_with(ending)) return std::string(table.substr(0, table.size() - ending.size()));
    return std::string(table);
}

std::string placeOf(std::string_view table, std::string_view key) {
    const auto place = places.find(concat(table, ":", key));
    return place == places.end() ? concat(sourceName(table), " ", key) : place->second;
}

void buildTables(Build& build) {
    places.clear();
    Sources tables = readTables(build);
    generateLevels(build, tables);
    buildProducts(build, tables["Shop"], tables["SpecialOffer"]);
    for (const zr::TableInfo& table : zr::allTables()) {
        const std::string name = sourceName(table.name);
        const std::vector<SourceRow> rows = std::move(tables[name]);
        tables.erase(name);
        if (name == "Locale")
            buildTexts(build, table, rows);
        else
            build.update(concat("Config/", table.name), compile(table, rows, build.report));
    }
    for (const auto& [name, rows] : tables)
        if (!rows.empty()) build.report.error(rows[0].place, concat("there is no table ", name));
}

}
