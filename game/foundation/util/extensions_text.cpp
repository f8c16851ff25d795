/*
 * Text and value helpers: splitting and parsing table texts, resolving their escapes, looking up
 * localized words and comparing loosely typed values. DealString walks a text once and lets
 * takeEscape read what follows each backslash, which in turn uses takeDigits for numeric codes.
 * GetLocalizationStr sends its result through DealString, so table texts arrive with their escapes
 * resolved. The two EqualsEx overloads and `contains` work together: the loose one compares single
 * values as text and leaves lists to `contains`, which uses the strict one for items that are no
 * text.
 */
#include "game/config/tables/general.h"
#include "game/foundation/util/extensions.h"
#include "game/foundation/util/game_util.h"

namespace Ex {

using engine::Any;

// "a=1" cut at "=" gives "a". Without a match `find` gives npos and the whole text comes back.
std::string Extensions::GetLeft(const std::string& str, const std::string& s) { return str.substr(0, str.find(s)); }

std::vector<std::string> Extensions::SplitEx(const std::string& src, char splitCh) {
    return src.empty() ? std::vector<std::string>() : engine::split(src, std::string_view(&splitCh, 1));
}

std::vector<int> Extensions::ListString2Int(const std::vector<std::string>& list) {
    std::vector<int> numbers;
    for (const std::string& text : list) numbers.push_back(engine::parseInt(text));
    return numbers;
}

std::vector<float> Extensions::ListString2Float(const std::vector<std::string>& list) {
    std::vector<float> numbers;
    // Goes through floatParse, so an empty piece becomes 0.
    for (const std::string& text : list) numbers.push_back(zr::GameUtil::floatParse(text));
    return numbers;
}

namespace {

/// The code of `text`'s first digits, at most `most` and at least `least`, and moves behind them; -1 when there are
/// too few.
int takeDigits(std::string_view& text, int base, size_t least, size_t most) {
    size_t count = 0;
    int code = 0;
    for (; count < most && count < text.size(); ++count) {
        const size_t digit = std::string_view("0123456789abcdef").find(char(std::tolower(uint8_t(text[count]))));
        // One test covers two cases: a digit too high for the base, such as 8 in octal, and a
        // character that is no digit, for which `find` gives npos.
        if (digit >= size_t(base)) break;
        code = code * base + int(digit);
    }
    // Returns before `text` is moved, so the caller can still treat the same characters as plain
    // text.
    if (count < least) return -1;
    text.remove_prefix(count);
    return code;
}

/// Takes one escape (behind its backslash) off `rest`; -1 leaves it as it is.
int takeEscape(std::string_view& rest) {
    // The two strings run in parallel: the letter at one index stands for the code at the same
    // index, so a new pair must go to the same place in both.
    constexpr std::string_view kLetters = "abefnrtv", kCodes = "\a\b\x1b\f\n\r\t\v";
    if (rest.empty()) return -1;
    const char c = rest[0];
    // Takes up to three octal digits: "101" gives 65, and "1012" gives 65 with the "2" left over.
    if (c >= '0' && c <= '7') return takeDigits(rest, 8, 1, 3);
    std::string_view behind = rest.substr(1);
    int code = -1;
    if (const size_t letter = kLetters.find(c); letter != kLetters.npos)
        code = kCodes[letter];
    else if (c == 'x')
        code = takeDigits(behind, 16, 2, 2);
    else if (c == 'u')
        code = takeDigits(behind, 16, 4, 4);
    else if (c == 'c' && !behind.empty() && std::isalpha(uint8_t(behind[0]))) {
        // The low five bits make the control code, so both "\cA" and "\ca" give 1.
        code = behind[0] & 31;
        behind.remove_prefix(1);
    } else if (uint8_t(c) < 0x80 && !std::isalnum(uint8_t(c)) && c != '_')
        code = c;
    // `behind` is given back only on success; a failed escape such as "\x4" leaves `rest`
    // untouched.
    if (code >= 0) rest = behind;
    return code;
}

}

std::string Extensions::DealString(const std::string& in_str) {
    if (in_str.find('\\') == in_str.npos) return in_str;
    const std::string text = engine::replaceAll(in_str, "\\n", "\n");
    std::string result;
    for (std::string_view rest = text; !rest.empty();) {
        const char c = rest[0];
        rest.remove_prefix(1);
        char32_t code = c == '\\' ? char32_t(takeEscape(rest)) : char32_t(-1);
        // An unknown escape keeps its backslash, and the characters behind it are read as plain
        // text in the next rounds: "\q" stays "\q".
        if (code == char32_t(-1)) {
            result += c;
            continue;
        }
        if (code >= 0xD800 && code < 0xDC00 && rest.starts_with("\\u")) {  // one letter written as two halves
            // takeEscape expects the text behind the backslash, hence the cut by one. It works on
            // a copy: if the second escape is no low half, `rest` still stands before it and the
            // next round reads it on its own.
            std::string_view second = rest.substr(1);
            const int low = takeEscape(second);
            if (low >= 0xDC00 && low < 0xE000) {
                // D83D and DE00 give 0x10000 + (0x3D << 10) + 0x200 = 0x1F600.
                code = 0x10000 + ((code - 0xD800) << 10) + char32_t(low - 0xDC00);
                rest = second;
            }
        }
        result += engine::encodeUtf8(std::u32string_view(&code, 1));
    }
    return result;
}

std::string Extensions::GetLocalizationStr(const std::string& key) {
    const auto* row = zr::LocaleTemplateByte::Tem({key});
    // A row with an empty text counts as missing, so the player sees the key rather than nothing.
    return DealString(row && !row->text.empty() ? row->text : key);
}

namespace {

bool contains(const Any& list, int value) {
    const std::string text = engine::toText(value);
    if (const auto* numbers = list.peek<std::vector<int>>())
        return std::ranges::find(*numbers, value) != numbers->end();
    if (const auto* texts = list.peek<std::vector<std::string>>())
        return std::ranges::find(*texts, text) != texts->end();
    // Mixed lists are compared item by item, texts as text and the rest by the strict overload. A
    // list inside the list is therefore not searched.
    return list.isList() && std::ranges::any_of(list.list(), [&](const Any& item) {
               return item.isText() ? item.get<std::string>() == text : Extensions::EqualsEx(item, value);
           });
}

}

bool Extensions::EqualsEx(const Any& ori, int equalValue) {
    return ori.isInteger() && ori.get<int64_t>() == equalValue;
}

bool Extensions::EqualsEx(const Any& ori, const Any& equalValue) {
    const bool number = equalValue.isInteger();
    if (!number && !equalValue.isText()) return false;
    if (ori.isInteger() || ori.isText()) {
        auto textOf = [](const Any& value) {
            return value.isText() ? value.get<std::string>() : engine::toText(value.get<int64_t>());
        };
        // Comparing as text makes 5 equal "5" but not "05".
        return textOf(ori) == textOf(equalValue);
    }
    return number && contains(ori, equalValue.get<int>());
}

int Extensions::IndexOfEx(const Any& ori, const Any& equalValue) {
    if (!ori.isText() || !equalValue.isText()) return -1;
    // The position counts bytes, so behind a letter of two bytes in UTF-8 the next one is at 2. An
    // empty text is found at 0.
    const size_t at = ori.get<std::string>().find(equalValue.get<std::string>());
    return at == std::string::npos ? -1 : int(at);
}

}
