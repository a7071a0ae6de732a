/*
 * Dresses humanoid figures in different ways and reads back the resulting style, face, tint, scale
 * and visibility. The first group builds citizens and bare models directly. The middle group
 * starts a session and buys a jacket, loads a heavy body or runs a server without a local body.
 * The last group seats players in a sedan and compares the figure at the wheel with the player it
 * stands for. Changes are made first, and where the look follows a frame or the network, the test
 * steps or runs the world before it reads the result.
 */
#include "content/people/Citizens.h"
#include "content/people/Cloths.h"
#include "content/session/SessionContent.h"
#include "engine/net/NetworkManager.h"
#include "engine/render/DetailGroup.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinRenderer.h"
#include "engine/scene/Objects.h"
#include "engine/ui/UiButton.h"
#include "game/characters/appearance/CharacterCustomizationCatalog.h"
#include "game/characters/appearance/CitizenFacePresentation.h"
#include "game/characters/appearance/ClothingStand.h"
#include "game/characters/appearance/DriverFigure.h"
#include "game/characters/appearance/GarmentPresentation.h"
#include "game/characters/appearance/NetworkWardrobe.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/population/citizens/RobotCitizen.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/CharacterProfile.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/session/player/NetworkWallet.h"
#include "game/world/environment/ClimateGlobals.h"
#include "support/game/DrivingTest.h"

namespace Zolvan {
namespace {

// Reads the tint set on the cloth slot of the most detailed garment only. The tests take
// Color::Clear to mean that no jacket or uniform colour is applied.
Color ClothTint(const SceneObject& figure)
{
    return figure.Find("GarmentLOD0")
        ->Require<SkinRenderer>()
        .SlotProperties(GarmentSlot::Cloth)
        .GetColor("_Color");
}

class Appearance : public GameTest {
protected:
    // Returns the visual, not the object created here, so a component meant for the citizen itself
    // has to go on the result's Parent().
    SceneObject& Citizen(const CitizenPlan& plan)
    {
        return *BuildCitizen(SceneObject::Create("Citizen"), plan).visual;
    }
};

TEST_F(Appearance, ACitizensNumberAndAttirePickItsLookAndFace)
{
    struct Case {
        CitizenPlan plan;
        int style;
        int face;
    };
    // The number selects among 16 styles: 15 is kept and 21 becomes 21 - 16 = 5. For -8 the result
    // is 8, so a negative number still lands on a valid style. The police uniform overrides the
    // number, giving style 5 to citizen 1.
    const Case cases[] = {
        {{.number = 15}, 15, 2},
        {{.number = -8}, 8, 1},
        {{.number = 21, .attire = {true}, .disturbable = true}, 5, 3},
        {{.number = 1, .attire = {false, Cloths::Uniform(Cloths::Service::Police)}}, 5, 0},
    };
    for (const Case& each : cases) {
        SceneObject& figure = Citizen(each.plan);
        EXPECT_EQ(GarmentPresentation::Ensure(figure)->Style(), each.style);
        EXPECT_EQ(CitizenFacePresentation::Ensure(figure)->Appearance(), each.face);
        EXPECT_EQ(ClothTint(figure),
                  each.plan.attire.jacket ? each.plan.attire.jacket->MainColor() : Color::Clear);
        // Checked at each detail level, because a piece missing from one level would vanish only
        // at that distance.
        for (const DetailLevel& level : figure.Require<DetailGroup>().Levels())
            EXPECT_EQ(level.renderers.size(), 4u) << "garment, face, hair and eyes";
    }
}

TEST_F(Appearance, AllButPlayersDressForTheWeatherAndForIndoors)
{
    // Looks come in two banks of eight, so 8 + Coat is the second bank's coat. Weather swaps a
    // look inside its own bank.
    constexpr int Suit = 2;
    constexpr int Coat = 3;
    constexpr int Summer = 6;
    SceneObject& street = SceneObject::Create("Street");
    AddSeatedFigure(street, {}, 0, 0, Summer);
    SceneObject* figures[] = {&Citizen({.number = Summer}),
                              &Citizen({.number = 8 + Summer, .attire = {.female = true}}),
                              &Citizen({.number = 8 + 1}),
                              &Citizen({.number = 8 + Coat}),
                              street.Find("SeatedFigure").Get(),
                              &AddHumanoid(street, "Visual")};
    // Steps once before reading, so that the figures can react to the change made just before the
    // call.
    const auto worn = [&] {
        Step();
        std::vector<int> styles;
        for (SceneObject* figure : figures)
            styles.push_back(GarmentPresentation::Ensure(*figure)->Style());
        return styles;
    };
    // Figure 5 is a plain humanoid, as a player's body is. It gets a coat while the weather is
    // warm, because a citizen in that look would be changed into a suit and the difference would
    // show.
    GarmentPresentation::Ensure(*figures[5])->SetLook(Coat, 0);

    // In warm weather only the fourth citizen changes, from 8 + Coat to 8 + Suit. The plain
    // humanoid keeps its coat.
    const std::vector warm{Summer, 8 + Summer, 8 + 1, 8 + Suit, Summer, Coat};
    EXPECT_EQ(worn(), warm);
    ShaderGlobals().SetFloat(ClimateGlobals::Winter, 1);
    // Winter turns both summer looks and the suit into the coat of their bank, while 8 + 1 stays
    // as it is in either season.
    EXPECT_EQ(worn(), (std::vector{Coat, 8 + Coat, 8 + 1, 8 + Coat, Coat, Coat}));

    const auto move = [&](Vec3 way) {
        for (SceneObject* figure : figures)
            figure->SetPosition(figure->Position() + way);
    };
    // Being 300 m down counts as indoors: the warm looks return although Winter is still 1.
    constexpr Vec3 ToARoom{0, -300, 0};
    move(ToARoom);
    EXPECT_EQ(worn(), warm);
    move(-ToARoom);
    EXPECT_EQ(worn()[0], Coat) << "out again";
}

TEST_F(Appearance, RobotsAndModelsWithoutTheRigStayBare)
{
    SceneObject& robot = Citizen({});
    // The marker sits on the citizen and not on its visual, so Ensure has to look above the model
    // it is given. The statue fails for another reason: it has no rig.
    robot.Parent()->Add<RobotCitizen>();
    for (SceneObject* model : {&robot, &SceneObject::Create("Statue")}) {
        EXPECT_FALSE(GarmentPresentation::Ensure(*model));
        EXPECT_FALSE(CitizenFacePresentation::Ensure(*model));
    }
}

TEST_F(Appearance, ACustomizedProfileSetsOutfitSkinHairAndSize)
{
    const auto palette = CharacterCustomizationCatalog::Active();
    SceneObject& figure = AddHumanoid(SceneObject::Create("Person"), "Visual");
    palette->Apply(figure, {.customizationVersion = 1,
                            .height = 1,
                            .build = 2,
                            .skin = 4,
                            .hair = 0,
                            .starterOutfit = 2});
    // Height sets y and build sets x and z. Height 1 gives 0.89 here, while height 2 with the same
    // build gives 1.08 in the tall driver's test.
    EXPECT_EQ(figure.LocalScale(), Vec3(1.22, 0.89, 1.22));
    EXPECT_EQ(figure.Require<GarmentPresentation>().Style(), 4);
    EXPECT_FALSE(figure.Find("HeadRig/NaturalHairLOD1")->Require<MeshRenderer>().mesh);

    // A look beyond the last is held at 15. It doesn't wrap as a citizen's number does, which
    // would give 99 % 16 = 3.
    figure.Require<GarmentPresentation>().SetLook(99, 0);
    EXPECT_EQ(figure.Require<GarmentPresentation>().Style(), 15);
    // Read after the look has changed, so the skin chosen in the profile must survive a new
    // outfit, and on the coarsest garment too.
    EXPECT_EQ(figure.Find("GarmentLOD2")->Require<SkinRenderer>().materials[GarmentSlot::Skin],
              palette->skins[4]);
}

TEST_F(Appearance, TheJacketIsPaidForOnceAndChangedForFree)
{
    // One unit short of the price, so that the later credit of 1 makes the balance exactly enough
    // and the purchase must leave 0.
    backend.character.balance = NetworkWardrobe::JacketPrice - 1;
    Host();
    SceneObject& shop = SceneObject::Create("Stand");
    shop.SetPosition({30, 0, 30});
    auto& stand = shop.Add<ClothingStand>();
    shop.Add<NetworkObject>();
    network->Server().Spawn(shop);
    auto& wardrobe = Own<NetworkWardrobe>();
    SceneObject& figure = *player->Object().Find("Visual");
    std::string notice;
    wardrobe.Notified.Subscribe(*this, [&](const std::string& text) { notice = text; });
    // Waits half a second before each try, since the stand refuses a use that follows another too
    // closely. The "too soon" check calls the stand directly to skip this wait.
    const auto use = [&] {
        RunFor(0.5);
        return stand.TryInteractOnServer(*player->interactor);
    };

    // The stand is at z = 30, so this is 1.5 m away and within reach. The place at z = 26 is 4 m
    // away and is refused.
    Place({30, 0, 28.5});
    EXPECT_FALSE(use());
    Await([&] { return notice == "Нужно 500 ₽. Выполните одну доставку."; });

    ASSERT_TRUE(Own<NetworkWallet>().CreditOnServer(1));
    Place({30, 0, 26});
    EXPECT_FALSE(use()) << "out of reach";
    Place({30, 0, 28.5});
    ASSERT_TRUE(player->health->ApplyDamageOnServer(100));
    EXPECT_FALSE(use()) << "unconscious";
    ASSERT_TRUE(player->health->ReviveOnServer());
    EXPECT_TRUE(use());
    EXPECT_FALSE(stand.TryInteractOnServer(*player->interactor)) << "too soon";
    EXPECT_EQ(Own<NetworkWallet>().BalanceKopeks(), 0);
    EXPECT_EQ(ClothTint(figure), wardrobe.redJacket->MainColor());
    EXPECT_EQ(stand.ActionTextFor(*player->interactor), "Надеть базовую куртку · бесплатно");

    // The balance is 0 by now, so this use can succeed only if changing back costs nothing. The
    // jacket comes off but stays owned.
    EXPECT_TRUE(use());
    EXPECT_TRUE(wardrobe.OwnsJacket());
    EXPECT_EQ(ClothTint(figure), Color::Clear);
    EXPECT_NE(figure.Require<GarmentPresentation>().Style(), GarmentCatalog::UniformLook);
}

TEST_F(Appearance, AHeavyBodyHasWiderShouldersThatGrowNoFurther)
{
    backend.character.body.grams = 125'000;
    Host();
    // An ordinary citizen's shoulder serves as the measure, so the expected width is a ratio and
    // not a fixed length.
    const float rigs = Citizen({}).Find("rightArm")->LocalPosition().x;
    // Two seconds of frames would expose a widening applied to its own result: a second pass would
    // already give 1.28 * 1.28 = 1.64 times the width.
    RunFor(2);
    EXPECT_NEAR(player->Object().Find("Visual/rightArm")->LocalPosition().x, 1.28 * rigs, 0.02);
}

TEST_F(Appearance, ADedicatedServerPosesNoBody)
{
    screen->port = 0;
    screen->serverButton->Click();
    RunFor(1);
    NetworkPlayer& other = SpawnBystander({0, 0.05, 0});
    const SceneObject& figure = *other.Object().Find("Visual");
    const Vec3 shoulder = figure.Find("rightArm")->LocalPosition();
    RunFor(1);
    EXPECT_EQ(figure.Find("rightArm")->LocalPosition(), shoulder);

    // Even a death must leave the visual unrotated, because the fall is a pose and this server
    // shows none.
    other.health->ApplyDamageOnServer(1000);
    RunFor(1);
    ASSERT_FALSE(other.health->IsAlive());
    EXPECT_EQ(figure.LocalRotation(), Quat::Identity);
}

using DriverAppearance = DrivingTest;

TEST_F(DriverAppearance, TheFigureAtTheWheelIsDressedWithItsPlayer)
{
    Park(VehicleTemplates::Sedan);
    ASSERT_TRUE(TryEnter());
    RunFor(0.3);
    auto& garments = DriverFigureOf(player->Object())->Require<GarmentPresentation>();
    // Puts the seated figure in a different look on purpose, so that the match below can come only
    // from RefreshAppearance.
    garments.SetLook(GarmentCatalog::UniformLook, 0);
    Own<NetworkWardrobe>().RefreshAppearance();
    EXPECT_EQ(garments.Style(), Own<GarmentPresentation>().Style());
}

TEST_F(DriverAppearance, ATallDriverFitsTheSeatAndIsTallAgainOutside)
{
    ASSERT_TRUE(Own<NetworkIdentity>().TryCreateOnServer(CharacterProfile{.name = "Тимур",
                                                                          .endurance = 2,
                                                                          .strength = 2,
                                                                          .communication = 2,
                                                                          .customizationVersion = 1,
                                                                          .height = 2,
                                                                          .build = 2}));
    Park(VehicleTemplates::Sedan);
    ASSERT_TRUE(TryEnter());
    RunFor(0.3);
    // The seated figure ignores the profile's size and keeps scale one. The player's own visual
    // must have its size back one step after the exit.
    EXPECT_EQ(DriverFigureOf(player->Object())->LocalScale(), Vec3::One);
    ASSERT_TRUE(seat->TryExitOnServer(player->Owner()));
    Step();
    EXPECT_EQ(player->Object().Find("Visual")->LocalScale(), Vec3(1.22, 1.08, 1.22));
}

TEST_F(DriverAppearance, TheFigureAtTheWheelWearsTheUniformOfItsPlayersRole)
{
    auto& role = Own<NetworkCityRole>();
    ASSERT_TRUE(role.SelectOnServer(CityRole::Police));
    Park(VehicleTemplates::Sedan);
    ASSERT_TRUE(TryEnter());
    RunFor(3.1);
    const SceneObject& figure = *DriverFigureOf(player->Object());
    // Rules out a false match: without this line, two untinted figures would pass the comparison
    // below.
    EXPECT_NE(ClothTint(figure), Color::Clear);
    EXPECT_EQ(ClothTint(figure), ClothTint(*player->Object().Find("Visual")));
    EXPECT_TRUE(figure.Find("HeadRig/PoliceCap")->ActiveSelf());

    // The role changes between two rides, and figure still refers to the one from the first. That
    // same figure must therefore lose the uniform colour and the cap on the second ride.
    ASSERT_TRUE(seat->TryExitOnServer(player->Owner()));
    ASSERT_TRUE(role.SelectOnServer(CityRole::Citizen));
    ASSERT_TRUE(TryEnter());
    RunFor(0.3);
    EXPECT_EQ(ClothTint(figure), Color::Clear);
    EXPECT_FALSE(figure.Find("HeadRig/PoliceCap")->ActiveSelf());
}

TEST_F(DriverAppearance, ABodyThatIsDressedInItsSeatShowsOnlyOnceItIsOut)
{
    // A piece counts as shown only if it is enabled and not forced off, since either switch alone
    // hides it.
    const auto shownPieces = [](const NetworkPlayer& body) {
        return std::ranges::count_if(body.Object().GetAllInChildren<Renderer>(), [](auto& piece) {
            return piece->Enabled() && !piece->forceOff;
        });
    };
    Park(VehicleTemplates::Sedan);
    // Never seated, this body shows how many pieces a dressed player has, so no count is written
    // into the test.
    const NetworkPlayer& walker = SpawnBystander(Field + Vec3::Right * 9);

    // As on a client that joins late: the seat knows its driver before the wardrobe starts.
    SceneObject& object = Resources::Require<ObjectTemplate>(PlayerTemplateName)->Instantiate();
    NetworkPlayer& driver = object.Require<NetworkPlayer>();
    driver.SetVehicleSeat(seat);
    network->Server().Spawn(object);
    RunFor(0.3);
    EXPECT_EQ(shownPieces(driver), 0);

    driver.SetVehicleSeat(nullptr);
    Step();
    EXPECT_EQ(shownPieces(driver), shownPieces(walker));
}

} // namespace

} // namespace Zolvan
