#include "scenarios/economy/CityCourierSmokeTest.h"

namespace Zolvan {

Task<Ref<NetworkPlayer>> CityCourierSmokeTest::AwaitClient()
{
    // Players are solid, and the client's road leads over the very spot where the host's ended.
    co_await Walk(player->Position() + Vec3::Right * 3);
    Mark("HOST_READY");
    co_await AwaitPlayers(2);
    co_return RemotePlayer();
}

Routine CityCourierSmokeTest::OutstayClient()
{
    for (const size_t players : {1, 2, 1})
        co_await AwaitPlayers(players);
}

} // namespace Zolvan
