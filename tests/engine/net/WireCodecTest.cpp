/*
 * Pins down the bytes that WireCodec writes and checks that damaged input is reported as a
 * failure. Encode and Decode wrap the writer and the reader, and a reader that failed turns into
 * an empty optional. The tests cover exact encodings, a record with nested fields, its textual
 * description, forged counts and the precision of rotations.
 */
#include "engine/net/WireCodec.h"

#include <gmock/gmock.h>

namespace Zolvan {
namespace {

using Bytes = std::vector<uint8_t>;

enum class Shade : uint8_t { Light, Dark };

struct Parcel {
    Shade shade = Shade::Light;
    std::optional<std::string> note;
    std::vector<int64_t> weights;
    Vec3 place;
    bool operator==(const Parcel&) const = default;
};
// Field names and their order show up in the description tested below, so keep this list in step
// with the struct.
BOOST_DESCRIBE_STRUCT(Parcel, (), (shade, note, weights, place))

template <class T>
Bytes Encode(const T& value)
{
    WireWriter writer;
    WireCodec::Write(writer, value);
    return {writer.Bytes().begin(), writer.Bytes().end()};
}

template <class T>
std::optional<T> Decode(const Bytes& bytes)
{
    WireReader reader(bytes);
    // The value is read to the end even from bad input; only afterwards does Failed decide whether
    // it counts.
    T value = WireCodec::Read<T>(reader);
    return reader.Failed() ? std::nullopt : std::optional<T>(std::move(value));
}

TEST(WireCodec, PrimitivesHaveTheirFixedBytes)
{
    // Signed numbers are zigzagged, -1 to 1, 1 to 2 and 64 to 128, and then cut into groups of
    // seven bits, so 128 takes two bytes.
    EXPECT_EQ(Encode(-1), (Bytes{0x01}));
    EXPECT_EQ(Encode(1), (Bytes{0x02}));
    EXPECT_EQ(Encode(64), (Bytes{0x80, 0x01}));
    EXPECT_EQ(Encode(int64_t{1'700'000'000}).size(), 5u);
    EXPECT_EQ(Encode(uint64_t{300}), (Bytes{0xAC, 0x02}));
    EXPECT_EQ(Encode(uint16_t{0x1234}), (Bytes{0x34, 0x12}));
    EXPECT_EQ(Encode(1.0f), (Bytes{0, 0, 0x80, 0x3F}));
    EXPECT_EQ(Encode(1.0), (Bytes{0, 0, 0, 0, 0, 0, 0xF0, 0x3F}));
    EXPECT_EQ(Encode(NetworkRef()), Encode(65535));
}

TEST(WireCodec, AbsentDiffersFromEmpty)
{
    // An absent value is written like a count of -1, which zigzags to 0x01, and an empty one like
    // a count of 0.
    EXPECT_EQ(Encode(std::optional<std::string>()), (Bytes{0x01}));
    EXPECT_EQ(Encode(std::optional<std::string>("")), (Bytes{0x00}));
    EXPECT_EQ(Encode(std::optional<std::vector<int>>()), (Bytes{0x01}));
    EXPECT_EQ(Encode(std::vector<int>()), (Bytes{0x00}));
    EXPECT_EQ(Encode(std::optional<Parcel>()), (Bytes{0x01}));
    EXPECT_EQ(Encode(std::optional(Parcel{})).front(), 0x00);
}

TEST(WireCodec, ARecordSurvivesAndEveryCutOfItFails)
{
    const Parcel parcel{Shade::Dark, "хрупкое", {INT64_MIN, -5, INT64_MAX}, {1, -2, 3.5}};
    Bytes bytes = Encode(parcel);
    EXPECT_EQ(Decode<Parcel>(bytes), parcel);
    while (!bytes.empty()) {
        bytes.pop_back();
        EXPECT_EQ(Decode<Parcel>(bytes), std::nullopt) << bytes.size();
    }
}

TEST(WireCodec, ARecordIsDescribedAlikeByEveryCompiler)
{
    std::string text;
    WireCodec::Describe<Parcel>(text);
    // Types appear under their mangled names, so this text holds for compilers that share the
    // Itanium ABI.
    EXPECT_EQ(text, "{shade N6Zolvan12_GLOBAL__N_15ShadeE;note ?*c;weights *l;place "
                    "N6Zolvan4Vec3E;}");
}

TEST(WireCodec, ForgedCountsAndNumbersFail)
{
    // -2 is negative without being the mark for absent, and the positive counts promise elements
    // that never follow.
    for (const int count : {-2, INT32_MIN, 1, INT32_MAX}) {
        EXPECT_FALSE(Decode<std::string>(Encode(count))) << count;
        EXPECT_FALSE(Decode<std::vector<Parcel>>(Encode(count))) << count;
    }
    EXPECT_FALSE(Decode<int32_t>(Encode(int64_t{1} << 40)));
    // Each byte says that another follows, while 64 bits need ten at most.
    EXPECT_FALSE(Decode<uint64_t>(Bytes(12, 0xFF)));
}

TEST(WireCodec, RotationsKeepAThirdOfADegree)
{
    EXPECT_EQ(Decode<Quat>(Encode(Quat::Identity)), Quat::Identity);
    // A quaternion of zeros is no rotation, so it has to decode to one that is.
    EXPECT_EQ(Decode<Quat>(Encode(Quat{0, 0, 0, 0})), Quat::Identity);
    for (float angle = 0; angle < 360; angle += 17) {
        const Quat rotation = Quat::Euler(angle * 0.3f, angle, -angle * 2);
        EXPECT_LT(Angle(*Decode<Quat>(Encode(rotation)), rotation), 0.33f);
    }
}

} // namespace
} // namespace Zolvan
