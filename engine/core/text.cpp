/*
 * Turns numbers into text and back, fills patterns, and splits, trims, unescapes and re-encodes
 * strings. Number output starts from std::to_chars, which ignores the locale; compose() then
 * reshapes the digits of floating-point values. Reading goes through parse(), which answers
 * nothing on failure, and demand() turns that into an exception for the callers that want one.
 * formatTexts() gets each argument twice, as finished text and as a double, and place() picks
 * between them by the form after the colon.
 */
#include "engine/core/text.h"

#include <charconv>
#include <cmath>
#include <limits>

namespace engine {

namespace {

template <class T>
std::string integer(T value) {
    // The longest 64-bit values take 20 characters, sign included, so to_chars cannot run out of
    // room.
    char buffer[24];
    return std::string(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr);
}

std::string notFinite(double value) { return std::isnan(value) ? "NaN" : value > 0 ? "Infinity" : "-Infinity"; }

/// Digits and exponent of a number turned into plain or scientific notation.
std::string compose(std::string text, double below) {
    // `text` is what to_chars gives in scientific form: "-1.2345e+06"
    const bool negative = text[0] == '-';
    if (negative) text.erase(0, 1);
    const size_t e = text.find('e');
    int exponent = 0;
    const char* from = text.data() + e + 1;
    // from_chars accepts a minus but no plus, so the plus of "e+06" is stepped over.
    std::from_chars(*from == '+' ? from + 1 : from, text.data() + text.size(), exponent);
    std::string digits = text.substr(0, e);
    // Without the point, the first digit stands for 10^exponent. Trailing zeros go next, so
    // "1.500000" leaves "15".
    std::erase(digits, '.');
    while (digits.size() > 1 && digits.back() == '0') digits.pop_back();
    std::string result;
    // With the float limit of 1e7, 1234567 stays plain and 12345678 becomes "1.234568E+07"; 0.0001
    // is the smallest power of ten still written plainly.
    if (exponent < -4 || std::pow(10.0, exponent) >= below) {
        result = digits.substr(0, 1);
        if (digits.size() > 1) result += "." + digits.substr(1);
        const int size = std::abs(exponent);
        result += exponent < 0 ? "E-" : "E+";
        result += (size < 10 ? "0" : "") + integer(size);
    } else if (exponent < 0) {
        // 0.00123 arrives as "123" with exponent -3, so two zeros go in front.
        result = "0." + std::string(-exponent - 1, '0') + digits;
    } else {
        // Puts back zeros trimmed above: "15" with exponent 3 becomes "1500".
        if (int(digits.size()) <= exponent) digits.append(exponent + 1 - digits.size(), '0');
        result = digits.substr(0, exponent + 1);
        if (int(digits.size()) > exponent + 1) result += "." + digits.substr(exponent + 1);
    }
    return negative ? "-" + result : result;
}

template <class T>
std::optional<T> parse(std::string_view text) {
    const std::string clean = trim(text);
    const char* from = clean.data();
    const char* end = from + clean.size();
    if (from != end && *from == '+') {
        ++from;
        // from_chars would take the minus itself, and "+-5" would pass as -5.
        if (from != end && *from == '-') return std::nullopt;
    }
    T value{};
    const auto [rest, error] = std::from_chars(from, end, value);
    // Overflow sets `error`, and a remainder such as the "x" of "12x" leaves `rest` before the
    // end. For float and double, from_chars also reads infinities and NaN in words, so the texts
    // of notFinite() can be read back.
    if (error != std::errc() || rest != end || from == end) return std::nullopt;
    return value;
}

template <class T>
T demand(std::optional<T> value, std::string_view text, const char* what) {
    if (!value) throw ParseError(concat("\"", text.substr(0, 80), "\" is not ", what));
    return *value;
}

std::string group(const std::string& digits) {
    std::string result;
    const bool negative = !digits.empty() && digits[0] == '-';
    for (size_t i = negative; i < digits.size(); ++i) {
        if (i > size_t(negative) && (digits.size() - i) % 3 == 0) result += ',';
        result += digits[i];
    }
    return negative ? "-" + result : result;
}

std::string decimals(double value, int count) {
    char buffer[400];
    // Rounding first decides ties: to_chars alone would write 2.5 without decimals as "2", here it
    // is "3".
    const double rounded = roundHalfAway(value, count);
    return std::string(buffer,
                       std::to_chars(buffer, buffer + sizeof buffer, rounded, std::chars_format::fixed, count).ptr);
}

std::string place(std::string_view form, const std::string& plain, double number) {
    if (form.empty()) return plain;
    const int digits = tryParseInt(form.substr(1)).value_or(0);
    switch (form[0]) {
        case 'D': {
            // The sign is left out while padding, so that zeros count digits only: -5 with "D3"
            // gives "-005".
            std::string text = integer(int64_t(std::abs(number)));
            if (int(text.size()) < digits) text.insert(0, digits - text.size(), '0');
            return number < 0 ? "-" + text : text;
        }
        case 'X': {
            char buffer[24];
            std::string text(buffer, std::to_chars(buffer, buffer + sizeof buffer, uint64_t(int64_t(number)), 16).ptr);
            // to_chars writes the digits a to f in lower case; 10 with "X4" ends as "000A".
            for (char& c : text) c = char(std::toupper(c));
            return int(text.size()) < digits ? std::string(digits - text.size(), '0') + text : text;
        }
        // A bare "F" means two decimals, whereas a bare "D" or "X" pads nothing.
        case 'F': return decimals(number, form.size() > 1 ? digits : 2);
        case 'N': return group(decimals(number, digits));
        case '#': {
            const auto whole = int64_t(roundHalfAway(number));
            // A number that rounds to zero leaves an empty text, not "0".
            return whole == 0 ? "" : group(integer(whole));
        }
        default: return plain;
    }
}

}

std::string toText(int value) { return integer(value); }
std::string toText(int64_t value) { return integer(value); }
std::string toText(uint32_t value) { return integer(value); }
std::string toText(uint64_t value) { return integer(value); }
std::string toText(bool value) { return value ? "True" : "False"; }

std::string toText(float value) {
    if (!std::isfinite(value)) return notFinite(value);
    // Catches negative zero as well, which would otherwise come out as "-0".
    if (value == 0) return "0";
    char buffer[48];
    // Six decimals make seven digits in all, which hides the error of widening: 0.1f prints as
    // "0.1", not 0.10000000149.
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, double(value), std::chars_format::scientific, 6).ptr;
    return compose(std::string(buffer, end), 1e7);
}

std::string toText(double value) {
    if (!std::isfinite(value)) return notFinite(value);
    if (value == 0) return "0";
    char buffer[48];
    // Without a precision, to_chars gives the fewest digits that read back as the same double.
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::scientific).ptr;
    return compose(std::string(buffer, end), 1e15);
}

std::string formatTexts(std::string_view pattern, std::span<const std::string> plain, std::span<const double> numbers) {
    std::string result;
    for (size_t i = 0; i < pattern.size(); ++i) {
        const size_t end = pattern[i] == '{' ? pattern.find('}', i) : std::string_view::npos;
        if (end != std::string_view::npos) {
            const std::string_view inside = pattern.substr(i + 1, end - i - 1);
            const size_t colon = inside.find(':');
            const auto index = tryParseInt(inside.substr(0, colon));
            // Only `plain` is measured, so `numbers` must be at least as long. Where the index is
            // no number or out of range, the brace is copied like other text and "{x}" stays
            // "{x}".
            if (index && *index >= 0 && size_t(*index) < plain.size()) {
                result += place(colon == std::string_view::npos ? "" : inside.substr(colon + 1), plain[*index],
                                numbers[*index]);
                // The loop's own step then passes the closing brace. Inserted text is not scanned
                // again, so braces inside an argument stay.
                i = end;
                continue;
            }
        }
        result += pattern[i];
    }
    return result;
}

std::optional<int> tryParseInt(std::string_view text) { return parse<int>(text); }
std::optional<int64_t> tryParseInt64(std::string_view text) { return parse<int64_t>(text); }
std::optional<float> tryParseFloat(std::string_view text) { return parse<float>(text); }
std::optional<double> tryParseDouble(std::string_view text) { return parse<double>(text); }
int parseInt(std::string_view text) { return demand(tryParseInt(text), text, "a whole number"); }
int64_t parseInt64(std::string_view text) { return demand(tryParseInt64(text), text, "a whole number"); }
float parseFloat(std::string_view text) { return demand(tryParseFloat(text), text, "a number"); }
double parseDouble(std::string_view text) { return demand(tryParseDouble(text), text, "a number"); }

double roundHalfEven(double value, int decimals) {
    // Scaling moves the last kept decimal to the units: 0.125 with 2 decimals becomes 12.5, then
    // 12, then 0.12.
    const double factor = std::pow(10.0, decimals);
    return std::nearbyint(value * factor) / factor;  // the default rounding of the machine is half to even
}
double roundHalfAway(double value, int decimals) {
    const double factor = std::pow(10.0, decimals);
    // std::round sends ties away from zero, whatever the rounding mode: 0.125 with 2 decimals
    // gives 0.13.
    return std::round(value * factor) / factor;
}
int toInt(double value) {
    // The cast cuts off the fraction, so values less than one beyond either end of int still fit.
    // The test is negated because NaN fails both comparisons and must land here too; casting it
    // would be undefined.
    if (!(value > -2147483649.0 && value < 2147483648.0)) return std::numeric_limits<int>::min();
    return int(value);
}

std::vector<std::string> split(std::string_view text, std::string_view separator) {
    std::vector<std::string> parts;
    for (size_t from = 0;;) {
        // An empty separator would match at `from` again and again without advancing, so the whole
        // text becomes the single part.
        const size_t at = separator.empty() ? std::string_view::npos : text.find(separator, from);
        // Empty parts are kept: "a,,b," split at "," gives "a", "", "b" and "".
        parts.emplace_back(text.substr(from, at == std::string_view::npos ? at : at - from));
        if (at == std::string_view::npos) return parts;
        from = at + separator.size();
    }
}

std::string joinTexts(std::span<const std::string> parts, std::string_view separator) {
    std::string all;
    for (const std::string& part : parts) {
        // The first part is known by its address, so a later part with equal text still gets its
        // separator.
        if (&part != &parts[0]) all += separator;
        all += part;
    }
    return all;
}

std::string replaceAll(std::string text, std::string_view what, std::string_view with) {
    // An empty `what` matches everywhere, and the loop below would not end.
    if (what.empty()) return text;
    // The search resumes behind the inserted text, so replacing "a" with "aa" does not feed on its
    // own result.
    for (size_t at = text.find(what); at != std::string::npos; at = text.find(what, at + with.size()))
        text.replace(at, what.size(), with);
    return text;
}

std::string trim(std::string_view text) {
    constexpr std::string_view kBlanks = " \t\r\n\v\f";
    const size_t from = text.find_first_not_of(kBlanks);
    // With nothing but blanks, `from` is npos and substr would throw.
    if (from == std::string_view::npos) return "";
    return std::string(text.substr(from, text.find_last_not_of(kBlanks) - from + 1));
}

// Changes A to Z only; bytes of other UTF-8 letters stay as they are.
std::string lower(std::string_view text) {
    std::string result(text);
    for (char& c : result)
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    return result;
}

std::string unescape(std::string_view text) {
    // A character's place in kFrom is the place of its meaning in kTo. The length is spelled out
    // because kTo contains a zero character, where a view of the bare literal would end.
    constexpr std::string_view kFrom = "abfnrtv0\\\"'/", kTo = std::string_view("\a\b\f\n\r\t\v\0\\\"'/", 12);
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] != '\\' || i + 1 == text.size()) {
            result += text[i];
            continue;
        }
        const char kind = text[i + 1];
        if (kind == 'u' || kind == 'x') {
            const size_t digits = kind == 'u' ? 4 : 2;
            const std::string_view hex = text.substr(i + 2, digits);
            uint32_t code = 0;
            const auto [rest, error] = std::from_chars(hex.data(), hex.data() + hex.size(), code, 16);
            if (error == std::errc() && hex.size() == digits && rest == hex.data() + digits) {
                // \x names a code point, not a byte: "\xE9" adds the two bytes C3 A9.
                result += encodeUtf8(std::u32string(1, char32_t(code)));
                // Skips the letter and its digits; the loop's step accounts for the backslash.
                i += digits + 1;
                continue;
            }
        } else if (const size_t at = kFrom.find(kind); at != std::string_view::npos) {
            result += kTo[at];
            ++i;
            continue;
        }
        // An unknown or incomplete escape keeps its backslash, and the characters after it follow
        // as ordinary text.
        result += text[i];
    }
    return result;
}

std::u32string decodeUtf8(std::string_view text) {
    std::u32string result;
    for (size_t i = 0; i < text.size();) {
        const auto first = uint8_t(text[i]);
        const int more = first < 0x80                    ? 0
                         : first >= 0xF0 && first < 0xF5 ? 3
                         : first >= 0xE0                 ? 2
                         : first >= 0xC2                 ? 1
                                                         : -1;
        char32_t code = more == 0 ? first : more == 3 ? first & 7 : more == 2 ? first & 15 : first & 31;
        // F5 to FF took the E0 branch above and need this second test; 80 to C1 already have -1.
        bool good = more >= 0 && first < 0xF5;
        size_t used = 1;
        for (int k = 0; good && k < more; ++k, ++used) {
            // Stops before the byte that does not fit, so that it is read anew as a start: E2 41
            // gives U+FFFD and then "A".
            if (i + used >= text.size() || (uint8_t(text[i + used]) & 0xC0) != 0x80) {
                good = false;
                break;
            }
            // Each further byte adds six bits: E2 82 AC grows from 2 to 82 to 20AC in hexadecimal.
            code = (code << 6) | (uint8_t(text[i + used]) & 0x3F);
        }
        constexpr char32_t kSmallest[] = {0, 0x80, 0x800, 0x10000};
        // Refuses characters written longer than needed, such as E0 80 80 for zero, and
        // surrogates. `good` must be tested first, since `more` may be -1 and is used as an index.
        if (good && (code < kSmallest[more] || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000))) good = false;
        result += good ? code : U'\uFFFD';
        i += used;
    }
    return result;
}

std::string encodeUtf8(std::u32string_view text) {
    std::string result;
    for (char32_t c : text) {
        // Surrogates and values past the end of Unicode have no UTF-8 form, so the replacement
        // character stands in.
        if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = 0xFFFD;
        if (c < 0x80)
            result += char(c);
        else if (c < 0x800)
            (result += char(0xC0 | (c >> 6))) += char(0x80 | (c & 0x3F));
        else if (c < 0x10000)
            ((result += char(0xE0 | (c >> 12))) += char(0x80 | ((c >> 6) & 0x3F))) += char(0x80 | (c & 0x3F));
        else
            (((result += char(0xF0 | (c >> 18))) += char(0x80 | ((c >> 12) & 0x3F))) +=
             char(0x80 | ((c >> 6) & 0x3F))) += char(0x80 | (c & 0x3F));
    }
    return result;
}

// Valid text comes back byte for byte; broken sequences turn into U+FFFD.
std::string validUtf8(std::string_view text) { return encodeUtf8(decodeUtf8(text)); }

uint32_t hashText(std::string_view text) {  // FNV-1a
    uint32_t hash = 2166136261u;
    // Where char is signed, bytes from 80 up would be sign-extended without the cast and give
    // another hash.
    for (const char c : text) hash = (hash ^ uint8_t(c)) * 16777619u;
    return hash;
}

}
