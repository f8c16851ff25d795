#pragma once
#include <string>
#include <string_view>

#include "engine/data/fields.h"

/// Three ways to write JSON, one reader. A text that does not parse throws DataError and changes nothing; nesting
/// deeper than 200 is a syntax error.
namespace engine {

struct DataError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Record form (save data, assets, requests): exactly the listed fields in their order, enumerations as numbers, an
// absent text as "". Reading goes by name: absent members keep what they had, unknown ones are ignored.
std::string writeRecord(const void* value, const FieldType& type);
void readRecord(std::string_view text, void* value, const FieldType& type);
template <class T>
std::string toRecordJson(const T& value) {
    return writeRecord(&value, fieldType<T>());
}
template <class T>
void readRecordJson(std::string_view text, T& onto) {  ///< members that the text lacks stay as they are
    T result = onto;
    readRecord(text, &result, fieldType<T>());
    onto = std::move(result);
}
template <class T>
T fromRecordJson(std::string_view text) {
    T value{};
    readRecord(text, &value, fieldType<T>());
    return value;
}

// Mapping form (saved dictionaries, table cells, layouts, replies): also maps and lists on top; map keys as texts, none
// as null (a record's empty text too). Integers and floats convert to each other, order is kept both ways.
std::string writeMapping(const void* value, const FieldType& type);
void readMapping(std::string_view text, void* value, const FieldType& type);
template <class T>
std::string toJson(const T& value) {
    return writeMapping(&value, fieldType<T>());
}
template <class T>
T fromJson(std::string_view text) {
    T value{};
    readMapping(text, &value, fieldType<T>());
    return value;
}

/// The text as a tree that keeps whole numbers, texts and missing members apart.
Any parseJson(std::string_view text);
/// Free form: a tree written compactly in its own order; invalid UTF-8 is replaced.
std::string writeJson(const Any& tree);
/// The same over several lines, for people.
std::string writeJsonPretty(const Any& tree);

/// A tree onto a value, by the rules of the mapping form. `place` leads the messages: "tables/food.json:12". References
/// are set by `refs`; without it they stay as they are.
using ReadRef = std::function<void(const Any& from, void* field, const FieldType& type, const std::string& place)>;
void assign(const Any& tree, void* value, const FieldType& type, const std::string& place = "",
            const ReadRef& refs = {});

}
