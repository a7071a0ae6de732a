// Feeds a server arbitrary messages and datagrams. `tools/scenario hostile` runs it; to replay one
// input:
//     build-sanitize/bin/hostile-fuzzer tests/hostile/findings/NAME

#include "engine/core/Environment.h"
#include "hostile/Attack.h"
#include "hostile/Seeds.h"

namespace Zolvan::Hostile {
namespace {

Arena& TheArena()
{
    static Arena arena;
    return arena;
}

} // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***)
{
    const Arena& arena = TheArena();
    if (const std::optional<std::string> folder = Environment::Get("ZOLVAN_HOSTILE_SEEDS"))
        WriteSeeds(arena, *folder);
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size)
{
    Attack::Play(TheArena(), {bytes, size});
    return 0;
}

} // namespace Zolvan::Hostile
