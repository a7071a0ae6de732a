/*
 * Hashes the sorted, newline-joined layouts of the enlisted component classes into one number,
 * which is worked out on the first call and then kept.
 */
#include "engine/net/WireFingerprint.h"

#include "engine/core/Random.h"
#include "engine/net/NetworkComponent.h"

#include <fmt/ranges.h>

#include <memory>

namespace Zolvan {
namespace {

std::vector<WireFingerprint::Detail::Maker>& Makers()
{
    // Built on first use, because `Enlist` runs while the globals of other files are initialised,
    // in no fixed order.
    static std::vector<WireFingerprint::Detail::Maker> makers;
    return makers;
}

} // namespace

uint64_t WireFingerprint::Ours()
{
    static const uint64_t ours = Random::Hash(fmt::format("{}", fmt::join(Layouts(), "\n")));
    return ours;
}

std::set<std::string> WireFingerprint::Layouts()
{
    std::set<std::string> layouts; // In an order that no linker decides.
    for (const Detail::Maker make : Makers())
        layouts.insert(std::unique_ptr<NetworkComponent>(make())->WireLayout());
    return layouts;
}

bool WireFingerprint::Detail::Enlist(Maker maker)
{
    Makers().push_back(maker);
    return true;
}

} // namespace Zolvan
