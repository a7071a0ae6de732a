/*
 * Gives inventory tests a player that belongs to no connection, and a way to send a use request
 * straight to the server and wait for its refusal.
 */
#include "scenarios/economy/BagSmokeTest.h"

#include "content/session/SessionContent.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Resources.h"
#include "game/session/interaction/InteractionView.h"
#include "scenarios/harness/TestAccess.h"

namespace Zolvan {

NetworkPlayer& BagSmokeTest::SpawnTemporaryPlayer(Vec3 position)
{
    SceneObject& object =
        Resources::Require<ObjectTemplate>(PlayerTemplateName)->Instantiate({position, {}});
    network->Server().Spawn(object);
    return object.Require<NetworkPlayer>();
}

const std::string& BagSmokeTest::Caption() const
{
    return interactor->View()->Caption();
}

void BagSmokeTest::RawUse(int slot)
{
    auto& call = TestAccess::UseServerRpc(*inventory);
    call(slot);
}

Routine BagSmokeTest::RefusedUse(int slot, double seconds)
{
    // Read before the call, since a host may refuse at once and a later reading would already
    // include that refusal.
    const int before = inventory->RejectedUses();
    RawUse(slot);
    co_await AwaitRefusal(seconds, [&] { return inventory->RejectedUses() > before; });
}

} // namespace Zolvan
