#pragma once

#include <cstdint>
#include <set>
#include <string>

namespace Zolvan {

class NetworkComponent;

/// Tells two builds apart that would misread each other. Nobody keeps a version number: it follows
/// from the values and calls that network components declare, and from the records in them.
namespace WireFingerprint {

/// The same in every program with the same components, whatever compiled and linked it.
uint64_t Ours();

/// What it is taken from: the `WireLayout` of every class that this program can make.
std::set<std::string> Layouts();

namespace Detail {
using Maker = NetworkComponent* (*)();
bool Enlist(Maker maker);

template <class C>
inline const bool Enlisted = Enlist([]() -> NetworkComponent* { return new C; });
} // namespace Detail

/// Any code that can make a component of the class has this compiled in, and so the program knows
/// the class from its start.
template <class C>
void Cover()
{
    static_cast<void>(&Detail::Enlisted<C>);
}

} // namespace WireFingerprint
} // namespace Zolvan
