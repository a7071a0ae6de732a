/*
 * Checks what a client shows of citizens and animals, and what a speaker says. Positions follow
 * from the time and viewer given to Present, so the tests hand in moments directly and run frames
 * only where collision bodies, leg movement or a glide need them. For disturbed citizens the
 * server's frames, delivered through NpcSimulation::Receive, take over from the clock. The
 * dialogue test needs no scene and goes through a table of speakers.
 */
#include "content/Content.h"
#include "content/people/Citizens.h"
#include "engine/physics/CapsuleCollider.h"
#include "game/population/animals/CityAnimal.h"
#include "game/population/citizens/CitizenCollisionBody.h"
#include "game/population/dialogue/DialogueLines.h"
#include "game/population/dialogue/NpcDialogue.h"
#include "game/population/simulation/NpcActor.h"
#include "game/population/simulation/NpcSimulation.h"
#include "support/EngineTest.h"

#include <gmock/gmock.h>

namespace Zolvan {
namespace {

using testing::HasSubstr;

class Citizens : public EngineTest {
protected:
    Citizens() { RegisterContent(); }

    // Each call builds another citizen on a straight way along z at speed 1, so seconds and
    // distance can be compared directly. With `disturbable` set, a number already in use is
    // reported as a duplicate NPC id.
    static AmbientCitizen& Walker(int number, bool disturbable)
    {
        return BuildCitizen(
            SceneObject::Create("Walker"),
            {.number = number, .route = {{}, {0, 0, 500}}, .speed = 1, .disturbable = disturbable});
    }
};

TEST_F(Citizens, TwoClientsAgreeWhateverEachHasSeen)
{
    AmbientCitizen& watched = Walker(3, false);
    AmbientCitizen& unseen = Walker(3, false);
    // One citizen is presented a hundred times on the way to 50 and the other just once. Equal
    // positions show that the walk depends on the time alone and adds nothing up from call to
    // call.
    for (double time = 0; time < 50; time += 0.5)
        watched.Present(time, Vec3::Zero);
    // The viewers are 1 apart, on either side of the distance at which the figure is hidden.
    watched.Present(50, Vec3{0, 0, -87});
    unseen.Present(50, Vec3{0, 0, -88});
    EXPECT_EQ(watched.Position(), unseen.Position());
    EXPECT_TRUE(watched.visual->ActiveSelf());
    EXPECT_FALSE(unseen.visual->ActiveSelf());

    // The collision bodies follow the visibility in a frame of their own, so one has to pass
    // first.
    Step();
    EXPECT_TRUE(watched.Require<CitizenCollisionBody>().Body()->Enabled());
    EXPECT_FALSE(unseen.Require<CitizenCollisionBody>().Body()->Enabled());
}

TEST_F(Citizens, OneWhoTalksWaitsAndThenWalksOnFromThere)
{
    AmbientCitizen& citizen = Walker(0, false);
    auto& dialogue = citizen.Object().Add<NpcDialogue>();
    citizen.Present(10, Vec3::Zero);
    const Vec3 stopped = citizen.Position();
    dialogue.SetTalking(true);
    // The clock runs on for 20 seconds during the talk. At 31 the citizen must be 1 away from
    // where it stopped, not 21, so the time spent talking is left out for good.
    citizen.Present(30, Vec3::Zero);
    EXPECT_EQ(citizen.Position(), stopped);
    dialogue.SetTalking(false);
    citizen.Present(31, Vec3::Zero);
    EXPECT_NEAR(Distance(citizen.Position(), stopped), 1, 0.001);
}

TEST_F(Citizens, OneWhoMustKeepToTheClockWalksWhileItTalks)
{
    AmbientCitizen& citizen = Walker(1, true);
    citizen.Object().Add<NpcDialogue>().SetTalking(true);
    float widestStep = 0;
    for (double time = 10; time < 12; time += frameSeconds) {
        Step();
        citizen.Present(time, Vec3{0, 0, 50});
        // The knees pass each other in every stride, so a single frame could show almost no gap.
        // The widest one over two seconds tells walking from standing.
        widestStep = std::max(
            widestStep, std::abs(citizen.leftKnee->Position().z - citizen.rightKnee->Position().z));
    }
    EXPECT_GT(widestStep, 0.15f);
}

TEST_F(Citizens, AClientShowsExactlyTheLatestFrames)
{
    auto& first = Walker(1, true).Require<NpcActor>();
    auto& second = Walker(2, true).Require<NpcActor>();
    // A second holder of id 2 is logged, and the frames for that id still reach the first holder,
    // as checked below.
    Walker(2, true);
    EXPECT_EQ(Logged("Duplicate NPC id 2"), 1);

    NpcSimulation::Receive(std::array{NpcFrame{.id = 1, .health = 40, .mood = NpcMood::Angry},
                                      NpcFrame{.id = 77, .mood = NpcMood::Down}});
    EXPECT_EQ(first.Health(), 40);
    // This batch leaves out id 1, which therefore returns to full health: being absent from the
    // latest frames means being undisturbed. The unknown id 77 in the batch before had no effect.
    NpcSimulation::Receive(
        std::array{NpcFrame{.id = 2, .mood = NpcMood::Down, .position = {5, 0, 0}}});
    EXPECT_EQ(first.Health(), 100);
    // The citizen glides to its reported place, so it gets a second to arrive. Lying down, it has
    // no hitbox and its body stays below 0.7.
    RunFor(1);
    EXPECT_NEAR(second.Position().x, 5, 0.01);
    EXPECT_FALSE(second.Hitbox()->Enabled());
    EXPECT_LT(second.Require<CitizenCollisionBody>().Body()->WorldBounds().max.y, 0.7f);
}

using Animals = EngineTest;

TEST_F(Animals, OneWithoutAModelWalksOnItsSimpleRigAndLooksAtWhoComesNear)
{
    SceneObject& root = SceneObject::Create("Stray");
    auto& stray = root.Add<CityAnimal>();
    stray.kind = CityAnimalKind{99}; // The catalog has a model of every real kind.
    stray.route = {{}, {0, 0, 20}};
    stray.body = root.CreateChild("Body");
    stray.head = stray.body->CreateChild("Head");
    stray.legs = {stray.body->CreateChild("Left"), stray.body->CreateChild("Right")};

    // The viewer stands 2 to the side of a walk along z, at a yaw of 90, yet the head is expected
    // to turn to 45 only. The legs must point to opposite sides of level, as in a stride.
    stray.Present(5, stray.Sample(5) + Vec3::Right * 2);
    EXPECT_TRUE(stray.Reacting());
    EXPECT_NEAR(stray.head->Forward().Yaw(), 45, 0.1);
    EXPECT_LT(stray.legs[0]->Forward().y * stray.legs[1]->Forward().y, 0);
    stray.Present(5, stray.Sample(5) + Vec3::Right * 151);
    EXPECT_FALSE(stray.body->ActiveSelf());
}

TEST(DialogueLines, TheFirstRoleThatFitsSpeaks)
{
    using Incident = Speaker::Incident;
    struct Case {
        Speaker speaker;
        const char* greeting;
        const char* reply;
    };
    // Several entries fit more than one role and so fix the order: a robot kind outranks the
    // seller's name, while a seller of weapons keeps the coffee greeting and changes only the
    // reply. The empty speaker gets the general lines.
    const Case cases[] = {
        {{.name = "CoffeeSeller", .robotKind = 7}, "«Дозор»", "Следую заданному маршруту"},
        {{.name = "CoffeeSeller", .sellsWeapons = true}, "Кофе с собой", "Личный пистолет"},
        {{.courier = Speaker::Courier::Terminal}, "посылка", "внутрь Кул-Шарифа"},
        {{.incident = Incident::Patient, .incidentAvailable = true}, "врача", "Голова кружится"},
        {{.incident = Incident::Patient}, "уже лучше", "Врач уже помог"},
        {{.incident = Incident::Civilian}, "ограбили", "Кошелёк"},
        {{.incident = Incident::Criminal, .variant = 1}, "потише", "нравоучений"},
        {{.name = "StaffPolice2", .variant = 2}, "нападение", "помогать городу"},
        {{.activity = AmbientActivity::Walk, .variant = 2}, "ненадолго", "Профсоюзную"},
        {{}, "Что подсказать", "Город большой"},
    };
    for (const Case& each : cases) {
        EXPECT_THAT(DialogueLines::Greeting(each.speaker), HasSubstr(each.greeting));
        EXPECT_THAT(DialogueLines::Reply(each.speaker, DialogueLines::TopicChoice),
                    HasSubstr(each.reply));
    }
    // A negative second argument must still give a usable variant: 0.5 and -2 yield 2, not a
    // number below zero.
    EXPECT_EQ(DialogueLines::Variant(0.5f, 0), 1);
    EXPECT_EQ(DialogueLines::Variant(0.5f, -2), 2);
}

} // namespace

} // namespace Zolvan
