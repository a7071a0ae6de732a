/*
 * Turns records into JSON and back, with the fields taken from their Boost descriptions. The tests
 * cover exact round trips, defaults for absent keys, and refusal of text that is malformed or does
 * not fit the field.
 */
#include "engine/core/RecordJson.h"

#include <gtest/gtest.h>

namespace Zolvan {
namespace {

enum class Shade : uint8_t { Light, Dark };

struct Inner {
    uint16_t count = 7;
    Shade shade = Shade::Light;
};
BOOST_DESCRIBE_STRUCT(Inner, (), (count, shade))

struct Outer {
    int64_t money = 0;
    float share = 0;
    std::optional<std::string> note;
    std::vector<Inner> parts;
    bool flag = false;
};
BOOST_DESCRIBE_STRUCT(Outer, (), (money, share, note, parts, flag))

struct Forgetful {
    int32_t named = 0;
    std::optional<std::string> forgotten;
};
// Leaves out one field on purpose, so that the assertion below proves Complete notices it.
BOOST_DESCRIBE_STRUCT(Forgetful, (), (named))
static_assert(RecordDescription<Outer>::Complete && !RecordDescription<Forgetful>::Complete);

TEST(RecordJson, KeepsFieldOrderAndExactIntegers)
{
    // The integer is 2^53 + 1, which a double cannot hold, and 0.1 must not come back with the
    // extra digits of a float widened to double.
    const std::string text = R"({"money":9007199254740993,"share":0.1,"note":"Я",)"
                             R"("parts":[{"count":2,"shade":1}],"flag":true})";
    EXPECT_EQ(RecordJson::Write(RecordJson::Read<Outer>(text).value()), text);
}

TEST(RecordJson, MissingKeysKeepTheirDefaults)
{
    const Outer read = RecordJson::Read<Outer>(R"({"other":1,"note":null,"parts":[{}]})").value();
    EXPECT_FALSE(read.note);
    EXPECT_EQ(read.parts.at(0).count, 7);
}

TEST(RecordJson, RefusesWhatDoesNotFit)
{
    // The last two are one past the greatest int64_t and one past the greatest uint16_t.
    for (const char* bad : {"", "{", "null", "[]", R"({"money":"1"})", R"({"money":1.5})",
                            R"({"money":9223372036854775808})", R"({"parts":[{"count":65536}]})"})
        EXPECT_FALSE(RecordJson::Read<Outer>(bad)) << bad;
    // The brackets balance, so depth is the sole ground for refusal.
    EXPECT_FALSE(Json::Parse(std::string(30000, '[') + std::string(30000, ']')));
}

TEST(Json, NestedAndEmptyContainersKeepTheirShape)
{
    const std::string text = R"([{},[],{"a":[1,{"b":null}],"":{},"c":-2.5},[[true]],"x"])";
    EXPECT_EQ(Json::Parse(text).value().ToString(), text);
    EXPECT_FALSE(Json::Parse(text + "]"));
}

} // namespace
} // namespace Zolvan
