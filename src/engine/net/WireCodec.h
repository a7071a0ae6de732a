#pragma once

#include "engine/core/Quat.h"
#include "engine/core/RecordFields.h"
#include "engine/core/Vec3.h"
#include "engine/net/NetworkRef.h"
#include "engine/net/WireReader.h"
#include "engine/net/WireWriter.h"

#include <boost/mp11/algorithm.hpp>

#include <optional>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

/// The byte layout of everything that crosses the network. There are no tags or versions: a record
/// is its described fields in order.
///
///     bool, uint8_t, enumeration   one byte
///     uint16_t                     two bytes, low first
///     int32_t, int64_t             zigzag varint
///     uint32_t, uint64_t           varint
///     float, double, Vec3          IEEE 754, little-endian
///     Quat                         32 bits, smallest three
///     std::string, std::vector     the count as an int, then the bytes or elements
///     optional text or vector      the same, with the count -1 when absent
///     optional record              a flag that is true when absent, then the record
///     NetworkRef                   the id as an int, then "is spawned"; 65535 alone for none
namespace Zolvan::WireCodec {

uint32_t PackRotation(const Quat& rotation);
Quat UnpackRotation(uint32_t packed);

namespace Detail {

template <class T>
constexpr bool IsVector = false;
template <class T>
constexpr bool IsVector<std::vector<T>> = true;
template <class T>
constexpr bool IsOptional = false;
template <class T>
constexpr bool IsOptional<std::optional<T>> = true;
template <class T>
constexpr bool IsCounted = IsVector<T> || std::is_same_v<T, std::string>;

} // namespace Detail

template <class T>
void Write(WireWriter& writer, const T& value)
{
    if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, uint8_t> || std::is_enum_v<T>) {
        static_assert(sizeof(T) == 1, "Enumerations on the wire are byte-backed");
        writer.Byte(static_cast<uint8_t>(value));
    } else if constexpr (std::is_same_v<T, uint16_t>) {
        writer.Fixed16(value);
    } else if constexpr (std::is_same_v<T, int32_t> || std::is_same_v<T, int64_t>) {
        writer.Signed(value);
    } else if constexpr (std::is_same_v<T, uint32_t> || std::is_same_v<T, uint64_t>) {
        writer.Unsigned(value);
    } else if constexpr (std::is_same_v<T, float>) {
        writer.Float(value);
    } else if constexpr (std::is_same_v<T, double>) {
        writer.Double(value);
    } else if constexpr (std::is_same_v<T, Vec3>) {
        for (const float axis : {value.x, value.y, value.z})
            writer.Float(axis);
    } else if constexpr (std::is_same_v<T, Quat>) {
        writer.Fixed32(PackRotation(value));
    } else if constexpr (std::is_same_v<T, std::string>) {
        writer.Text(value);
    } else if constexpr (std::is_same_v<T, NetworkRef>) {
        value.Write(writer);
    } else if constexpr (Detail::IsVector<T>) {
        writer.Signed(static_cast<int64_t>(value.size()));
        for (const auto& element : value)
            Write(writer, element);
    } else if constexpr (Detail::IsOptional<T>) {
        if constexpr (!Detail::IsCounted<typename T::value_type>)
            writer.Bool(!value);
        else if (!value)
            writer.Signed(-1);
        if (value)
            Write(writer, *value);
    } else {
        boost::mp11::mp_for_each<RecordFields<T>>(
            [&](auto field) { Write(writer, value.*field.pointer); });
    }
}

/// Spells a type out, down to the names of its fields. Where two builds have the same words for it,
/// they have the same bytes.
template <class T>
void Describe(std::string& text)
{
    if constexpr (Detail::IsCounted<T> || Detail::IsOptional<T>) {
        text += Detail::IsCounted<T> ? '*' : '?';
        Describe<typename T::value_type>(text);
    } else if constexpr (boost::describe::has_describe_members<T>::value) {
        text += '{';
        boost::mp11::mp_for_each<RecordFields<T>>([&](auto field) {
            text.append(field.name) += ' ';
            Describe<std::remove_cvref_t<decltype(std::declval<T>().*field.pointer)>>(text);
        });
        text += '}';
    } else {
        text.append(typeid(T).name()) += ';';
    }
}

/// Check `reader.Failed()` before using the result. Enumerations come back unchecked.
template <class T>
T Read(WireReader& reader)
{
    if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, uint8_t> || std::is_enum_v<T>) {
        return static_cast<T>(reader.Byte());
    } else if constexpr (std::is_same_v<T, uint16_t>) {
        return reader.Fixed16();
    } else if constexpr (std::is_same_v<T, int32_t>) {
        return reader.Signed32();
    } else if constexpr (std::is_same_v<T, int64_t>) {
        return reader.Signed();
    } else if constexpr (std::is_same_v<T, uint32_t>) {
        return reader.Unsigned32();
    } else if constexpr (std::is_same_v<T, uint64_t>) {
        return reader.Unsigned();
    } else if constexpr (std::is_same_v<T, float>) {
        return reader.Float();
    } else if constexpr (std::is_same_v<T, double>) {
        return reader.Double();
    } else if constexpr (std::is_same_v<T, Vec3>) {
        return Vec3{reader.Float(), reader.Float(), reader.Float()};
    } else if constexpr (std::is_same_v<T, Quat>) {
        return UnpackRotation(reader.Fixed32());
    } else if constexpr (std::is_same_v<T, NetworkRef>) {
        return NetworkRef::Read(reader);
    } else if constexpr (Detail::IsCounted<T>) {
        return Read<std::optional<T>>(reader).value_or(T{});
    } else if constexpr (std::is_same_v<T, std::optional<std::string>>) {
        return reader.Text();
    } else if constexpr (Detail::IsOptional<T>) {
        using Value = typename T::value_type;
        if constexpr (Detail::IsVector<Value>) {
            const std::optional<size_t> count = reader.Count();
            if (!count)
                return std::nullopt;
            Value elements;
            while (elements.size() < *count && !reader.Failed())
                elements.push_back(Read<typename Value::value_type>(reader));
            return elements;
        } else {
            return reader.Bool() ? T{} : T{Read<Value>(reader)};
        }
    } else {
        T record{};
        boost::mp11::mp_for_each<RecordFields<T>>([&](auto field) {
            auto& member = record.*field.pointer;
            member = Read<std::remove_reference_t<decltype(member)>>(reader);
        });
        return record;
    }
}

} // namespace Zolvan::WireCodec
