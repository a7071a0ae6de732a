/*
 * Measures the street HUD and the city map as rectangles, most of it at four window sizes. The
 * fixture brings up the UI, a streamer and an environment, then closes the HUD before a test
 * begins. Overlap is judged on what the draw list holds, the map on its tiles, vertices and
 * labels. The tests resize one shared window and step the frames themselves, so the order of
 * resizing, running and measuring matters.
 */
#include "content/world/Climate.h"
#include "engine/os/Window.h"
#include "engine/render/Texture.h"
#include "engine/scene/Objects.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiDrawList.h"
#include "game/world/WorldMap.h"
#include "game/world/streaming/WorldChunkStreamer.h"
#include "hud/CompactCityHud.h"
#include "hud/cards/CardStack.h"
#include "hud/map/CityMapMarkers.h"
#include "hud/map/CityMapSurface.h"
#include "hud/map/CityMapTiles.h"
#include "hud/map/CityNavigation.h"
#include "hud/views/CourierHud.h"
#include "support/game/DrivingTest.h"
#include "support/game/TestChunks.h"

namespace Zolvan {
namespace {

/// From 9:10 to 21:9.
constexpr Vec2 Screens[] = {{900, 1000}, {1024, 768}, {960, 540}, {2520, 1080}};

/// The street view with its clock, which needs a streamer and a climate.
class HudLayoutTest : public DrivingTest {
protected:
    HudLayoutTest()
    {
        Ui::Install();
        Ref<WorldChunkStreamer> streamer;
        {
            // The hold lasts to the end of the block, so the streamer has its manifest, and the
            // environment exists, before either is let go.
            const ActivationHold hold;
            streamer = Objects::FindOnly<WorldMap>().Object().Add<WorldChunkStreamer>();
            streamer->manifest =
                std::make_shared<WorldChunkManifest>(WorldChunkManifest{{TestChunk("Kept", 9000)}});
            AddWorldEnvironment(SceneObject::Create("Environment"));
        }
        streamer->BindOwner(*player);
        Await([&] { return streamer->Ready(); });
        RunFor(1);
        hud.Close();
    }

    // The window outlives the fixture, and some tests leave it at the last of the screens.
    ~HudLayoutTest() override { Window::Resize(int(screenBefore.x), int(screenBefore.y)); }

    /// Until the next frame.
    void ShowOccasionalCards()
    {
        for (const char* name : {"ClimateHUD", "ContractCompass", "PersonalGoalCard",
                                 "FirstStepsInvitation", "InjuryStatus"})
            hud.Object().FindDescendant(name)->SetActive(true);
        hud.Object().FindDescendant("InjuryStatus")->Require<UiText>().text = "Перелом";
        Own<CourierHud>().notice->text = "Посылка доставлена";
        // No frame runs before the measuring, so the stack has to be arranged by hand.
        hud.Find<CardStack>()->Arrange();
    }

    /// Where the plates and the free-standing texts are that can be seen.
    static std::vector<std::pair<std::string, Rect>> Blocks()
    {
        std::vector<std::pair<std::string, Rect>> blocks;
        UiDrawList list;
        for (const UiDrawItem& item : list.Collect()) {
            // The search for an enclosing graphic starts at the parent, or a graphic would find
            // itself. Text on a plate is skipped this way, as it is meant to lie over the plate.
            const SceneObject& object = item.graphic->Object();
            const auto part = object.Parent()->GetInParents<UiGraphic>();
            // The button that folds the radar sits on its corner.
            if (!part && item.tint.a > 0 && object.Name() != "−" &&
                !item.graphic->MeshFor(item.placement).indices.empty())
                blocks.emplace_back(object.Path(), item.placement.ScreenBounds());
        }
        return blocks;
    }

    void ExpectApartOnEveryScreen()
    {
        for (const Vec2 screen : Screens) {
            SCOPED_TRACE(fmt::format("{} x {}", screen.x, screen.y));
            Window::Resize(int(screen.x), int(screen.y));
            RunFor(0.5);
            ShowOccasionalCards();
            const auto blocks = Blocks();
            // An almost empty list would pass the loop below with next to nothing compared.
            EXPECT_GT(blocks.size(), 12u);
            // Each pair is compared once, so 13 blocks make 13 * 12 / 2 = 78 comparisons. The
            // first is shrunk by one so that blocks which merely touch do not count.
            for (auto first = blocks.begin(); first != blocks.end(); ++first) {
                for (auto second = first + 1; second != blocks.end(); ++second)
                    EXPECT_FALSE(first->second.Grown(-1).Overlaps(second->second))
                        << first->first << " and " << second->first;
            }
        }
    }

    const Vec2 screenBefore = Window::Size();
    CompactCityHud& hud = Own<CompactCityHud>();
};

TEST_F(HudLayoutTest, NothingOverlapsOnFootOrAtTheWheel)
{
    hud.CombatExpanded = true;
    ExpectApartOnEveryScreen();

    Park(VehicleTemplates::Sedan);
    RunFor(1);
    // Without the car the second round would only repeat the one on foot, so the test stops here.
    ASSERT_TRUE(TryEnter());
    ExpectApartOnEveryScreen();
}

TEST_F(HudLayoutTest, TheMapIsCoveredAtTheScreensScaleAndKeepsNoMoreThanThat)
{
    CityNavigation& navigation = *hud.Navigation();
    navigation.Open();
    const CityMapSurface& map = navigation.Map();
    // This is the component's own list, not a copy, so it follows the zooming and is seen to empty
    // after Close.
    const auto& tiles = map.Object().GetInChildren<CityMapTiles>()->Tiles();
    const float mapPixels = map.Frame().Placement().ScreenBounds().width;

    for (const float zoom : {0.0f, 3.0f, 10.0f, 0.5f}) {
        navigation.Zoom(zoom);
        navigation.Pan({1000, -3000});
        SCOPED_TRACE(map.span);
        float covered = 0;
        for (const CityMapTiles::Tile& tile : tiles)
            tile.picture->Pixels();
        RunFor(0.2);
        for (const CityMapTiles::Tile& tile : tiles) {
            // Screen pixels per picture pixel. A tile 500 wide in a span of 2000, on a map 800
            // pixels wide, takes up 500 / 2000 * 800 = 200 pixels, so a picture 200 wide gives 1.
            // Anything from 0.79 to 1.21 passes.
            const float enlargement =
                tile.area.width / map.span * mapPixels / float(tile.picture->Width());
            EXPECT_NEAR(enlargement, 1, 0.21);
            // A tile that is kept but lies out of view fails here.
            const Rect shown = tile.area.Intersection(map.View());
            EXPECT_GT(shown.width * shown.height, 0);
            covered += shown.width * shown.height;
        }
        // Ground outside the city needs no tiles, so only the visible part of the city counts. A
        // gap pulls the ratio below 1, and tiles lying over each other push it above.
        const Rect city = map.View().Intersection(navigation.atlas->worldBounds);
        EXPECT_NEAR(covered / (city.width * city.height), 1, 0.02);
    }
    navigation.Close();
    EXPECT_TRUE(tiles.empty());
}

TEST_F(HudLayoutTest, TheArrowOnTheMapPointsWhereThePlayerFaces)
{
    const float yaw = 60;
    Place(player->Position(), yaw);
    hud.Navigation()->Open();
    const CityMapSurface& map = hud.Navigation()->Map();
    CityMapMarkers& markers = *map.Object().GetInChildren<CityMapMarkers>();

    // It comes last, so the last colour is its own.
    const auto& vertices = markers.MeshFor(markers.Frame().Placement()).vertices;
    const Vec2 at = map.Project(hud.Navigation()->PlayerPosition());
    Vec2 tip;
    for (const UiVertex& vertex : vertices) {
        if (vertex.color == vertices.back().color && (vertex.position - at).Length() > tip.Length())
            tip = vertex.position - at;
    }
    // With x before y the angle is measured clockwise from straight up, as yaw is: a tip towards
    // (0.87, 0.5) gives 60.
    EXPECT_NEAR(Math::Degrees(std::atan2(tip.x, tip.y)), yaw, 5);
}

TEST_F(HudLayoutTest, TheMapNamesTheChosenPlaceAndCutsNoName)
{
    CityNavigation& navigation = *hud.Navigation();
    navigation.Open();
    const CityMapSurface& map = navigation.Map();
    for (const Vec2 screen : Screens) {
        Window::Resize(int(screen.x), int(screen.y));
        for (const CityMapPlace& place : navigation.Places()) {
            SCOPED_TRACE(fmt::format("{} on {} x {}", place.title, screen.x, screen.y));
            navigation.SelectPlace(place);
            int named = 0;
            for (const auto& name : map.Object().GetAllInChildren<UiText>()) {
                const Vec2 size{name->PreferredWidth(), name->PreferredHeight()};
                const Rect letters = Rect::Around(
                    name->Frame().position, {std::min(size.x, name->Frame().Extent().x), size.y});
                const Rect view = map.Frame().LocalRect();
                EXPECT_TRUE(view.Contains(letters.Min()) && view.Contains(letters.Max()))
                    << name->text;
                // The y is the label's own, so this asks only whether the name spans x = 0, the
                // middle of the map.
                named += name->text == place.title && letters.Contains({0, letters.Center().y});
            }
            EXPECT_EQ(named, 1);
        }
    }
}

TEST_F(HudLayoutTest, NoNameButThatOfTheChosenPlaceCoversThePlayersArrow)
{
    constexpr Vec2 NameOffset{0, -24};
    CityNavigation& navigation = *hud.Navigation();
    navigation.Open();
    const CityMapSurface& map = navigation.Map();
    const auto namesOverArrow = [&] {
        // Centring puts the arrow at the labels' origin, which is why its box of 20 by 20 is built
        // around zero.
        navigation.CenterPlayer();
        return std::ranges::count_if(
            map.Object().GetAllInChildren<UiText>(), [](const Ref<UiText>& name) {
                const Vec2 letters{name->PreferredWidth(), name->PreferredHeight()};
                return Rect::Around(name->Frame().position, letters)
                    .Overlaps(Rect::Around({}, {20, 20}));
            });
    };
    for (const CityMapPlace& place : navigation.Places()) {
        SCOPED_TRACE(place.title);
        // Puts the player under the place's name instead of on the place. At 2 units per pixel the
        // 24 pixels become 48 units of z.
        const Vec2 underName = place.position + NameOffset * map.UnitsPerPixel();
        Place({underName.x, 0, underName.y}, 0);
        navigation.ClearWaypoint();
        EXPECT_EQ(namesOverArrow(), 0);
        navigation.SelectPlace(place);
        EXPECT_EQ(namesOverArrow(), 1);
    }
}

} // namespace
} // namespace Zolvan
