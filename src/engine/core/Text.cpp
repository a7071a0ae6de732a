/*
 * Handles UTF-8 text one character at a time: `Next` decodes and moves the position on, `Append`
 * encodes. Most other functions are loops over these two. `Next` advances by at least one byte
 * even on malformed input, so the loops end, and such bytes read as U+FFFD. Lengths count UTF-16
 * units, not bytes or characters.
 */
#include "engine/core/Text.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <utf8proc.h>

#include <charconv>
#include <cmath>

namespace Zolvan::Text {
namespace {

constexpr char32_t Replacement = 0xFFFD;

/// The length of the character at `position`, or a negative number when the bytes are malformed.
utf8proc_ssize_t Peek(std::string_view text, size_t position, utf8proc_int32_t& character)
{
    // The position must not lie beyond the end: the remaining size would wrap, and utf8proc takes
    // a negative one to mean text that ends in a zero byte.
    return utf8proc_iterate(reinterpret_cast<const utf8proc_uint8_t*>(text.data()) + position,
                            static_cast<utf8proc_ssize_t>(text.size() - position), &character);
}

utf8proc_category_t Category(char32_t character)
{
    return utf8proc_category(static_cast<utf8proc_int32_t>(character));
}

int Units(char32_t character)
{
    // Characters above U+FFFF take a surrogate pair in UTF-16.
    return character > 0xFFFF ? 2 : 1;
}

size_t BytesOfFirst(std::string_view text, int units)
{
    size_t end = 0;
    // `end` follows `position` only after a character has fitted. With two units, a letter
    // followed by an emoji gives 1: the emoji needs two units and only one is left, so it is left
    // out whole.
    for (size_t position = 0; position < text.size(); end = position) {
        units -= Units(Next(text, position));
        if (units < 0)
            break;
    }
    return end;
}

std::string MapCharacters(std::string_view text, utf8proc_int32_t (*map)(utf8proc_int32_t))
{
    std::string result;
    // Only an estimate, since a mapped character may take a different number of bytes.
    result.reserve(text.size());
    for (size_t position = 0; position < text.size();) {
        const auto character = static_cast<utf8proc_int32_t>(Next(text, position));
        Append(result, static_cast<char32_t>(map(character)));
    }
    return result;
}

template <class Number>
std::optional<Number> Parse(std::string_view text)
{
    const std::string trimmed = Trim(text);
    const char* first = trimmed.data();
    const char* last = first + trimmed.size();
    // `from_chars` rejects a leading plus, so it is skipped here. In "+-5" it stays, and the parse
    // fails.
    if (trimmed.starts_with('+') && !trimmed.starts_with("+-"))
        ++first;

    Number value{};
    const auto [end, error] = std::from_chars(first, last, value);
    // The whole text must be the number: "12px" fails, as do empty text and a value out of range.
    if (error != std::errc{} || end != last)
        return std::nullopt;
    return value;
}

} // namespace

char32_t Next(std::string_view text, size_t& position)
{
    utf8proc_int32_t character = 0;
    const utf8proc_ssize_t length = Peek(text, position, character);
    position += length > 0 ? static_cast<size_t>(length) : 1;
    return length > 0 ? static_cast<char32_t>(character) : Replacement;
}

void Append(std::string& text, char32_t character)
{
    auto code = static_cast<utf8proc_int32_t>(character);
    // Surrogates and values above U+10FFFF cannot be encoded and become U+FFFD.
    if (!utf8proc_codepoint_valid(code))
        code = Replacement;
    utf8proc_uint8_t bytes[4];
    const auto length = static_cast<size_t>(utf8proc_encode_char(code, bytes));
    text.append(reinterpret_cast<const char*>(bytes), length);
}

std::u32string Decode(std::string_view text)
{
    std::u32string characters;
    for (size_t position = 0; position < text.size();)
        characters.push_back(Next(text, position));
    return characters;
}

std::string Encode(std::u32string_view characters)
{
    std::string text;
    for (const char32_t character : characters)
        Append(text, character);
    return text;
}

int Length(std::string_view text)
{
    int units = 0;
    for (size_t position = 0; position < text.size();)
        units += Units(Next(text, position));
    return units;
}

std::string Left(std::string_view text, int units)
{
    return std::string(text.substr(0, BytesOfFirst(text, units)));
}

bool IsLetter(char32_t character)
{
    const utf8proc_category_t category = Category(character);
    // Relies on utf8proc numbering its five letter categories in a row, from Lu to Lo.
    return category >= UTF8PROC_CATEGORY_LU && category <= UTF8PROC_CATEGORY_LO;
}

bool IsDigit(char32_t character)
{
    return Category(character) == UTF8PROC_CATEGORY_ND;
}

bool IsLetterOrDigit(char32_t character)
{
    return IsLetter(character) || IsDigit(character);
}

bool IsWhiteSpace(char32_t character)
{
    constexpr char32_t NextLine = 0x85;
    const utf8proc_category_t category = Category(character);
    // Tab to carriage return and U+0085 are control characters by category, so they are tested by
    // value. The three separator categories are neighbours.
    return (character >= U'\t' && character <= U'\r') || character == NextLine ||
           (category >= UTF8PROC_CATEGORY_ZS && category <= UTF8PROC_CATEGORY_ZP);
}

bool IsControl(char32_t character)
{
    return Category(character) == UTF8PROC_CATEGORY_CC;
}

bool IsFormat(char32_t character)
{
    return Category(character) == UTF8PROC_CATEGORY_CF;
}

bool IsBlank(std::string_view text)
{
    for (size_t position = 0; position < text.size();) {
        if (!IsWhiteSpace(Next(text, position)))
            return false;
    }
    // Empty text is blank too.
    return true;
}

std::string Trim(std::string_view text)
{
    size_t first = 0;
    size_t end = 0;
    for (size_t position = 0; position < text.size();) {
        const size_t start = position;
        if (IsWhiteSpace(Next(text, position)))
            continue;
        // `end` is 0 until the first visible character, which alone sets `first`. For " a b "
        // `first` is 1 and `end` finishes at 4, giving "a b"; with white space only, both stay 0.
        if (end == 0)
            first = start;
        end = position;
    }
    return std::string(text.substr(first, end - first));
}

std::string Upper(std::string_view text)
{
    return MapCharacters(text, utf8proc_toupper);
}

std::string Lower(std::string_view text)
{
    return MapCharacters(text, utf8proc_tolower);
}

bool Contains(std::string_view text, std::string_view part)
{
    return text.find(part) != std::string_view::npos;
}

bool ContainsIgnoringCase(std::string_view text, std::string_view part)
{
    return Contains(Upper(text), Upper(part));
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b)
{
    return Upper(a) == Upper(b);
}

std::string Replace(std::string_view text, std::string_view from, std::string_view to)
{
    std::string result;
    // An empty `from` would match at 0 forever, so it leaves the text unchanged. The search goes
    // on behind each match and never looks into `to`: replacing "aa" by "b" in "aaa" gives "ba".
    for (size_t at; !from.empty() && (at = text.find(from)) != std::string_view::npos;) {
        result.append(text.substr(0, at)).append(to);
        text.remove_prefix(at + from.size());
    }
    return result.append(text);
}

std::vector<std::string> Split(std::string_view text, char separator)
{
    std::vector<std::string> pieces;
    for (size_t at; (at = text.find(separator)) != std::string_view::npos;) {
        pieces.emplace_back(text.substr(0, at));
        text.remove_prefix(at + 1);
    }
    // The rest is added even when empty, so there is one more piece than separators: "a,,b" gives
    // three, and empty text gives one.
    pieces.emplace_back(text);
    return pieces;
}

std::string Join(const std::vector<std::string>& pieces, std::string_view separator)
{
    return fmt::format("{}", fmt::join(pieces, separator));
}

std::string Grouped(int64_t value, std::string_view separator)
{
    std::string text = std::to_string(value);
    const size_t firstDigit = value < 0 ? 1 : 0;
    // Working from the back keeps the earlier positions valid. For -1234567 separators go in at 5
    // and then at 2, giving "-1.234.567" with a dot; the sign is not counted as a digit.
    for (size_t end = text.size(); end > firstDigit + 3; end -= 3)
        text.insert(end - 3, separator);
    return text;
}

std::string Decimal(double value, int maximumDecimals)
{
    std::string text = fmt::format("{:.{}f}", value, maximumDecimals);
    // Without a point the zeros belong to the whole number, as in "100", and must stay.
    if (Contains(text, ".")) {
        text.erase(text.find_last_not_of('0') + 1);
        if (text.ends_with('.'))
            text.pop_back();
    }
    // With two decimals, -0.001 is formatted as "-0.00" and trimmed to "-0", so the sign is
    // dropped. Otherwise the decimal point becomes a comma: 1.5 gives "1,5".
    return text == "-0" ? "0" : Replace(text, ".", ",");
}

std::optional<int32_t> ParseInt(std::string_view text)
{
    return Parse<int32_t>(text);
}

std::optional<double> ParseNumber(std::string_view text)
{
    const std::optional<double> number = Parse<double>(text);
    // `from_chars` also accepts "inf" and "nan", which are refused here.
    return number && std::isfinite(*number) ? number : std::nullopt;
}

} // namespace Zolvan::Text
