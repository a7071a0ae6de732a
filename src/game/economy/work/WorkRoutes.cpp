/*
 * Turns a job id into its kind, wage, places and texts. Ids run through the kinds in turn, so the
 * remainder by `KindCount` gives the kind and the quotient the route within it. City contracts
 * take their texts from `CityContracts`, while players' orders get general wording but share the
 * route and its steps.
 */
#include "game/economy/work/WorkRoutes.h"

#include "game/economy/work/CityContracts.h"

#include <array>

namespace Zolvan::WorkRoutes {
namespace {

// Rows are indexed by `Kind`, so their order must follow the constants `Courier` to `Raid`.
struct KindRow {
    std::string_view title;
    int64_t wage;
};

/// The account service pays by its own copy of the wages, in its WorkExchange.cpp.
constexpr std::array<KindRow, KindCount> Kinds{{{"Курьер", 40'000},
                                                {"Грузовой водитель", 70'000},
                                                {"Техник", 60'000},
                                                {"Налёт на тайник", 90'000}}};

/// Each further route of a kind pays this much more.
constexpr int64_t RouteBonus = 5'000;
// A lasting string, because `Step` returns a reference to it.
const std::string NoContract = "Выберите работу";

} // namespace

int Kind(int id)
{
    return CityContracts::Valid(id) ? id % KindCount : -1;
}

std::string_view Title(int id)
{
    return CityContracts::Valid(id) ? Kinds[Kind(id)].title : "Заказ";
}

int64_t Wage(int id)
{
    // The integer division must come before the multiplication: id 6 is a technician's second
    // route and pays 60'000 + 1 * 5'000 = 65'000.
    return CityContracts::Valid(id) ? Kinds[Kind(id)].wage + id / KindCount * RouteBonus : 0;
}

Vec3 Pickup(int id)
{
    return CityContracts::Get(id).pickup;
}

Vec3 Destination(int id)
{
    return CityContracts::Get(id).destination;
}

std::string_view Refusal(int id)
{
    // An unknown id has kind -1 and so gets the general text.
    return Kind(id) == Raid ? "Нужна роль бандита; завершите другие задания."
                            : "Завершите другие задания и снимите розыск.";
}

std::string Name(const WorkContract* contract)
{
    if (!contract)
        return NoContract;
    if (contract->employer.empty())
        return CityContracts::Get(contract->job).title;
    return "Заказ игрока · " + std::string(Title(contract->job));
}

const std::string& Step(const WorkContract* contract)
{
    if (!contract)
        return NoContract;
    const CityContract& route = CityContracts::Get(contract->job);
    return contract->IsAccepted() ? route.pickupStep : route.deliveryStep;
}

std::string Brief(const WorkContract& contract)
{
    if (contract.employer.empty())
        return CityContracts::Get(contract.job).Brief();
    return "Поставка для бизнеса игрока. Оплата зарезервирована; после доставки заберите её в "
           "бирже.";
}

} // namespace Zolvan::WorkRoutes
