/*
 * Parses request bodies and reads typed values out of them. ParseObject limits the size and depth
 * of a document while it is being read, and the other functions go through Find, which treats a
 * missing key and a null alike. A value that does not fit is refused by throwing, so callers can
 * use what they get without checking its type again.
 */
#include "backend/Fields.h"

#include "backend/Refusal.h"

#include <cctype>
#include <limits>

namespace Zolvan::Backend::Fields {
namespace {

/// Copying and writing a document recurse, so its depth must not be the caller's choice.
constexpr int MaximumDepth = 16;
/// The parser's time grows with the square of their number. A save has some 300.
constexpr int MaximumTokens = 4000;
// Only the length and the hyphens matter; every other position stands for a hex digit.
constexpr std::string_view GuidShape = "xxxxxxxx-xxxx-xxxx-xxxx-xxxxxxxxxxxx";

// The pointer leads into the given document and is valid only as long as that document is
// unchanged.
const Document* Find(const Document& object, const char* key)
{
    const auto found = object.find(key);
    return found == object.end() || found->is_null() ? nullptr : &*found;
}

} // namespace

Document ParseObject(std::string_view text)
{
    int tokens = 0;
    // The parser calls this for each part as it reads, so a refusal stops the work at once instead
    // of after the whole body.
    const auto limit = [&tokens](int depth, Document::parse_event_t, Document&) {
        Require(++tokens <= MaximumTokens, Status::BadRequest, "the body has too many parts");
        Require(depth <= MaximumDepth, Status::BadRequest, "the body is nested too deeply");
        return true;
    };
    // Malformed text gives a discarded value instead of an exception, and the check for an object
    // below refuses it too. Refusals thrown by the callback still pass through.
    Document document = Document::parse(text, limit, /*allow_exceptions=*/false);
    Require(document.is_object(), Status::BadRequest, "the body is not a JSON object");
    return document;
}

std::string Text(const Document& object, const char* key)
{
    const Document* value = Find(object, key);
    if (!value)
        return {};
    Require(value->is_string(), Status::BadRequest, "a text was expected");
    return value->get<std::string>();
}

int64_t Integer(const Document& object, const char* key)
{
    const Document* value = Find(object, key);
    if (!value)
        return 0;
    constexpr uint64_t largest = std::numeric_limits<int64_t>::max();
    // The parser keeps non-negative integers as unsigned, so those need the upper bound:
    // 9223372036854775808 is one too large. A number such as 1.0 is a floating-point value and is
    // refused.
    const bool fits = value->is_number_unsigned() ? value->get<uint64_t>() <= largest
                                                  : value->is_number_integer();
    Require(fits, Status::BadRequest, "a 64-bit integer was expected");
    return value->get<int64_t>();
}

Document Object(const Document& object, const char* key)
{
    const Document* value = Find(object, key);
    if (!value)
        return Document::object();
    Require(value->is_object(), Status::BadRequest, "an object was expected");
    return *value;
}

std::string CanonicalId(std::string text)
{
    // The length is checked first, which keeps the index into the shape within its range.
    Require(text.size() == GuidShape.size(), Status::BadRequest, "a GUID was expected");
    for (size_t i = 0; i < text.size(); ++i) {
        // The character functions are undefined for negative values, which a plain char may hold.
        const auto symbol = static_cast<unsigned char>(text[i]);
        const bool fits = GuidShape[i] == '-' ? symbol == '-' : std::isxdigit(symbol) != 0;
        Require(fits, Status::BadRequest, "a GUID was expected");
        text[i] = static_cast<char>(std::tolower(symbol));
    }
    return text;
}

// Unlike the other readers this has no default: a missing key reads as an empty text and fails the
// length check.
std::string Id(const Document& object, const char* key)
{
    return CanonicalId(Text(object, key));
}

std::vector<std::string> Ids(const Document& object, const char* key)
{
    std::vector<std::string> ids;
    const Document* list = Find(object, key);
    if (!list)
        return ids;
    Require(list->is_array(), Status::BadRequest, "an array was expected");
    // One bad entry refuses the whole list. Order and duplicates are kept for the caller to judge.
    for (const Document& entry : *list) {
        Require(entry.is_string(), Status::BadRequest, "a GUID was expected");
        ids.push_back(CanonicalId(entry.get<std::string>()));
    }
    return ids;
}

} // namespace Zolvan::Backend::Fields
