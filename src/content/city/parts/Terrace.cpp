/*
 * Divides a line into lots for a row of houses and gives some of them a shop with a name. Divide
 * settles each house and its place, OpenShop or OpenCafe may then alter a lot, and the house is
 * built last, once nothing about it will change. Choices come from seeds, so the same line gives
 * the same row.
 */
#include "content/city/parts/Terrace.h"

#include "content/kit/Noise.h"
#include "engine/core/Random.h"

#include <array>

namespace Zolvan::Terrace {
namespace {

constexpr float UsualWidth = 18;

constexpr std::array Trades{
    "ПЕКАРНЯ",      "КНИГИ",          "ЦВЕТЫ",    "АПТЕКА",      "ЧАЙНАЯ", "ЧАК-ЧАК",
    "ОПТИКА",       "СУВЕНИРЫ",       "ПРОДУКТЫ", "АТЕЛЬЕ",      "ЧАСЫ",   "КОФЕЙНЯ",
    "ПОЧТА",        "ОБУВЬ",          "ИГРУШКИ",  "ГАЛАНТЕРЕЯ",  "ФОТО",   "ПЛАСТИНКИ",
    "СЫРНАЯ ЛАВКА", "ПАРИКМАХЕРСКАЯ", "ЭЧПОЧМАК", "МЁД И ТРАВЫ", "ТКАНИ"};
constexpr std::array Cafes{"КОФЕЙНЯ",    "ЧАЙНАЯ",     "БЛИННАЯ",  "КОНДИТЕРСКАЯ",
                           "ПЕЛЬМЕННАЯ", "ПИРОЖКОВАЯ", "МОРОЖЕНОЕ"};

} // namespace

std::vector<Lot> Divide(Vec2 from, Vec2 to, float depth)
{
    // Only the start of the line, cut to whole units, is the seed. An added draw from `random`
    // changes the houses after it.
    Random random(Noise::Hash(static_cast<int>(from.x), static_cast<int>(from.y)));
    const float length = Distance(from, to);
    const int count = std::max(1, Math::RoundToInt(length / UsualWidth));
    const float yaw = Vec3::FromXZ(to - from).Yaw() + 90;

    std::vector<Lot> lots;
    int style = random.Int(0, HouseStyleCount);
    float start = 0;
    for (int i = 1; i <= count; ++i) {
        // A joint strays by at most 0.17 of an even share, so none passes another, and the last is
        // the exact end. A line of 100 gets 6 houses, as 100 / 18 is about 5.6, of some 16.7 each.
        const float end = i == count ? length : (i + random.Range(-0.17f, 0.17f)) * length / count;
        style = (style + random.Int(1, 4)) % HouseStyleCount;
        House house = House::Pick(static_cast<HouseStyle>(style), end - start, random);
        house.depth = depth;
        house.detached = i == 1 || i == count;
        lots.push_back({house, OnGround(Lerp(from, to, (start + end) / 2 / length), yaw)});
        start = end;
    }
    return lots;
}

void OpenShop(Site& site, Lot& lot)
{
    lot.house.shop = true;
    lot.house.Name(site, lot.spot, Trades[lot.house.seed % Trades.size()]);
}

void OpenCafe(Site& site, Lot& lot)
{
    lot.house.shop = true;
    lot.house.Name(site, lot.spot, Cafes[lot.house.seed % Cafes.size()]);
}

void Build(Site& site, Vec2 from, Vec2 to, float shops, float depth)
{
    for (Lot& lot : Divide(from, to, depth)) {
        if (Noise::White(lot.house.seed) < shops)
            OpenShop(site, lot);
        lot.house.Build(site, lot.spot);
    }
}

} // namespace Zolvan::Terrace
