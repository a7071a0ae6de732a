#pragma once

#include "content/city/parts/House.h"

namespace Zolvan {

/// A house and where it stands.
struct Lot {
    House house;
    Spot spot;
};

namespace Terrace {

/// Houses wall to wall with their fronts on a line, facing its right. The line decides which.
std::vector<Lot> Divide(Vec2 from, Vec2 to, float depth = 12);

/// Gives a house a shop and writes a trade on its board.
void OpenShop(Site& site, Lot& lot);
/// The same with a trade that has guests at tables.
void OpenCafe(Site& site, Lot& lot);

/// Builds such a row, with a shop in that share of its houses.
void Build(Site& site, Vec2 from, Vec2 to, float shops, float depth = 12);

} // namespace Terrace
} // namespace Zolvan
