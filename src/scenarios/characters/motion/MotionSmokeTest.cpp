/*
 * Plays one long session in a fixed order: join, look over the loaded world and the animals,
 * examine the player's own figure, take portraits and walk, then travel to a café street and to
 * the river. Script fetches the player's visual and its object once, after the animal checks, and
 * reads both again in later steps. The road decals are checked before either trip, while the
 * street and river details are looked for only after the trip that should stream them in.
 */
#include "scenarios/characters/motion/MotionSmokeTest.h"

#include "engine/core/Text.h"
#include "engine/physics/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "game/characters/body/CharacterVisual.h"
#include "game/economy/lifestyle/CityVenueCatalog.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"

namespace Zolvan {
namespace {

const bool registered = SmokeRegistry::Add<MotionSmokeTest>({.flag = "-zolvan-motion-smoke",
                                                             .objectName = "MotionSmoke",
                                                             .word = "MOTION",
                                                             .deadline = 240});

/// Real shopping centres and chains, which no venue of the city may be named after.
constexpr std::string_view RealBrands[] = {"МЕГА",        "KazanMall", "Афимолл",  "Авиапарк",
                                           "World Class", "Ашан",      "Starbucks"};

constexpr Vec3 CafeStreet{275, -14, -430};
constexpr Vec3 Embankment{390, -13.9, 534};

// The brand may stand anywhere in the title, so a longer title with a brand inside it counts too.
bool NamedAfterBrand(const CityVenue& venue)
{
    return std::ranges::any_of(
        RealBrands, [&](std::string_view brand) { return Text::Contains(venue.title, brand); });
}

// Hookahs match by prefix, so "HookahTable" counts, while the other two names must match whole.
bool IsSmokingProp(const Ref<SceneObject>& object)
{
    const std::string& name = object->Name();
    return name.starts_with("Hookah") || name == "LoungeSmoke" || name == "AdultLoungeFurniture";
}

// Takes whole names only; the checks that need a prefix go through AllBeginning.
template <class T>
std::vector<Ref<T>> AllNamed(std::string_view name)
{
    return Where(Objects::FindAll<T>(), [name](const T& found) { return found.Name() == name; });
}

} // namespace

Routine MotionSmokeTest::Script()
{
    shot = {.path = "Logs/Motion/{}.png",
            .phoneFile = "motion-{}.png",
            .leadSeconds = 0.5,
            .settleSeconds = 0.8};
    travel = {
        .requestLabel = "DETAIL_{}_VISIT", .readyLabel = "DETAIL_{}_STREAMED", .settleSeconds = 1};
    co_await Join();
    CheckNamesAndProps();
    co_await AnimalChecks();

    visual = player->Object().GetInChildren<CharacterVisual>();
    root = visual->Object();
    CheckBody();
    CheckWardrobe();
    CheckFace();
    co_await ChooseGraphics();
    co_await BrowseCreatorFaces();

    Check(root->Find("leftArm/Elbow/Wrist"), "INDEPENDENT_WRIST");
    Daylight();
    CheckPanelsLeaveNoTrace();
    co_await Seconds(1);
    // The second of waiting before this gives the blend time to fall. A value just above zero
    // still passes, so the check does not hang on reaching exactly 0.
    Check(visual->MotionBlend() < 0.05f, "IDLE_SETTLED");
    co_await WatchIdleFace();
    CheckRoadDecals();
    co_await TakePortraits();
    co_await WalkByJoystick();
    CheckResidentsPresent();

    co_await VisitStreet();
    co_await VisitRiver();
}

Routine MotionSmokeTest::Join()
{
    if (PhoneMode()) {
        const Credentials fixture =
            co_await TakeFixture("motion-fixture.json", "LOGIN_FIXTURE", 45);
        const auto takesCredential = [](const UiInputField& field) {
            return field.Name() == "Login" || field.Name() == "Password";
        };
        // Signing in waits until both fields exist. The count must be exactly two, so a third
        // field with either name would keep the wait going until its limit.
        co_await Until(
            [&] { return Where(AllBelow<UiInputField>(ui), takesCredential).size() == 2; },
            "LOGIN_UI_READY", 20);
        SignIn(fixture);
    } else {
        Press("ClientButton");
    }
    co_await EnterWorld("AUTHENTICATED_WORLD", 55);
    co_await Seconds(1);
    hud->Close();
}

void MotionSmokeTest::CheckNamesAndProps()
{
    Check(std::ranges::none_of(Own<NetworkLifestyle>().catalog->venues, NamedAfterBrand),
          "FICTIONAL_VENUE_LABELS");
    // Inactive objects are searched as well, so a prop that is merely switched off still fails the
    // check.
    Check(std::ranges::none_of(Objects::AllObjects(Inactive::Include), IsSmokingProp),
          "NO_SMOKING_PROPS_IN_LOADED_WORLD");
}

void MotionSmokeTest::CheckRoadDecals()
{
    // A decal without a material fails too, as the null test comes before the shader name is read.
    const auto onlyPaint = [](const Ref<MeshRenderer>& decal) {
        const auto material = decal->MainMaterial();
        return material && material->ShaderName() == "Zolvan/StreetDecal" &&
               !decal->Get<Collider>();
    };
    // all_of is true for an empty list, so this check first makes sure that there are decals to
    // judge.
    Check(!AllBeginning<MeshRenderer>("SurfaceDecals_Road").empty(), "ROAD_DECALS_STREAMED");
    Check(std::ranges::all_of(AllBeginning<MeshRenderer>("SurfaceDecals_"), onlyPaint),
          "DECALS_MATERIAL_AND_NO_COLLISION");
}

Routine MotionSmokeTest::VisitStreet()
{
    co_await Travel(CafeStreet, "STREET");
    co_await Punch();
    Check(CentreDotHidden(), "CENTER_REMAINS_CLEAR");

    const auto tables = AllNamed<BoxCollider>("CafeTableCollision");
    Check(tables.size() >= 2, "OUTDOOR_CAFES_INSTALLED");
    CheckResidentLooks();

    const Vec3 table = Nearest(tables, player->Position())->Position();
    const SceneObject& house = Nearest(AllBeginning<BoxCollider>("ProfFacade_"), table)->Object();
    // The house gives the place and the rotation, the table gives the height. With a table at
    // -13.5 the base lies at -13.92 and the camera, 5 higher, at -8.92, wherever the house has its
    // origin.
    const Pose base{house.Position().WithY(table.y - 0.42f), house.Rotation()};
    co_await FramedShot("street", base.ToWorld({12, 5, 25}), base.ToWorld({0, 3, 5}));
}

Routine MotionSmokeTest::VisitRiver()
{
    co_await Travel(Embankment, "RIVER");
    Check(!AllNamed<MeshRenderer>("EmbankmentFurniture4").empty(), "RIVER_DETAILS_STREAMED");
    Check(!AllBeginning<MeshRenderer>("SurfaceDecals_River").empty(), "RIVER_DECALS_STREAMED");
    co_await FramedShot("river", {384, -11.7, 540}, {392, -12.75, 548.5});
}

} // namespace Zolvan
