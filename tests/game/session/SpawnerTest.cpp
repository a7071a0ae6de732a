/*
 * Alters the map's spawn points and only then calls Host(), which places the player, to check the
 * choice of point, the turn taken from it and what a failed placement leaves behind.
 */
#include "content/kit/Kit.h"
#include "engine/scene/Objects.h"
#include "game/session/persistence/CharacterPersistence.h"
#include "game/world/WorldMap.h"
#include "support/game/GameTest.h"

namespace Zolvan {
namespace {

class Spawner : public GameTest {
protected:
    static SceneObject& Point(int index)
    {
        return *Objects::FindOnly<WorldMap>().spawnPoints[index];
    }

    static void Block(int index)
    {
        Kit::AddSolid(Point(index), "Post", {0, 1.5, 0}, {0.2, 1, 0.2});
    }
};

TEST_F(Spawner, SkipsABlockedPointAndKeepsOnlyTheYawOfTheNext)
{
    Block(0);
    Point(1).SetRotation(Quat::Euler(20, 90, 10));
    Host();
    EXPECT_LT(Distance(player->Position(), Point(1).Position()), 0.1f);
    EXPECT_LT(Angle(player->Rotation(), Quat::FromYaw(90)), 0.1f);
}

TEST_F(Spawner, StepsAsideWhenEveryPointIsBlocked)
{
    Block(0);
    Block(1);
    Host();
    // With both points refused, the place used is 2 to the right of the first.
    EXPECT_LT(Distance(player->Position(), Point(0).Position() + Vec3::Right * 2), 0.1f);
}

TEST_F(Spawner, DropsAClientThatHasNoGroundAndFreesItsCharacter)
{
    // Raising both points by 0.6 leaves no ground close enough beneath them.
    for (const int index : {0, 1})
        Point(index).SetPosition(Point(index).Position() + Vec3::Up * 0.6f);
    EXPECT_THROW(Host(), std::runtime_error);
    EXPECT_EQ(Logged("свободной точки нет"), 1);
    // A claim left behind would keep the character taken after the failed join.
    EXPECT_FALSE(network->Require<CharacterPersistence>().IsClaimed(backend.character.characterId));
}

} // namespace
} // namespace Zolvan
