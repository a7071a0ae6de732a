#include "engine/core/Json.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <algorithm>
#include <charconv>
#include <limits>

namespace Zolvan {
namespace {

using Document = nlohmann::ordered_json;

/// Conversion recurses, and the text may come from anyone.
constexpr int MaximumDepth = 64;

struct TooDeep {};

Json FromDocument(const Document& node)
{
    using Kind = Document::value_t;
    switch (node.type()) {
    case Kind::boolean:
        return node.get<bool>();
    case Kind::number_integer:
        return node.get<int64_t>();
    case Kind::number_unsigned:
        if (node.get<uint64_t>() <= static_cast<uint64_t>(std::numeric_limits<int64_t>::max()))
            return node.get<int64_t>();
        return node.get<double>();
    case Kind::number_float:
        return node.get<double>();
    case Kind::string:
        return node.get<std::string>();
    case Kind::array: {
        Json::Items items;
        for (const Document& item : node)
            items.push_back(FromDocument(item));
        return Json::Array(std::move(items));
    }
    case Kind::object: {
        Json::Members members;
        for (auto member = node.begin(); member != node.end(); ++member)
            members.push_back({member.key(), FromDocument(member.value())});
        return Json::Object(std::move(members));
    }
    default:
        return {};
    }
}

Document ToDocument(const Json& json)
{
    if (json.IsBool())
        return json.AsBool();
    if (json.IsInteger())
        return json.AsInteger();
    if (json.IsNumber())
        return json.AsNumber();
    if (json.IsString())
        return json.AsString();
    if (json.IsNull())
        return nullptr;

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
Json::Json(const char* string) : Json(std::string(string)) {}
Json::Json(const Json&) = default;
Json::Json(Json&&) noexcept = default;
Json& Json::operator=(const Json&) = default;
Json& Json::operator=(Json&&) noexcept = default;
Json::~Json() = default;

Json::Json(float fraction) : Json(static_cast<double>(fraction))
{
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
    const auto limitDepth = [](int depth, Document::parse_event_t, Document&) {
        if (depth > MaximumDepth)
            throw TooDeep{};
        return true;
    };
    try {
        return FromDocument(Document::parse(text, limitDepth));
    } catch (const Document::exception&) {
        return std::nullopt;
    } catch (const TooDeep&) {
        return std::nullopt;
    }
}

std::string Json::ToString(bool pretty) const
{
    return ToDocument(*this).dump(pretty ? 2 : -1, ' ', false, Document::error_handler_t::replace);
}

bool Json::AsBool(bool fallback) const
{
    return IsBool() ? integer != 0 : fallback;
}

int64_t Json::AsInteger(int64_t fallback) const
{
    return IsInteger() ? integer : fallback;
}

double Json::AsNumber(double fallback) const
{
    if (IsInteger())
        return static_cast<double>(AsInteger());
    return IsNumber() ? number : fallback;
}

bool Json::Has(std::string_view key) const
{
    return std::ranges::find(members, key, &Member::key) != members.end();
}

const Json& Json::operator[](std::string_view key) const
{
    // Never destroyed: preferences are still read while other statics are torn down.
    static const Json& null = *new Json;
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
    return kind == other.kind && integer == other.integer && number == other.number &&
           text == other.text && items == other.items && members == other.members;
}

} // namespace Zolvan
