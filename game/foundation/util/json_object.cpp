/*
 * Reads a lenient form of JSON into JSONObject and JSONArray and writes both back as text. Reading
 * is recursive: the constructors pull characters from one shared JSONTokener, whose NextValue
 * builds nested objects and arrays with those same constructors. Unquoted words pass through
 * StringToValue, which recognizes numbers and leaves the rest as text. The getters convert on
 * demand, which makes up for this loose typing. Writing has two paths: JSONObject::ToString is
 * compact and uses ValueToString, while Write can indent and uses WriteValue. Errors surface as
 * JSONException, except that both ToString calls answer with an empty text.
 */
#include "game/foundation/util/json_object.h"

#include <charconv>

#include "game/prelude.h"

namespace zr {

namespace {

// Reading recurses once per nested object or array, so this limit bounds the use of the stack:
// level 200 is accepted, level 201 throws.
constexpr int kDeepest = 200;

template <class T>
const T* is(const JSONValue& value) {
    // Null when the value holds another type, so one call serves as both test and access.
    return std::get_if<T>(&value);
}

/// A value as plain text: what `GetString` answers.
std::string textOf(const JSONValue& value) {
    if (const auto* number = is<int>(value)) return engine::toText(*number);
    if (const auto* number = is<double>(value)) return engine::toText(*number);
    if (const auto* truth = is<bool>(value)) return engine::toText(*truth);
    if (const auto* text = is<std::string>(value)) return *text;
    if (const auto* object = is<std::shared_ptr<JSONObject>>(value)) return (*object)->ToString();
    if (const auto* array = is<std::shared_ptr<JSONArray>>(value)) return (*array)->ToString();
    // An unset value gives an empty text here, as does a JSONString; the writers handle both
    // before they come to this function.
    return is<JSONNull>(value) ? "null" : "";
}

std::string ownJson(const JSONString& value) {
    try {
        // Whatever standard exception a foreign implementation throws leaves as a JSONException,
        // so callers have one type to catch.
        return value.ToJSONString();
    } catch (const std::exception& error) { throw JSONException(error.what()); }
}

/// The digits as a 32-bit number in base 8 or 16. Such numbers may use the sign bit.
std::optional<int> parseBits(std::string_view digits, int base) {
    // Unsigned, so that eight hex digits fit: "FFFFFFFF" is read as 4294967295 and returned as -1.
    uint32_t bits = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), bits, base);
    // The whole text must be digits of the base. "12g" in base 16 gives nothing, and neither does
    // an empty text or a ninth significant hex digit.
    if (error != std::errc() || end != digits.data() + digits.size()) return std::nullopt;
    return int(bits);
}

std::string hex4(char32_t code) {
    std::string digits = engine::format("{0:X}", uint32_t(code));
    // 0x85 becomes "0085". The `min` keeps the subtraction from wrapping around if there are more
    // than four digits.
    return std::string(4 - std::min<size_t>(4, digits.size()), '0') + digits;
}

/// Two escaped halves are one letter.
std::u32string joinHalves(std::u32string_view text) {
    std::u32string joined;
    for (const char32_t c : text) {
        // D83C followed by DF89 becomes 0x10000 + (0x3C << 10) + 0x389 = 0x1F389. A half without
        // its partner goes through unchanged.
        if (c >= 0xDC00 && c < 0xE000 && !joined.empty() && joined.back() >= 0xD800 && joined.back() < 0xDC00)
            joined.back() = 0x10000 + ((joined.back() - 0xD800) << 10) + (c - 0xDC00);
        else
            joined += c;
    }
    return joined;
}

std::string quote(const std::string& text, bool escapeOdd) {
    std::u32string result = U"\"";
    char32_t before = 0;
    for (const char32_t c : engine::decodeUtf8(text)) {
        constexpr std::u32string_view kNamed = U"\b\t\n\f\r", kNames = U"btnfr";
        if (const size_t named = kNamed.find(c); named != kNamed.npos)
            result += {U'\\', kNames[named]};
        else if (c == '"' || c == '\\' || (c == '/' && before == '<'))
            result += {U'\\', c};
        else if (escapeOdd && (c < 32 || (c >= 0x80 && c < 0xA0) || (c >= 0x2000 && c < 0x2100)))
            result += U"\\u" + engine::decodeUtf8(hex4(c));
        else if (c >= 32)
            result += c;
        before = c;
    }
    return engine::encodeUtf8(result + U'"');
}

/// The common shape of objects and arrays: one entry stays on the line, several get lines of their own.
template <class Entries, class WriteEntry>
void writeAll(std::string& writer, char open, char close, const Entries& entries, size_t count, int indentFactor,
              int indent, WriteEntry writeEntry) {
    writer += open;
    bool first = true;
    for (const auto& entry : entries) {
        if (!std::exchange(first, false)) writer += ',';
        // With a factor of 2 at indent 0, two entries get a line each at indent 2 and the closing
        // bracket returns to 0. A lone entry stays on the line, so its content keeps the outer
        // indent.
        if (count > 1) {
            if (indentFactor > 0) writer += '\n';
            JSONObject::Indent(writer, indent + indentFactor);
        }
        writeEntry(entry, count > 1 ? indent + indentFactor : indent);
    }
    if (count > 1) {
        if (indentFactor > 0) writer += '\n';
        JSONObject::Indent(writer, indent);
    }
    writer += close;
}

}

JSONTokener::Level::Level(JSONTokener& tokener) : tokener(tokener) {
    // The check stands before the increment because a constructor that throws gets no destructor
    // call, which would leave the depth raised for good.
    if (tokener.depth_ >= kDeepest) throw tokener.SyntaxError("Nested too deep");
    ++tokener.depth_;
}

// Decoded up front, so `index` in error messages counts letters and not bytes.
JSONTokener::JSONTokener(std::string_view text) : reader(engine::decodeUtf8(text)) {}

char32_t JSONTokener::Next() {
    // After a Back the same character is delivered again without moving `position_`. At the end of
    // the text the result is 0 and `index` stays, so reading on does no harm.
    if (std::exchange(useLastChar, false)) {
        if (lastChar != 0) ++index;
        return lastChar;
    }
    lastChar = position_ < reader.size() ? reader[position_++] : 0;
    if (lastChar != 0) ++index;
    return lastChar;
}

std::u32string JSONTokener::Next(int n) {
    std::u32string taken;
    while (int(taken.size()) < n) {
        const char32_t c = Next();
        if (c == 0) throw SyntaxError("Substring bounds error");
        taken += c;
    }
    return taken;
}

void JSONTokener::Back() {
    // There is room for one character only, so a Next must come between two calls.
    if (useLastChar || index <= 0) throw JSONException("Stepping back two steps is not supported");
    --index;
    useLastChar = true;
}

char32_t JSONTokener::NextClean() {
    for (;;)
        if (const char32_t c = Next(); c == 0 || c > ' ') return c;
}

std::string JSONTokener::NextString(char32_t quote) {
    std::u32string text;
    for (;;) {
        char32_t c = Next();
        if (c == quote) return engine::encodeUtf8(joinHalves(text));
        if (c == 0 || c == '\n' || c == '\r') throw SyntaxError("Unterminated string");
        if (c == '\\') {
            c = Next();
            // Parallel strings again: the name at an index stands for the character at the same
            // index.
            constexpr std::u32string_view kNames = U"bfnrt\"'\\/", kNamed = U"\b\f\n\r\t\"'\\/";
            if (const size_t named = kNames.find(c); c != 0 && named != kNames.npos) {
                c = kNamed[named];
            } else if (c == 'u') {
                const auto code = parseBits(engine::encodeUtf8(Next(4)), 16);
                if (!code) throw SyntaxError("Illegal escape.");
                c = char32_t(*code);
            } else {
                throw SyntaxError("Illegal escape.");
            }
        }
        text += c;
    }
}

JSONValue JSONTokener::NextValue() {
    char32_t c = NextClean();
    switch (c) {
        case '"':
        case '\'': return NextString(c);
        // The bracket is put back because the constructor checks for it itself.
        case '{': Back(); return std::make_shared<JSONObject>(*this);
        case '[':
        case '(': Back(); return std::make_shared<JSONArray>(*this);
        default: break;
    }
    std::u32string word;
    // A bare word may contain blanks and ends at a separator or a control character: in `a b : 1`
    // the key is read as "a b " and trimmed afterwards.
    for (; c >= ' ' && std::u32string_view(U",:]}/\\\"[{;=#").find(c) == std::u32string_view::npos; c = Next())
        word += c;
    // The separator belongs to the caller, which looks for it next. At the end of the text there
    // is nothing to put back.
    if (c != 0) Back();
    const std::string text = engine::trim(engine::encodeUtf8(word));
    if (text.empty()) throw SyntaxError("Missing value");
    return JSONObject::StringToValue(text);
}

JSONException JSONTokener::SyntaxError(const std::string& message) const { return JSONException(message + ToString()); }
std::string JSONTokener::ToString() const { return engine::concat(" at character ", index); }

JSONObject::JSONObject(std::string_view text) {
    // Reading stops at the matching brace; what follows it is not looked at.
    JSONTokener tokener(text);
    *this = JSONObject(tokener);
}

JSONObject::JSONObject(JSONTokener& tokener) {
    const JSONTokener::Level level(tokener);
    if (tokener.NextClean() != '{') throw tokener.SyntaxError("A JSONObject text must begin with '{'");
    for (;;) {
        const char32_t c = tokener.NextClean();
        // Also reached behind a separator, so `{a:1,}` is accepted.
        if (c == '}') return;
        if (c == 0) throw tokener.SyntaxError("A JSONObject text must end with '}'");
        tokener.Back();
        // Keys are read like values and turned back into text, so they need no quotes. An unquoted
        // 0x10 becomes the key "16", and two spellings of one number count as duplicates.
        const std::string key = textOf(tokener.NextValue());
        if (tokener.NextClean() != ':') throw tokener.SyntaxError("Expected a ':' after a key");
        PutOnce(key, tokener.NextValue());
        const char32_t next = tokener.NextClean();
        if (next == '}') return;
        if (next != ',' && next != ';') throw tokener.SyntaxError("Expected a ',' or '}'");
    }
}

JSONValue JSONObject::Opt(const std::string& key) const {
    // A missing key gives an unset value, where Get throws.
    const JSONValue* value = map.Get(key);
    return value ? *value : JSONValue();
}

const JSONValue& JSONObject::Get(const std::string& key) const {
    if (const JSONValue* value = map.Get(key)) return *value;
    throw JSONException("JSONObject[" + Quote(key) + "] not found.");
}

int JSONObject::GetInt(const std::string& key) const {
    const JSONValue& value = Get(key);
    if (const auto* number = is<int>(value)) return *number;
    if (const auto* truth = is<bool>(value)) return *truth;
    std::optional<int> number;
    if (const auto* text = is<std::string>(value)) number = engine::tryParseInt(*text);
    if (const auto* broken = is<double>(value)) {
        // Halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4. The range is checked
        // before the cast, which would be undefined for a double outside of int; NaN fails the
        // check too.
        const double rounded = engine::roundHalfEven(*broken);
        if (rounded >= INT32_MIN && rounded <= INT32_MAX) number = int(rounded);
    }
    if (number) return *number;
    throw JSONException("JSONObject[" + Quote(key) + "] is not an int.");
}

float JSONObject::GetFloat(const std::string& key) const {
    // Each kind of value takes the way through its text, so 3 and "3" give the same number.
    if (const auto number = engine::tryParseFloat(textOf(Get(key)))) return *number;
    throw JSONException("JSONObject[" + Quote(key) + "] is not an Float.");
}

bool JSONObject::GetBool(const std::string& key) const {
    const JSONValue& value = Get(key);
    if (const auto* truth = is<bool>(value)) return *truth;
    if (const auto* number = is<int>(value)) return *number != 0;
    if (const auto* number = is<double>(value)) return *number != 0;
    if (const auto* text = is<std::string>(value)) {
        // An unquoted true is stored as text by StringToValue and becomes a truth value only here.
        // Case and outer blanks do not matter.
        const std::string word = engine::lower(engine::trim(*text));
        if (word == "true" || word == "false") return word == "true";
    }
    throw JSONException("JSONObject[" + Quote(key) + "] is not a Boolean.");
}

std::string JSONObject::GetString(const std::string& key) const { return textOf(Get(key)); }

std::shared_ptr<JSONObject> JSONObject::GetJSONObject(const std::string& key) const {
    if (const auto* object = is<std::shared_ptr<JSONObject>>(Get(key))) return *object;
    throw JSONException("JSONObject[" + Quote(key) + "] is not a JSONObject.");
}

JSONObject& JSONObject::Put(const std::string& key, JSONValue value) {
    // Putting an unset value removes the key, whereas JSONNull is stored and written as null.
    if (is<std::monostate>(value))
        map.Remove(key);
    else
        map.Put(key, std::move(value));
    return *this;
}

JSONObject& JSONObject::PutOnce(const std::string& key, JSONValue value) {
    // An unset value is ignored before the check for duplicates, so it neither throws nor removes
    // what is there.
    if (is<std::monostate>(value)) return *this;
    if (HasKey(key)) throw JSONException("Duplicate key \"" + key + "\"");
    return Put(key, std::move(value));
}

std::string JSONObject::ToString() const {
    try {
        std::string text = "{";
        for (auto& [key, value] : map) {
            // The opening brace alone has size 1, so a longer text means that an entry came
            // before.
            if (text.size() > 1) text += ',';
            text += Quote(key) + ':' + ValueToString(value);
        }
        // One value that fails to write empties the whole result, so callers never get half an
        // object.
        return text + '}';
    } catch (const std::exception&) { return ""; }
}

std::string& JSONObject::Write(std::string& writer, int indentFactor, int indent) const {
    writeAll(writer, '{', '}', map, size_t(Length()), indentFactor, indent, [&](auto& entry, int inner) {
        writer += Quote(entry.key) + ':';
        if (indentFactor > 0) writer += ' ';
        WriteValue(writer, entry.value, indentFactor, inner);
    });
    return writer;
}

std::string JSONObject::Quote(const std::string& text) { return quote(text, false); }
std::string& JSONObject::Quote(const std::string& text, std::string& writer) { return writer += quote(text, true); }

// Decides by the first character whether a word can be a number, so true and null stay text.
// "0x1F" gives 31, "010" is octal and gives 8, "1e3" gives the double 1000. What no parser accepts
// comes back as the text it was.
JSONValue JSONObject::StringToValue(const std::string& text) {
    if (text.empty() || std::string_view("0123456789+-.").find(text[0]) == std::string_view::npos) return text;
    if (text[0] == '0') {
        const bool hexadecimal = text.size() > 2 && (text[1] == 'x' || text[1] == 'X');
        const auto number = hexadecimal ? parseBits(std::string_view(text).substr(2), 16) : parseBits(text, 8);
        // A failed octal reading is no error: "0.5" stops at the dot and falls through to the
        // double below.
        if (number) return *number;
    }
    const std::string_view digits = std::string_view(text).substr(text[0] == '+' && text.size() > 1 ? 1 : 0);
    // The plus was cut off above, so "+-5" would otherwise pass as -5.
    if (digits.size() < text.size() && digits[0] == '-') return text;
    if (text.find_first_of(".eE") == text.npos) {
        if (const auto number = engine::tryParseInt(digits)) return *number;
    } else if (const auto number = engine::tryParseDouble(digits)) {
        return *number;
    }
    return text;
}

std::string JSONObject::ValueToString(const JSONValue& value) {
    if (is<std::monostate>(value) || is<JSONNull>(value)) return "null";
    if (const auto* own = is<std::shared_ptr<JSONString>>(value)) {
        std::string json = ownJson(**own);
        // Stricter than WriteValue, which writes an empty quoted text in this case.
        if (json.empty()) throw JSONException("Bad value from toJSONString: ");
        return json;
    }
    // Doubles are written in quotes, so 1.5 comes out as "1.5" in quotes; GetFloat reads it back
    // from the text.
    if (is<double>(value) || is<std::string>(value)) return Quote(textOf(value));
    return textOf(value);
}

std::string JSONObject::NumberToString(int number) { return engine::toText(number); }

std::string& JSONObject::WriteValue(std::string& writer, const JSONValue& value, int indentFactor, int indent) {
    if (const auto* object = is<std::shared_ptr<JSONObject>>(value))
        return (*object)->Write(writer, indentFactor, indent);
    if (const auto* array = is<std::shared_ptr<JSONArray>>(value)) return (*array)->Write(writer, indentFactor, indent);
    if (const auto* own = is<std::shared_ptr<JSONString>>(value)) {
        const std::string json = ownJson(**own);
        return json.empty() ? Quote("", writer) : writer += json;
    }
    if (is<double>(value) || is<std::string>(value)) return Quote(textOf(value), writer);
    // An unset value needs its own case because textOf would give an empty text and leave a gap
    // behind the key.
    return writer += is<std::monostate>(value) ? "null" : textOf(value);
}

JSONArray::JSONArray(JSONTokener& tokener) {
    const JSONTokener::Level level(tokener);
    if (tokener.NextClean() != '[') throw tokener.SyntaxError("A JSONArray text must start with '['");
    for (;;) {
        const char32_t c = tokener.NextClean();
        if (c == ']') return;
        // At the end of the text nothing is put back; NextValue then finds no word and throws
        // "Missing value".
        if (c != 0) tokener.Back();
        // A comma in place of a value stands for null: `[1,,2]` has three items. The comma was put
        // back, so the check below still finds it. A comma right before the closing bracket adds
        // no item.
        myArrayList.push_back(c == ',' ? JSONObject::NULL_VALUE : tokener.NextValue());
        const char32_t next = tokener.NextClean();
        if (next == ']') return;
        if (next != ',') throw tokener.SyntaxError("Expected a ',' or ']'");
    }
}

std::string JSONArray::ToString(int indentFactor) const {
    std::string text;
    try {
        return Write(text, indentFactor, 0);
    } catch (const std::exception&) { return ""; }
}

std::string& JSONArray::Write(std::string& writer, int indentFactor, int indent) const {
    writeAll(writer, '[', ']', myArrayList, myArrayList.size(), indentFactor, indent,
             [&](auto& value, int inner) { JSONObject::WriteValue(writer, value, indentFactor, inner); });
    return writer;
}

}
