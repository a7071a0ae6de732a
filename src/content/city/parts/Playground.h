#pragma once

#include "content/city/site/Site.h"

/// A round of sand with a slide, a swing and a bench: the middle of every yard.
namespace Zolvan::Playground {

constexpr float Radius = 9;

void Build(Site& site, const Spot& spot);

} // namespace Zolvan::Playground
