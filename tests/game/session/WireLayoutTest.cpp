/*
 * Pins the byte form of the records sent over the network. ExpectLayout encodes a sample through
 * the codec, compares it with hex spelled out by hand, reads it back and tries a truncated copy.
 * Many samples give neighbouring fields different values, so that swapping two of them changes the
 * bytes. The last test starts a host and checks that the layouts of its spawned components are in
 * the fingerprint's set.
 */
#include "engine/core/Text.h"
#include "engine/net/WireCodec.h"
#include "game/characters/vehicles/VehicleDents.h"
#include "game/characters/vehicles/VehicleInputState.h"
#include "game/characters/vehicles/VehicleMotion.h"
#include "game/characters/vehicles/VehicleSeatState.h"
#include "game/conflict/health/HealthSnapshot.h"
#include "game/conflict/incidents/DispatchFrame.h"
#include "game/economy/courier/CourierOrder.h"
#include "game/economy/inventory/InventorySlot.h"
#include "game/economy/taxi/TaxiOrder.h"
#include "game/population/simulation/NpcFrame.h"
#include "game/session/chat/CityChatLine.h"
#include "game/session/connection/TicketMessages.h"
#include "game/session/persistence/CharacterSnapshot.h"
#include "game/session/progression/CityEventRewards.h"
#include "game/session/progression/CityEventRun.h"
#include "game/session/progression/PlayerSkills.h"
#include "game/session/rides/BusRideState.h"
#include "game/session/rides/MetroRideState.h"
#include "game/world/environment/RealWeatherSnapshot.h"
#include "support/game/GameTest.h"

#include <fmt/ranges.h>

namespace Zolvan {
namespace {

template <class T>
std::string Hex(const T& value)
{
    WireWriter writer;
    WireCodec::Write(writer, value);
    return fmt::format("{:02x}", fmt::join(writer.Bytes(), ""));
}

/// The record is written as these bytes, reads back from them, and from nothing shorter.
template <class T>
void ExpectLayout(const T& value, std::string bytes)
{
    // Spaces only group the expected bytes for the reader.
    std::erase(bytes, ' ');
    EXPECT_EQ(Hex(value), bytes);

    WireWriter writer;
    WireCodec::Write(writer, value);
    WireReader whole(writer.Bytes());
    // Comparing the re-encoded bytes spares the record types an equality operator.
    EXPECT_EQ(Hex(WireCodec::Read<T>(whole)), bytes);
    // Dropping one byte needs a record that has at least one.
    WireReader cut(writer.Bytes().first(writer.Bytes().size() - 1));
    WireCodec::Read<T>(cut);
    EXPECT_TRUE(cut.Failed()) << bytes;
}

TEST(WireLayouts, Session)
{
    // Signed numbers are zigzag varints: 1 becomes 02, -1 becomes 01, and 64 becomes 128, written
    // 80 01. A string is its UTF-8 bytes after such a count, so these three bytes are led by 06.
    ExpectLayout(TicketBroadcast{"Я1"}, "06 d0af31");
    ExpectLayout(TicketResponse{true}, "01");
    // A varint without the zigzag: 300 is 2 * 128 + 44, so the low seven bits with the
    // continuation bit give ac and the rest gives 02.
    ExpectLayout(WireBroadcast{300}, "ac02");
    // An optional starts with 01 when it is empty and with 00 when a value follows, the reverse of
    // what a plain flag would suggest.
    ExpectLayout(std::optional<CharacterProfile>{}, "01");
    ExpectLayout(std::optional(CharacterProfile{"a", 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13}),
                 "00 0261 02 04 06 08 0a 0c 0e 10 12 14 16 18 1a");
    ExpectLayout(CityChatLine{64, 1'700'000'000, -1, CityChatChannel::Whisper, "a", ""},
                 "8001 80c49fd50c 01 06 0261 00");
    ExpectLayout(CyberwareState{1, 2, 3, 4, 5}, "02 04 06 08 0a");
    ExpectLayout(CityEventRewards{1, 2, 3, 4}, "02 04 06 08");
    ExpectLayout(CityEventRun{1, 2, 3, 4, 5, 6, 7}, "02 04 06 08 0a 0c 0e");
    ExpectLayout(PlayerSkills{1, 2, 3, 4, 5, 6, 7, 8, 9}, "02 04 06 08 0a 0c 0e 10 12");

    // Both rides are held to this one string, so their records must stay alike. Floats are four
    // little-endian bytes: 1 is 3f800000 and comes out as 00 00 80 3f.
    const std::string ride = "02 04 01 0000803f 00000040 000080bf" + Hex(Quat{});
    ExpectLayout(BusRideState{1, 2, true, {1, 2, -1}, {}}, ride);
    ExpectLayout(MetroRideState{1, 2, true, {1, 2, -1}, {}}, ride);
}

TEST(WireLayouts, Economy)
{
    ExpectLayout(BusinessLedger{1, 2, 3, 4, 5, 6}, "02 04 06 08 0a 0c");
    ExpectLayout(CityLivingState{1, 2, 3, 4}, "02 04 06 08");
    ExpectLayout(BodyState{1, 2, 3, 4}, "02 04 06 08");
    // Two fixed 16-bit numbers, low byte first: 258 is 0x0102 and is written 02 01.
    ExpectLayout(InventorySlot{1, 258}, "0100 0201");
    ExpectLayout(CourierOrder{CourierState::Delivering, 3, 128, 4, true}, "02 0300 8001 08 01");
    // The defaulted field comes out as 131070, the zigzag form of 65535.
    ExpectLayout(TaxiOrder{TaxiPhase::Driving, 1, 2, {}, 3}, "02 02 04 feff07 06");
}

TEST(WireLayouts, Conflict)
{
    ExpectLayout(JusticeState{{}, 1, 2, 3, 4, 5, 6, true}, "01 02 04 06 08 0a 0c 01");
    ExpectLayout(RecoveryState{1, 2, 3, 4, 5, 6, 7, 8}, "02 04 06 08 0a 0c 0e 10");
    ExpectLayout(HealthSnapshot{30, 100}, "3c c801");
    ExpectLayout(DispatchFrame{DispatchPhase::Returning, 1, 2, 3}, "03 0000803f 00000040 06");
}

TEST(WireLayouts, WorldAndVehicles)
{
    // The fifth field is a double and takes eight bytes, the floats after it four each.
    ExpectLayout(RealWeatherSnapshot{1, 2, 3, 4, 1, 1, 2, -1, 5, true},
                 "02 04 06 08 000000000000f03f 0000803f 00000040 000080bf 0a 01");
    ExpectLayout(VehicleInputState{1, 2, -1, 0, true}, "0000803f 00000040 000080bf 00000000 01");
    ExpectLayout(VehicleMotion{1, 2, true}, "0000803f 00000040 01");
    ExpectLayout(VehicleDents{1, 2, -1, -2, 0, 4},
                 "0000803f 00000040 000080bf 000000c0 00000000 00008040");
    ExpectLayout(VehicleSeatState{{}, {1, 0, 0}, {}},
                 "feff07 0000803f 00000000 00000000" + Hex(Quat{}));

    const NpcFrame frame{{1, 2}, 3, 4, NpcMood::Down, {1, 0, 0}, {0, 1, 0}, {0, 0, 1}, 1, 2, 4};
    ExpectLayout(std::vector{frame},
                 "02 0102 06 08 03 0000803f 00000000 00000000 00000000 0000803f 00000000"
                 "00000000 00000000 0000803f 0000803f 0000000000000040 0000000000001040");
    ExpectLayout(std::optional<std::vector<NpcFrame>>{}, "01");
}

/// One that the fingerprint missed could change without anybody noticing.
TEST_F(GameTest, TheWireFingerprintCoversEverySpawnedComponent)
{
    // Hosting comes first because only spawned objects are walked. A layout without a line break
    // is passed over.
    Host();
    const std::set<std::string> covered = WireFingerprint::Layouts();
    for (const Ref<NetworkObject>& object : network->Objects())
        for (const auto& each : object->Object().GetAllInChildren<NetworkComponent>())
            if (const std::string layout = each->WireLayout(); Text::Contains(layout, "\n"))
                EXPECT_TRUE(covered.contains(layout)) << layout;
}

} // namespace
} // namespace Zolvan
