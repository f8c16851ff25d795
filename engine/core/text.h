#pragma once
#include <cstdint>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

/// Numbers and texts by fixed rules, never by the machine's language settings.
namespace engine {

/// A text that is not the number it should be.
struct ParseError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

std::string toText(float value);   ///< at most 7 significant digits, "30" and not "30.000002"
std::string toText(double value);  ///< the shortest text that reads back exactly
std::string toText(bool value);    ///< "True" or "False"
std::string toText(int value);
std::string toText(int64_t value);
std::string toText(uint32_t value);
std::string toText(uint64_t value);
inline std::string toText(long long value) { return toText(int64_t(value)); }
inline std::string toText(unsigned long long value) { return toText(uint64_t(value)); }
inline std::string toText(char value) { return std::string(1, value); }
inline std::string toText(const char* value) { return value ? value : ""; }
inline std::string toText(std::string_view value) { return std::string(value); }
inline const std::string& toText(const std::string& value) { return value; }

/// All parts written behind each other: concat("level ", 5011, " is closed").
template <class... Parts>
std::string concat(const Parts&... parts) {
    std::string all;
    (all.append(toText(parts)), ...);
    return all;
}

/// Fills {0}, {1} … in: plain, `{0:D2}` (at least two digits), `{0:X}`, `{0:X2}` (hexadecimal), `{0:F2}` (decimals),
/// `{0:N0}` (grouped thousands), `{0:###,###}` (grouped, 0 gives nothing). Unknown places stay as they are.
std::string formatTexts(std::string_view pattern, std::span<const std::string> plain, std::span<const double> numbers);

template <class... A>
std::string format(std::string_view pattern, const A&... args) {
    const std::vector<std::string> plain{toText(args)...};
    auto number = [](const auto& arg) {
        if constexpr (std::is_arithmetic_v<std::decay_t<decltype(arg)>>)
            return double(arg);
        else
            return 0.0;
    };
    const std::vector<double> numbers{number(args)...};
    return formatTexts(pattern, plain, numbers);
}

std::optional<int> tryParseInt(std::string_view text);  ///< strict: the whole text, blanks around it allowed
std::optional<int64_t> tryParseInt64(std::string_view text);
std::optional<float> tryParseFloat(std::string_view text);
std::optional<double> tryParseDouble(std::string_view text);
int parseInt(std::string_view text);  ///< like the above, but throws ParseError
int64_t parseInt64(std::string_view text);
float parseFloat(std::string_view text);
double parseDouble(std::string_view text);

double roundHalfEven(double value, int decimals = 0);
double roundHalfAway(double value, int decimals = 0);
int toInt(double value);  ///< cut towards zero; out of range or no number gives the smallest int

std::vector<std::string> split(std::string_view text, std::string_view separator);  ///< "" gives one empty part
std::string joinTexts(std::span<const std::string> parts, std::string_view separator);
std::string replaceAll(std::string text, std::string_view what, std::string_view with);
std::string trim(std::string_view text);
std::string lower(std::string_view text);     ///< A to Z only
std::string unescape(std::string_view text);  ///< \n, \t, \", \\, \uXXXX …; an invalid sequence stays as it is

std::u32string decodeUtf8(std::string_view text);  ///< broken sequences become U+FFFD
std::string encodeUtf8(std::u32string_view text);
std::string validUtf8(std::string_view text);  ///< the same text with broken sequences replaced

uint32_t hashText(std::string_view text);  ///< the same in every run and on every machine

}
