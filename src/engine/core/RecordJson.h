#pragma once

#include "engine/core/Json.h"
#include "engine/core/RecordFields.h"

#include <boost/mp11/algorithm.hpp>

#include <array>
#include <cmath>
#include <type_traits>
#include <utility>

/// Described records to and from JSON objects whose keys are the field names, in field order.
/// Fields may be flags, numbers, enumerations (as numbers), strings, `Json`, other records, and
/// optionals, vectors and arrays of those. A missing or null key leaves the field's default and an
/// unknown key is ignored; a value of the wrong kind, or out of the field's range, fails the read.
namespace Zolvan::RecordJson {

namespace Detail {

template <class T>
concept Optional = std::same_as<T, std::optional<typename T::value_type>>;
template <class T>
concept Vector = std::same_as<T, std::vector<typename T::value_type>>;
template <class T>
concept FixedArray = std::same_as<T, std::array<typename T::value_type, std::tuple_size<T>::value>>;

} // namespace Detail

template <class T>
Json ToJson(const T& value)
{
    if constexpr (std::is_enum_v<T>) {
        return static_cast<int64_t>(value);
    } else if constexpr (std::is_constructible_v<Json, T>) {
        return Json(value);
    } else if constexpr (Detail::Optional<T>) {
        return value ? ToJson(*value) : Json();
    } else if constexpr (Detail::Vector<T> || Detail::FixedArray<T>) {
        Json array = Json::Array();
        for (const auto& item : value)
            array.Add(ToJson(item));
        return array;
    } else {
        Json object = Json::Object();
        boost::mp11::mp_for_each<RecordFields<T>>(
            [&](auto field) { object.Set(field.name, ToJson(value.*field.pointer)); });
        return object;
    }
}

/// Reads over what `value` already holds. After a failure it may be partly overwritten.
template <class T>
[[nodiscard]] bool ReadInto(const Json& json, T& value)
{
    if (json.IsNull())
        return true;

    if constexpr (std::same_as<T, Json>) {
        value = json;
        return true;
    } else if constexpr (std::same_as<T, bool>) {
        value = json.AsBool();
        return json.IsBool();
    } else if constexpr (std::is_enum_v<T>) {
        std::underlying_type_t<T> number{};
        const bool read = ReadInto(json, number);
        value = static_cast<T>(number);
        return read;
    } else if constexpr (std::integral<T>) {
        value = static_cast<T>(json.AsInteger());
        return json.IsInteger() && std::in_range<T>(json.AsInteger());
    } else if constexpr (std::floating_point<T>) {
        value = static_cast<T>(json.AsNumber());
        return json.IsNumber() && std::isfinite(value);
    } else if constexpr (std::same_as<T, std::string>) {
        value = json.AsString();
        return json.IsString();
    } else if constexpr (Detail::Optional<T>) {
        return ReadInto(json, value.emplace());
    } else if constexpr (Detail::Vector<T> || Detail::FixedArray<T>) {
        const Json::Items& items = json.AsArray();
        if constexpr (Detail::Vector<T>)
            value.assign(items.size(), {});
        bool read = json.IsArray() && items.size() == value.size();
        for (size_t i = 0; read && i < items.size(); ++i)
            read = ReadInto(items[i], value[i]);
        return read;
    } else {
        bool read = json.IsObject();
        boost::mp11::mp_for_each<RecordFields<T>>(
            [&](auto field) { read = read && ReadInto(json[field.name], value.*field.pointer); });
        return read;
    }
}

template <class T>
std::optional<T> FromJson(const Json& json)
{
    T record{};
    if (json.IsNull() || !ReadInto(json, record))
        return std::nullopt;
    return record;
}

template <class T>
std::string Write(const T& record)
{
    return ToJson(record).ToString();
}

/// Empty when the text is malformed or does not fit the record.
template <class T>
std::optional<T> Read(std::string_view text)
{
    const std::optional<Json> json = Json::Parse(text);
    return json ? FromJson<T>(*json) : std::nullopt;
}

} // namespace Zolvan::RecordJson
