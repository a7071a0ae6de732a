/*
 * Holds JSON values and converts them to and from text through nlohmann's library. Parse feeds the
 * library's events to a Builder, which keeps a stack of unfinished containers and moves each
 * finished one into its parent. ToString goes the other way, copying the value into a library
 * document that does the printing. Lookups and changes work directly on the vectors of items and
 * members, so finding a key takes a linear search.
 */
#include "engine/core/Json.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <algorithm>
#include <charconv>
#include <utility>

namespace Zolvan {
namespace {

using Document = nlohmann::ordered_json;

/// Copying, writing and destroying a value recurse, and the text may come from anyone.
constexpr size_t MaximumDepth = 64;

/// Builds a value from the parser's events, in time linear in the text. The library's own documents
/// search an object or an array anew for each thing that is added to it.
class Builder final : public Document::json_sax_t {
public:
    Json result;

    bool null() override { return Add({}); }
    bool boolean(bool flag) override { return Add(flag); }
    bool number_integer(int64_t whole) override { return Add(whole); }
    bool number_float(double fraction, const std::string&) override { return Add(fraction); }
    bool string(std::string& text) override { return Add(std::move(text)); }
    bool binary(binary_t&) override { return false; }
    bool start_object(size_t) override { return Open(); }
    bool start_array(size_t) override { return Open(); }
    // Close pops the container first, so that Add sees its parent, or an empty stack for the
    // outermost value.
    bool end_object() override { return Add(Json::Object(Close().members)); }
    bool end_array() override { return Add(Json::Array(Close().items)); }

    bool number_unsigned(uint64_t whole) override
    {
        // The parser reports non-negative whole numbers here. One beyond the signed range, such as
        // 9223372036854775808, becomes a fraction and may lose digits.
        return std::in_range<int64_t>(whole) ? Add(whole) : Add(double(whole));
    }

    bool key(std::string& name) override
    {
        // The value is a null placeholder until the next Add fills it.
        open.back().members.push_back({std::move(name), {}});
        return true;
    }

    bool parse_error(size_t, const std::string&, const Document::exception&) override
    {
        return false;
    }

private:
    // A container that is still being read. Only one of the two vectors is ever filled, depending
    // on whether it is an array or an object.
    struct Container {
        Json::Items items;
        Json::Members members;
    };

    bool Open()
    {
        open.emplace_back();
        // Returning false stops the parser, so a 65th level of nesting makes the whole parse fail.
        return open.size() <= MaximumDepth;
    }

    Container Close()
    {
        Container closed = std::move(open.back());
        open.pop_back();
        return closed;
    }

    bool Add(Json value)
    {
        if (open.empty())
            result = std::move(value);
        else if (open.back().members.empty())
            open.back().items.push_back(std::move(value));
        else
            open.back().members.back().value = std::move(value);
        return true;
    }

    std::vector<Container> open;
};

Document ToDocument(const Json& json)
{
    if (json.IsBool())
        return json.AsBool();
    // Integers come before IsNumber, which is true for them too and would turn them into doubles.
    if (json.IsInteger())
        return json.AsInteger();
    if (json.IsNumber())
        return json.AsNumber();
    if (json.IsString())
        return json.AsString();
    if (json.IsNull())
        return nullptr;

    // Starting from an explicit array or object makes an empty one print as [] or {} instead of
    // null. Only one of the loops below finds anything, as the other list is empty.
    Document node = json.IsArray() ? Document::array() : Document::object();
    for (const Json& item : json.AsArray())
        node.push_back(ToDocument(item));
    for (const Json::Member& member : json.AsObject())
        node[member.key] = ToDocument(member.value);
    return node;
}

} // namespace

Json::Json() = default;
Json::Json(bool flag) : kind(Kind::Bool), integer(flag) {}
Json::Json(int64_t whole) : kind(Kind::Integer), integer(whole) {}
Json::Json(double fraction) : kind(Kind::Fraction), number(fraction) {}
Json::Json(std::string string) : kind(Kind::String), text(std::move(string)) {}
Json::Json(std::string_view string) : Json(std::string(string)) {}
// Without this overload a string literal would convert to bool, since a pointer does so by a
// built-in conversion.
Json::Json(const char* string) : Json(std::string(string)) {}
Json::Json(const Json&) = default;
Json::Json(Json&&) noexcept = default;
Json& Json::operator=(const Json&) = default;
Json& Json::operator=(Json&&) noexcept = default;
Json::~Json() = default;

Json::Json(float fraction) : Json(static_cast<double>(fraction))
{
    // Widening 0.1f directly gives about 0.10000000149. Printing the float as "0.1" and reading
    // that back as a double gives the nearest double to 0.1 instead.
    const std::string shortest = fmt::format("{}", fraction);
    std::from_chars(shortest.data(), shortest.data() + shortest.size(), number);
}

Json Json::Array(Items items)
{
    Json json;
    json.kind = Kind::Array;
    json.items = std::move(items);
    return json;
}

Json Json::Array()
{
    return Array(Items{});
}

Json Json::Object(Members members)
{
    Json json;
    json.kind = Kind::Object;
    json.members = std::move(members);
    return json;
}

Json Json::Object()
{
    return Object(Members{});
}

std::optional<Json> Json::Parse(std::string_view text)
{
    Builder builder;
    // Text left over after the first complete value also counts as malformed.
    if (!Document::sax_parse(text, &builder))
        return std::nullopt;
    return std::move(builder.result);
}

std::string Json::ToString(bool pretty) const
{
    // An indent of -1 keeps everything on one line. The replace handler substitutes invalid UTF-8,
    // where the default one would throw.
    return ToDocument(*this).dump(pretty ? 2 : -1, ' ', false, Document::error_handler_t::replace);
}

bool Json::AsBool(bool fallback) const
{
    return IsBool() ? integer != 0 : fallback;
}

int64_t Json::AsInteger(int64_t fallback) const
{
    // A fraction gives the fallback even when it is whole, as 3.0 is.
    return IsInteger() ? integer : fallback;
}

double Json::AsNumber(double fallback) const
{
    if (IsInteger())
        return static_cast<double>(AsInteger());
    return IsNumber() ? number : fallback;
}

const Json& Json::operator[](std::string_view key) const
{
    // Never destroyed: preferences are still read while other statics are torn down.
    static const Json& null = *new Json;
    // A value that is not an object has no members, so it yields null as well, and chained lookups
    // need no checks in between.
    const auto found = std::ranges::find(members, key, &Member::key);
    return found == members.end() ? null : found->value;
}

void Json::Set(std::string_view key, Json member)
{
    if (!IsObject())
        *this = Object();
    const auto found = std::ranges::find(members, key, &Member::key);
    if (found == members.end())
        members.push_back({std::string(key), std::move(member)});
    else
        found->value = std::move(member);
}

void Json::Remove(std::string_view key)
{
    std::erase_if(members, [key](const Member& member) { return member.key == key; });
}

void Json::Add(Json item)
{
    if (!IsArray())
        *this = Array();
    items.push_back(std::move(item));
}

bool Json::operator==(const Json& other) const
{
    // The kind counts, so the integer 1 differs from the fraction 1.0. Order counts too: objects
    // with the same members in another order are unequal.
    return kind == other.kind && integer == other.integer && number == other.number &&
           text == other.text && items == other.items && members == other.members;
}

} // namespace Zolvan
