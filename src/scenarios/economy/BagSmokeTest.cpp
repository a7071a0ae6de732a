#include "scenarios/economy/BagSmokeTest.h"

#include "content/session/SessionContent.h"
#include "engine/scene/ObjectTemplate.h"
#include "engine/scene/Resources.h"
#include "game/session/interaction/InteractionView.h"
#include "scenarios/harness/TestAccess.h"

namespace Zolvan {

Routine BagSmokeTest::Disconnect()
{
    ui->disconnectButton->Click();
    co_await UntilPlayerCount(0);
}

Wait BagSmokeTest::UntilPlayerCount(size_t count)
{
    return Until([this, count] { return Players().size() == count; });
}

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

} // namespace Zolvan
