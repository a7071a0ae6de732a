/*
 * Checks text, identifiers and dates at their awkward edges: characters outside the basic plane,
 * broken UTF-8, Cyrillic case, numbers out of range, and times before 1970.
 */
#include "engine/core/Text.h"
#include "engine/core/DateTime.h"
#include "engine/core/Guid.h"

#include <gtest/gtest.h>

namespace Zolvan {

TEST(Text, LengthsAndCutsCountUtf16Units)
{
    EXPECT_EQ(Text::Length("Яb\U0001F600"), 4);
    // The emoji takes two UTF-16 units, the third and the fourth. A cut after three would split
    // it, so it is dropped whole.
    EXPECT_EQ(Text::Left("Яb\U0001F600", 3), "Яb");
    EXPECT_EQ(Text::Left("Яb", 9), "Яb");
}

TEST(Text, MalformedBytesReadAsReplacementCharacters)
{
    // D0 opens a sequence of two bytes whose second is missing.
    EXPECT_EQ(Text::Decode("a\xD0"), U"a\uFFFD");
}

TEST(Text, CaseAndWhiteSpaceKnowCyrillic)
{
    EXPECT_EQ(Text::Upper("ёлка җ"), "ЁЛКА Җ");
    EXPECT_TRUE(Text::ContainsIgnoringCase("Улица Баумана", "бАУм"));
    EXPECT_EQ(Text::Trim("\u00A0 а б\t\n"), "а б");
    EXPECT_EQ(Text::Trim("  "), "");
}

TEST(Text, FormatsAndParsesNumbers)
{
    EXPECT_EQ(Text::Grouped(-1234567, " "), "-1 234 567");
    // The sign is no digit, so three digits get no separator in front.
    EXPECT_EQ(Text::Grouped(-123, " "), "-123");
    EXPECT_EQ(Text::Decimal(2.50, 2), "2,5");
    EXPECT_EQ(Text::Decimal(100, 1), "100");
    EXPECT_EQ(Text::ParseInt(" +12 "), 12);
    for (const char* bad : {"", "1x", "+-1", "1.5", "2147483648"})
        EXPECT_FALSE(Text::ParseInt(bad)) << bad;
    EXPECT_FALSE(Text::ParseNumber("nan"));
}

TEST(Guid, RoundTripsAndRefusesAnythingElse)
{
    const Guid guid = Guid::New();
    EXPECT_EQ(Guid::Parse(guid.ToString()), guid);
    EXPECT_EQ(Guid::Parse(guid.ToCompactString()), guid);
    // The last one has 32 digits, but its first hyphen comes one place early.
    for (const char* bad :
         {"", "../../../../../../../../../../ab", "0123456-89abc-def0-1234-56789abcdef0"})
        EXPECT_FALSE(Guid::IsValid(bad)) << bad;
}

TEST(DateTime, ConvertsAroundALeapDayAndBeforeTheEpoch)
{
    const DateTime leap = DateTime::FromUnix(1'709'190'300);
    EXPECT_EQ(leap.IsoText(), "2024-02-29T07:05:00Z");
    EXPECT_EQ(leap.DayOfWeek(), 4);
    // 31 days of January and 29 of February.
    EXPECT_EQ(leap.DayOfYear(), 60);
    EXPECT_EQ(leap.ToUnix(), 1'709'190'300);
    // Division has to round down here, since rounding towards zero would land in 1970.
    EXPECT_EQ(DateTime::FromUnix(-1).IsoText(), "1969-12-31T23:59:59Z");
}

} // namespace Zolvan
