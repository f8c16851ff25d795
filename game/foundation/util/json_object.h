#pragma once
#include <memory>
#include <stdexcept>
#include <string>
#include <variant>
#include <vector>

#include "engine/core/ordered_map.h"
#include "engine/core/text.h"

/// JSON by the rules of the partners that still speak it: lenient to read (bare words, single quotes, ";" between
/// members), and written with "True", "False" and every float as a string. All else uses "engine/data/json.h".
namespace zr {

class JSONObject;
class JSONArray;

struct JSONException : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// A value that brings its own JSON.
struct JSONString {
    virtual ~JSONString() = default;
    virtual std::string ToJSONString() const = 0;
};

struct CharAtExtention {
    static std::string CharAt(const std::string& s, int index) {  ///< empty outside the text
        const std::u32string text = engine::decodeUtf8(s);
        return index >= 0 && size_t(index) < text.size() ? engine::encodeUtf8(text.substr(size_t(index), 1)) : "";
    }
};

struct JSONNull {
    bool operator==(const JSONNull&) const = default;
};

/// The first kind is none: no value at all, unlike the null value.
using JSONValue = std::variant<std::monostate, JSONNull, int, double, bool, std::string, std::shared_ptr<JSONObject>,
                               std::shared_ptr<JSONArray>, std::shared_ptr<JSONString>>;

/// A dictionary whose entries are never replaced, only removed.
template <class K, class V>
class Map {
public:
    void Put(const K& key, V value) {
        if (entries_.contains(key)) throw std::invalid_argument("the key is in the map already");
        entries_.set(key, std::move(value));
    }
    const V* Get(const K& key) const { return entries_.find(key); }
    void Remove(const K& key) { entries_.erase(key); }
    int GetSize() const { return int(entries_.size()); }
    std::vector<K> GetKeys() const { return entries_.keys(); }
    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }

private:
    engine::OrderedMap<K, V> entries_;
};

/// Reads a text value by value.
class JSONTokener {
public:
    explicit JSONTokener(std::string_view text);
    char32_t Next();             ///< 0 at the end
    std::u32string Next(int n);  ///< exactly so many
    void Back();                 ///< one character, once after each reading
    char32_t NextClean();        ///< behind any blanks
    std::string NextString(char32_t quote);
    JSONValue NextValue();
    JSONException SyntaxError(const std::string& message) const;  ///< with the place
    std::string ToString() const;

private:
    friend class JSONObject;
    friend class JSONArray;
    struct Level {  // counts how deep a text is nested, so that none can overflow the stack
        explicit Level(JSONTokener& tokener);
        ~Level() { --tokener.depth_; }
        JSONTokener& tokener;
    };
    std::u32string reader;
    size_t position_ = 0;
    int index = 0, depth_ = 0;
    char32_t lastChar = 0;
    bool useLastChar = false;
};

class JSONObject {
public:
    static inline const JSONValue NULL_VALUE = JSONNull();

    JSONObject() = default;
    explicit JSONObject(std::string_view text);
    explicit JSONObject(JSONTokener& tokener);

    JSONValue Opt(const std::string& key) const;  ///< none when absent
    // These throw a JSONException that names the key when it is absent or of another kind.
    const JSONValue& Get(const std::string& key) const;
    int GetInt(const std::string& key) const;
    float GetFloat(const std::string& key) const;
    bool GetBool(const std::string& key) const;
    std::string GetString(const std::string& key) const;
    std::shared_ptr<JSONObject> GetJSONObject(const std::string& key) const;

    bool HasKey(const std::string& key) const { return map.Get(key) != nullptr; }
    std::vector<std::string> GetKeys() const { return map.GetKeys(); }
    int Length() const { return map.GetSize(); }
    void Remove(const std::string& key) { map.Remove(key); }
    JSONObject& Put(const std::string& key, JSONValue value);      ///< none removes; a present key is refused
    JSONObject& PutOnce(const std::string& key, JSONValue value);  ///< the same with a message that names the key

    std::string ToString() const;  ///< compact; empty when a value cannot be written
    std::string& Write(std::string& writer, int indentFactor, int indent) const;

    static std::string Quote(const std::string& text);
    static std::string& Quote(const std::string& text, std::string& writer);  ///< also escapes odd characters
    static JSONValue StringToValue(const std::string& text);                  ///< of a bare word
    static std::string ValueToString(const JSONValue& value);
    static std::string NumberToString(int number);
    static std::string& WriteValue(std::string& writer, const JSONValue& value, int indentFactor, int indent);
    static void Indent(std::string& writer, int count) { writer.append(size_t(count), ' '); }

private:
    Map<std::string, JSONValue> map;
};

class JSONArray {
public:
    std::vector<JSONValue> myArrayList;

    JSONArray() = default;
    explicit JSONArray(JSONTokener& tokener);
    int Length() const { return int(myArrayList.size()); }
    std::string ToString() const { return ToString(0); }
    std::string ToString(int indentFactor) const;
    std::string& Write(std::string& writer, int indentFactor, int indent) const;
};

}
