#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Strings are UTF-8 everywhere, but every length, limit and cut of the game counts UTF-16 units.
/// Bytes that are not valid UTF-8 read as U+FFFD. Nothing here depends on the process locale.
namespace Zolvan::Text {

/// What Russian texts put between groups of thousands.
inline constexpr std::string_view NoBreakSpace = "\u00A0";

/// Reads the character at byte `position` and moves past it. `position` must be inside `text`.
char32_t Next(std::string_view text, size_t& position);
void Append(std::string& text, char32_t character);
std::u32string Decode(std::string_view text);
std::string Encode(std::u32string_view characters);

/// In UTF-16 units.
int Length(std::string_view text);
/// The first `units` UTF-16 units. A character that the cut would halve is left out.
std::string Left(std::string_view text, int units);

bool IsLetter(char32_t character);
bool IsDigit(char32_t character);
bool IsLetterOrDigit(char32_t character);
bool IsWhiteSpace(char32_t character);
bool IsControl(char32_t character);
/// Invisible formatting characters: direction marks, joiners, the soft hyphen.
bool IsFormat(char32_t character);

/// Empty, or white space only.
bool IsBlank(std::string_view text);
std::string Trim(std::string_view text);
std::string Upper(std::string_view text);
std::string Lower(std::string_view text);

bool Contains(std::string_view text, std::string_view part);
bool ContainsIgnoringCase(std::string_view text, std::string_view part);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

/// Replaces every occurrence.
std::string Replace(std::string_view text, std::string_view from, std::string_view to);
/// Keeps empty pieces.
std::vector<std::string> Split(std::string_view text, char separator);
std::string Join(const std::vector<std::string>& pieces, std::string_view separator);

/// "True" or "False".
constexpr std::string_view Flag(bool value)
{
    return value ? "True" : "False";
}

/// 1234567 becomes "1 234 567".
std::string Grouped(int64_t value, std::string_view separator = NoBreakSpace);
/// As Russian texts have it, with no trailing zeros: "2,5", "3".
std::string Decimal(double value, int maximumDecimals);

/// The parsers accept surrounding white space and a sign, and nothing else beside the number.
std::optional<int32_t> ParseInt(std::string_view text);
/// Finite numbers only, with a decimal point.
std::optional<double> ParseNumber(std::string_view text);

} // namespace Zolvan::Text
