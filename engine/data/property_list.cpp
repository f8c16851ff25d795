/*
 * Turns an XML property list into a tree and a tree back into XML. Reading works on tags alone:
 * nextTag() moves through the text and hands out names, and value() builds the tree from them by
 * calling itself for arrays and dictionaries. The two share `rest_`, the part not yet read, so the
 * order of the calls is the order of the document. Errors are thrown as DataError.
 */
#include "engine/data/property_list.h"

#include "engine/core/text.h"
#include "engine/data/json.h"

namespace engine {

namespace {

// Limits the recursion of value(), and with it the stack that a document can use.
constexpr int kDeepest = 200;

class Reader {
public:
    explicit Reader(std::string_view xml) : rest_(xml) {}

    // The enclosing plist element may be absent. Reading stops after the first value, so what
    // follows it is not looked at.
    Any read() {
        std::string tag = nextTag();
        if (tag == "plist") tag = nextTag();
        return value(tag, 0);
    }

private:
    [[noreturn]] void fail(std::string_view what) const { throw DataError(concat("property list: ", what)); }

    /// The next element's name: "dict", "/dict", "dict/". Skips what lies before it, declarations and comments.
    std::string nextTag() {
        for (;;) {
            const size_t begin = rest_.find('<');
            if (begin == rest_.npos) fail("ends too early");
            rest_.remove_prefix(begin + 1);
            // A comment may contain ">", so it ends at "-->" only.
            const std::string_view end = rest_.starts_with("!--") ? "-->" : ">";
            const size_t length = rest_.find(end);
            if (length == rest_.npos) fail("an element does not end");
            const std::string_view tag = rest_.substr(0, length);
            rest_.remove_prefix(length + end.size());
            if (tag.starts_with('!') || tag.starts_with('?')) continue;
            const std::string_view name = tag.substr(0, tag.find_first_of(" \t\r\n"));
            // Attributes are cut off, and with them the slash of an element like "<dict />", which
            // is put back here to give "dict/".
            return std::string(name) + (tag.ends_with('/') && !name.ends_with('/') ? "/" : "");
        }
    }

    // Reads up to the closing tag and consumes it. In "a &amp; b" the "&" is at 2 and the ";" at
    // 6, so entity() gets the three letters "amp" and the result is "a & b". An "&" with no ";"
    // after it stays as it is.
    std::string text(const std::string& tag) {
        const size_t length = rest_.find('<');
        if (length == rest_.npos) fail("a text does not end");
        const std::string_view raw = rest_.substr(0, length);
        if (nextTag() != "/" + tag) fail("a text holds an element");
        std::string plain;
        for (size_t i = 0; i < raw.size(); ++i) {
            const size_t end = raw[i] == '&' ? raw.find(';', i) : raw.npos;
            if (end == raw.npos) {
                plain += raw[i];
                continue;
            }
            plain += entity(raw.substr(i + 1, end - i - 1));
            // The loop's own step then passes the ";".
            i = end;
        }
        return plain;
    }

    std::string entity(std::string_view name) const {
        if (name == "amp") return "&";
        if (name == "lt") return "<";
        if (name == "gt") return ">";
        if (name == "quot") return "\"";
        if (name == "apos") return "'";
        const std::optional<int> code = name.starts_with('#') ? tryParseInt(name.substr(1)) : std::nullopt;
        // Numbered signs such as "#65" for "A" may go up to the last code point of Unicode.
        if (!code || *code < 0 || *code > 0x10FFFF) fail(concat("unknown sign &", name, ";"));
        return encodeUtf8(std::u32string(1, char32_t(*code)));
    }

    // Expects the opening tag to be consumed already and consumes everything through the closing
    // one, so the caller can ask for the next tag at once.
    Any value(const std::string& tag, int depth) {
        if (depth > kDeepest) fail("nested too deeply");
        if (tag == "true/") return true;
        if (tag == "false/") return false;
        if (tag == "string/") return "";
        if (tag == "dict/") return Any::Map();
        if (tag == "array/") return Any::List();
        if (tag == "string") return text(tag);
        // A number that cannot be read becomes 0 rather than an error, here and for reals.
        if (tag == "integer") return tryParseInt64(text(tag)).value_or(0);
        if (tag == "real") return tryParseDouble(text(tag)).value_or(0);
        if (tag == "array") {
            Any::List items;
            for (std::string next; (next = nextTag()) != "/array";) items.push_back(value(next, depth + 1));
            return items;
        }
        if (tag != "dict") fail(concat("unknown element ", tag));
        Any::Map members;
        // Keys and values alternate. text() takes the "/key" as well, so the next tag is that of
        // the value.
        for (std::string next; (next = nextTag()) != "/dict";) {
            if (next != "key") fail("a member without a key");
            const std::string key = text(next);
            members.set(key, value(nextTag(), depth + 1));
        }
        return members;
    }

    std::string_view rest_;
};

std::string escaped(std::string text) {
    // The "&" must go first: done last, it would turn the "&lt;" made from "<" into "&amp;lt;".
    // Quotes can stay, as the result stands between tags and not in an attribute.
    return replaceAll(replaceAll(replaceAll(std::move(text), "&", "&amp;"), "<", "&lt;"), ">", "&gt;");
}

std::string write(const Any& tree) {
    if (tree.isList()) {
        std::string items;
        for (const Any& item : tree.list()) items += write(item);
        return "<array>\n" + items + "</array>\n";
    }
    if (tree.isMap()) {
        std::string members;
        for (const auto& [key, value] : tree.map()) members += "<key>" + escaped(key) + "</key>" + write(value);
        return "<dict>\n" + members + "</dict>\n";
    }
    if (tree.isBool()) return tree.get<bool>() ? "<true/>\n" : "<false/>\n";
    // Integers are asked for before numbers in general, so 3 is written as an integer and 3.5 as a
    // real.
    if (tree.isInteger()) return concat("<integer>", tree.get<int64_t>(), "</integer>\n");
    if (tree.isNumber()) return concat("<real>", tree.get<double>(), "</real>\n");
    // What is none of the kinds above, such as an absent value, becomes an empty string and reads
    // back as "".
    return "<string>" + escaped(tree.isText() ? tree.get<std::string>() : "") + "</string>\n";
}

}

Any parsePropertyList(std::string_view xml) { return Reader(xml).read(); }

std::string writePropertyList(const Any& tree) {
    return "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<plist version=\"1.0\">\n" + write(tree) + "</plist>\n";
}

}
