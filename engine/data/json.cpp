/*
 * Converts between JSON text, trees of Any and typed values in memory that a FieldType describes.
 * Any is the middle stage both ways: parseJson builds a tree that read spreads over the value, and
 * tree turns a value into an Any that writeTree prints. Both directions switch over the same
 * kinds, so a change to how one kind is written needs its match in readInto. Bad input ends in a
 * DataError, which for typed values names the place, such as "items[2].name".
 */
#include "engine/data/json.h"

#include <cstring>
#include <limits>
#include <nlohmann/json.hpp>

#include "engine/core/log.h"
#include "engine/data/asset.h"

namespace engine {

namespace {

// Limits the containers open at once while parsing and, separately, the recursion of read.
constexpr int kDeepest = 200;

/// Builds the tree without recursion, so that no text can overflow the stack.
class TreeBuilder : public nlohmann::json_sax<nlohmann::json> {
public:
    // Filled when the outermost container closes, or at once if the whole text is a single plain
    // value.
    Any result;

    bool null() override { return put(Any()); }
    bool boolean(bool value) override { return put(value); }
    bool number_integer(number_integer_t value) override { return put(int64_t(value)); }
    bool number_unsigned(number_unsigned_t value) override {
        // The parser reports integers without a minus sign here. Up to 9223372036854775807 they
        // stay exact as int64_t; one more and the value becomes a double, which may round it.
        return value <= uint64_t(std::numeric_limits<int64_t>::max()) ? put(int64_t(value)) : put(double(value));
    }
    bool number_float(number_float_t value, const string_t&) override { return put(value); }
    bool string(string_t& value) override { return put(std::move(value)); }
    // The interface demands this method, but JSON text has no binary values.
    bool binary(binary_t&) override { return false; }
    bool start_object(size_t) override { return open(Any(Any::Map())); }
    bool start_array(size_t) override { return open(Any(Any::List())); }
    // The name waits here until its value is complete. If that value is a container, open puts a
    // fresh entry on top, so names inside it cannot overwrite this one.
    bool key(string_t& name) override {
        key_.back() = std::move(name);
        return true;
    }
    bool end_object() override { return close(); }
    bool end_array() override { return close(); }
    bool parse_error(size_t position, const std::string&, const nlohmann::detail::exception& error) override {
        std::string reason = error.what();
        // The library's message starts with its own tag in square brackets; everything up to the
        // first "] " is dropped, and a message without one stays whole.
        if (const size_t at = reason.find("] "); at != std::string::npos) reason.erase(0, at + 2);
        throw DataError(concat("no valid JSON at character ", uint64_t(position), ": ", reason));
    }

private:
    // Every finished value comes through here and lands in one of three places: the result if
    // nothing is open, else the end of the innermost list, or the innermost map under the name key
    // stored last.
    bool put(Any value) {
        if (open_.empty())
            result = std::move(value);
        else if (open_.back().isList())
            open_.back().editList().push_back(std::move(value));
        else
            open_.back().editMap().set(key_.back(), std::move(value));
        return true;
    }
    bool open(Any container) {
        // Checked before pushing, so 200 nested containers pass and the 201st throws.
        if (open_.size() >= kDeepest) throw DataError("no valid JSON: it is nested deeper than 200");
        open_.push_back(std::move(container));
        // Lists get an entry too, though they never use it, so that open_ and key_ stay equally
        // long and their last entries belong together.
        key_.emplace_back();
        return true;
    }
    // The container has to leave both stacks before put, so that its parent is on top again. In
    // {"a":[1]} the "]" takes off the list, "a" is the last key once more, and put stores the list
    // under it.
    bool close() {
        Any done = std::move(open_.back());
        open_.pop_back();
        key_.pop_back();
        return put(std::move(done));
    }
    std::vector<Any> open_;
    std::vector<std::string> key_;
};

void writeText(std::string& out, std::string_view text) {
    out += '"';
    std::string repaired;
    // The view is pointed at the repaired copy, which is declared outside the if because it must
    // live until the loop ends. Pure ASCII skips the copy.
    if (std::ranges::any_of(text, [](char c) { return uint8_t(c) >= 0x80; })) text = repaired = validUtf8(text);
    for (const char c : text) {
        switch (c) {
            case '"': out += "\\\""; break;
            case '\\': out += "\\\\"; break;
            case '\n': out += "\\n"; break;
            case '\r': out += "\\r"; break;
            case '\t': out += "\\t"; break;
            case '\b': out += "\\b"; break;
            case '\f': out += "\\f"; break;
            default:
                if (uint8_t(c) < 0x20) {
                    constexpr char kHex[] = "0123456789abcdef";
                    out += "\\u00";
                    out += kHex[c >> 4];
                    out += kHex[c & 15];
                } else {
                    out += c;
                }
        }
    }
    out += '"';
}

std::string numberText(double value, bool single) {
    if (!std::isfinite(value)) return "0";  // JSON knows no such numbers
    // A float of 0.1 widened to double is 0.10000000149011612, so a single is narrowed again
    // before it is turned into text.
    return single ? toText(float(value)) : toText(value);
}

// An indent of 0 puts everything on one line. The depth counts the containers around the value and
// serves the indentation alone.
void writeTree(std::string& out, const Any& value, int indent, int depth) {
    auto newLine = [&](int level) {
        if (indent) {
            out += '\n';
            out.append(size_t(level) * indent, ' ');
        }
    };
    // Integers are tested before numbers in general, as a double would lose digits beyond 2^53:
    // 9007199254740993 would come out as 9007199254740992.
    if (value.isNone())
        out += "null";
    else if (value.isBool())
        out += value.get<bool>() ? "true" : "false";
    else if (value.isInteger())
        out += toText(value.get<int64_t>());
    else if (value.isNumber())
        out += numberText(value.get<double>(), value.isSingle());
    else if (value.isText())
        writeText(out, value.get<std::string>());
    else if (value.isList()) {
        out += '[';
        bool first = true;
        for (const Any& item : value.list()) {
            // The exchange yields true for the first item alone, so a comma stands before each
            // later one and none trails.
            if (!std::exchange(first, false)) out += ',';
            newLine(depth + 1);
            writeTree(out, item, indent, depth + 1);
        }
        // An empty list stays "[]" even when indented, because the closing bracket moves to a new
        // line only after an item.
        if (!first) newLine(depth);
        out += ']';
    } else if (value.isMap()) {
        out += '{';
        bool first = true;
        for (auto& [key, item] : value.map()) {
            if (!std::exchange(first, false)) out += ',';
            newLine(depth + 1);
            writeText(out, key);
            out += indent ? ": " : ":";
            writeTree(out, item, indent, depth + 1);
        }
        if (!first) newLine(depth);
        out += '}';
    } else
        out += "null";
}

std::string colorText(Color c) {
    // Clamping keeps each part to two hex digits; 2.0 would otherwise give 510, which is 1FE. A
    // part of 0.5 gives 127.5, rounded to 128 and written as 80.
    auto byte = [](float part) { return int(std::lround(std::clamp(part, 0.f, 1.f) * 255)); };
    return format("#{0:X2}{1:X2}{2:X2}{3:X2}", byte(c.r), byte(c.g), byte(c.b), byte(c.a));
}

// Chooses how an empty text in a record member is written: Record keeps "", Mapping writes null.
// Readers need no such choice, since a text field takes both as empty.
enum class Form { Record, Mapping };

// JSON names are texts, so number keys are spelled out. An enum value without a name falls back to
// its number, which readKey accepts in turn. Any other key type must be a std::string, as the
// default case casts to it unchecked.
std::string keyText(const void* key, const FieldType& type) {
    switch (type.kind) {
        case Kind::Int: return toText(*static_cast<const int*>(key));
        case Kind::Int64: return toText(*static_cast<const int64_t*>(key));
        case Kind::Enum:
            if (type.names)
                if (const auto name = type.names().nameOf(*static_cast<const int*>(key)); !name.empty())
                    return std::string(name);
            return toText(*static_cast<const int*>(key));
        default: return *static_cast<const std::string*>(key);
    }
}

// Views the value as a row of floats whose count follows from its size: 12 bytes make 3. This
// holds only for types made of nothing but floats.
std::span<const float> floatsOf(const void* value, const FieldType& type) {
    return {static_cast<const float*>(value), type.size / sizeof(float)};
}

// Copies a value into an Any tree, descending through items, pointers and record fields. The form
// is handed down unchanged, so it also applies to records deep inside.
Any tree(const void* value, const FieldType& type, Form form) {
    switch (type.kind) {
        case Kind::Bool: return *static_cast<const bool*>(value);
        case Kind::Int:
        case Kind::Enum: return *static_cast<const int*>(value);
        case Kind::Int64: return *static_cast<const int64_t*>(value);
        case Kind::Float: return *static_cast<const float*>(value);
        case Kind::Double: return *static_cast<const double*>(value);
        case Kind::Text: return *static_cast<const std::string*>(value);
        case Kind::Any: return *static_cast<const Any*>(value);
        case Kind::Color: return colorText(*static_cast<const Color*>(value));
        case Kind::Vec2:
        case Kind::Vec3:
        case Kind::Vec4:
        case Kind::Border:
        case Kind::Rect: {
            Any::List parts;
            for (const float part : floatsOf(value, type)) parts.emplace_back(part);
            return parts;
        }
        case Kind::List: {
            Any::List items;
            const size_t count = type.count(value);
            items.reserve(count);
            // The accessor takes a mutable pointer, hence the cast in the loop body.
            for (size_t i = 0; i < count; ++i)
                items.push_back(tree(type.at(const_cast<void*>(value), i), *type.item, form));
            return items;
        }
        case Kind::Map: {
            Any::Map map;
            type.each(value, [&](const void* key, const void* item) {
                map.set(keyText(key, *type.key), tree(item, *type.item, form));
            });
            return map;
        }
        // The target is written in the pointer's place with no wrapper around it, and an empty
        // pointer becomes null; readInto mirrors both.
        case Kind::Pointer: {
            const void* item = type.look(value);
            return item ? tree(item, *type.item, form) : Any();
        }
        case Kind::Ref: {
            // Only assets have a path to stand for them; an empty reference or another kind of
            // object is written as null.
            auto* asset = dynamic_cast<Asset*>(getRef(value));
            return asset ? Any(asset->path()) : Any();
        }
        case Kind::Record: {
            const TypeInfo& info = type.record();
            // The hook gets the object itself with const cast away, so writing may change it. It
            // runs before the first field is read, so its changes reach the text.
            if (info.beforeWriting) info.beforeWriting(const_cast<void*>(value));
            Any::Map members;
            for (const Field& field : info.fields) {
                if (field.flags & NotStored) continue;
                Any member = tree(field.in(value), *field.type, form);
                // Affects direct members of a record: an empty text inside a list stays "" in both
                // forms.
                const bool absentText = form == Form::Mapping && member.isText() && member.get<std::string>().empty();
                members.set(field.name, absentText ? Any() : std::move(member));
            }
            return members;
        }
        case Kind::Opaque: break;
    }
    return {};
}

[[noreturn]] void wrong(const std::string& place, std::string_view expected, const Any& found) {
    std::string shown;
    writeTree(shown, found, 0, 0);
    // Long values are cut to 57 characters plus three dots, so the message shows at most 60.
    if (shown.size() > 60) shown = shown.substr(0, 57) + "...";
    throw DataError(concat(place, place.empty() ? "" : ": ", "expected ", expected, ", not ", shown));
}

// Declared ahead because readInto and read call each other; the default arguments stand here and
// may not be repeated at the definition.
void read(const Any& from, void* value, const FieldType& type, const std::string& place = "", int depth = 0,
          const ReadRef& refs = {});

void readKey(const std::string& text, void* key, const FieldType& type, const std::string& place) {
    switch (type.kind) {
        case Kind::Int:
            if (const auto number = tryParseInt(text)) {
                *static_cast<int*>(key) = *number;
                return;
            }
            // The key is passed on as a text value, so the message shows it in quotes.
            wrong(place, "a whole number as key", text);
        case Kind::Int64:
            if (const auto number = tryParseInt64(text)) {
                *static_cast<int64_t*>(key) = *number;
                return;
            }
            wrong(place, "a whole number as key", text);
        case Kind::Enum:
            // Names go first and numbers second, which takes back what keyText writes for a value
            // without a name.
            if (const auto known = type.names ? type.names().valueOf(text) : std::nullopt) {
                *static_cast<int*>(key) = *known;
                return;
            }
            if (const auto number = tryParseInt(text)) {
                *static_cast<int*>(key) = *number;
                return;
            }
            wrong(place, "a known name as key", text);
        default: *static_cast<std::string*>(key) = text;
    }
}

void readNumbers(const Any& from, void* value, const FieldType& type, const std::string& place) {
    const size_t count = type.size / sizeof(float);
    // A Vec3 also accepts two numbers: [1, 2] sets the first two parts and leaves the third as it
    // was. The other kinds need their exact count.
    const size_t least = type.kind == Kind::Vec3 ? 2 : count;
    if (!from.isList() || from.list().size() < least || from.list().size() > count)
        wrong(place, concat("a list of ", uint64_t(count), " numbers"), from);
    auto* parts = static_cast<float*>(value);
    for (size_t i = 0; i < from.list().size(); ++i) {
        if (!from.list()[i].isNumber()) wrong(place, "a number", from.list()[i]);
        parts[i] = from.list()[i].get<float>();
    }
}

// Fills the value in place as it goes, so a DataError halfway leaves the parts read before it
// already changed.
void readInto(const Any& from, void* value, const FieldType& type, const std::string& place, int depth,
              const ReadRef& refs) {
    switch (type.kind) {
        case Kind::Bool:
            if (from.isBool())
                *static_cast<bool*>(value) = from.get<bool>();
            else if (from.isNumber())
                *static_cast<bool*>(value) = from.get<double>() != 0;
            else
                wrong(place, "true or false", from);
            return;
        case Kind::Int:
            if (!from.isNumber()) wrong(place, "a whole number", from);
            // The comparison finds integers that do not fit: 3000000000 would wrap to -1294967296
            // in an int, so it goes through toInt as a double instead, as does a fraction like
            // 2.5.
            if (from.isInteger() && from.get<int64_t>() == int(from.get<int64_t>()))
                *static_cast<int*>(value) = from.get<int>();
            else
                *static_cast<int*>(value) = toInt(from.get<double>());
            return;
        case Kind::Int64:
            if (!from.isNumber()) wrong(place, "a whole number", from);
            *static_cast<int64_t*>(value) = from.get<int64_t>();
            return;
        case Kind::Float:
            if (!from.isNumber()) wrong(place, "a number", from);
            *static_cast<float*>(value) = from.get<float>();
            return;
        case Kind::Double:
            if (!from.isNumber()) wrong(place, "a number", from);
            *static_cast<double*>(value) = from.get<double>();
            return;
        case Kind::Text:
            // Takes back the null that the Mapping form writes for an empty text.
            if (from.isNone())
                static_cast<std::string*>(value)->clear();
            else if (from.isText())
                *static_cast<std::string*>(value) = from.get<std::string>();
            else
                wrong(place, "a text", from);
            return;
        case Kind::Enum:
            // An integer is taken without a look at the names, so unnamed values survive a round
            // trip. Unlike in readKey, a number in quotes is not tried as a number.
            if (from.isInteger()) {
                *static_cast<int*>(value) = from.get<int>();
            } else {
                const auto known =
                    from.isText() && type.names ? type.names().valueOf(from.get<std::string>()) : std::nullopt;
                if (!known) wrong(place, "a known name", from);
                *static_cast<int*>(value) = *known;
            }
            return;
        case Kind::Any: *static_cast<Any*>(value) = from; return;
        case Kind::Color: {
            const auto color = from.isText() ? readColor(from.get<std::string>()) : std::nullopt;
            if (!color) wrong(place, "a colour like \"#FFCC00\"", from);
            *static_cast<Color*>(value) = *color;
            return;
        }
        case Kind::Vec2:
        case Kind::Vec3:
        case Kind::Vec4:
        case Kind::Border:
        case Kind::Rect: return readNumbers(from, value, type, place);
        case Kind::List: {
            if (from.isNone()) return type.resize(value, 0);
            if (!from.isList()) wrong(place, "a list", from);
            type.resize(value, 0);  // no item keeps members of what stood there
            type.resize(value, from.list().size());
            // The index joins the place, so an error in the third item of "items" is reported at
            // "items[2]".
            for (size_t i = 0; i < from.list().size(); ++i)
                read(from.list()[i], type.at(value, i), *type.item, concat(place, "[", uint64_t(i), "]"), depth + 1,
                     refs);
            return;
        }
        case Kind::Map: {
            // Old entries go before anything is checked, so nothing is merged: afterwards the map
            // holds just what the JSON names.
            type.clear(value);
            if (from.isNone()) return;
            if (!from.isMap()) wrong(place, "an object", from);
            // One key object serves all entries, as readKey overwrites it each time. The
            // shared_ptr carries the matching destroy function and frees the key even when an
            // entry throws.
            const std::shared_ptr<void> key(type.key->create(), type.key->destroy);
            for (auto& [name, item] : from.map()) {
                readKey(name, key.get(), *type.key, place);
                read(item, type.insert(value, key.get()), *type.item, concat(place, ".", name), depth + 1, refs);
            }
            return;
        }
        case Kind::Pointer:
            if (from.isNone()) return type.clear(value);
            // The place stays the same because a pointer leaves no trace in the JSON, but the
            // depth grows with the recursion.
            return read(from, type.make(value), *type.item, place, depth + 1, refs);
        case Kind::Record: {
            // Unlike a list, map or text, a record given null keeps its content, and its
            // afterReading hook does not run.
            if (from.isNone()) return;
            if (!from.isMap()) wrong(place, "an object", from);
            const TypeInfo& info = type.record();
            // Goes through the known fields rather than the JSON members: unknown names are
            // ignored, missing ones leave their field unchanged, and a NotStored field is skipped
            // even if the JSON has it.
            for (const Field& field : info.fields)
                if (const Any* member = from.map().find(field.name); member && !(field.flags & NotStored))
                    read(*member, field.in(value), *field.type,
                         place.empty() ? field.name : concat(place, ".", field.name), depth + 1, refs);
            // Runs after the fields are filled, so hooks of nested records have run before that of
            // the record around them.
            if (info.afterReading) info.afterReading(value);
            return;
        }
        case Kind::Ref:
            // Without a callback the reference keeps its old value.
            if (refs) refs(from, value, type, place);
            return;
        case Kind::Opaque: return;
    }
}

void read(const Any& from, void* value, const FieldType& type, const std::string& place, int depth,
          const ReadRef& refs) {
    // The outermost value has depth 0, so a plain value inside 200 lists still passes. The
    // parser's limit does not cover this, since pointers add depth here and assign can bring a
    // tree that was never parsed.
    if (depth > kDeepest) throw DataError(concat(place, ": nested too deep"));
    readInto(from, value, type, place, depth, refs);
}

std::string write(const void* value, const FieldType& type, Form form) {
    std::string out;
    writeTree(out, tree(value, type, form), 0, 0);
    return out;
}

}

Any parseJson(std::string_view text) {
    // Drops a UTF-8 byte order mark; positions in error messages then count from the character
    // after it.
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    TreeBuilder builder;
    // The return value can be ignored because parse_error and open throw instead of returning
    // false.
    nlohmann::json::sax_parse(text.begin(), text.end(), &builder);
    return std::move(builder.result);
}

std::string writeJson(const Any& value) {
    std::string out;
    writeTree(out, value, 0, 0);
    return out;
}
// Indents by two spaces per level and ends with a line break: {"a":1} becomes three lines, with
// "a": 1 on the middle one.
std::string writeJsonPretty(const Any& value) {
    std::string out;
    writeTree(out, value, 2, 0);
    return out + "\n";
}

std::string writeRecord(const void* value, const FieldType& type) { return write(value, type, Form::Record); }
std::string writeMapping(const void* value, const FieldType& type) { return write(value, type, Form::Mapping); }
// Works on top of what the value already holds, so defaults set beforehand survive for fields the
// text omits. No callback is passed, so references are not touched.
void readRecord(std::string_view text, void* value, const FieldType& type) { read(parseJson(text), value, type); }
void readMapping(std::string_view text, void* value, const FieldType& type) { read(parseJson(text), value, type); }
// Starts from a ready tree instead of text. The given place becomes the front part of the places
// in error messages, and refs decides how references are filled.
void assign(const Any& from, void* value, const FieldType& type, const std::string& place, const ReadRef& refs) {
    read(from, value, type, place, 0, refs);
}

}
