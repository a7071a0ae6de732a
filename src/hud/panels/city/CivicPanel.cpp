/*
 * Serves the army, the player's own legal case and legal help as three tabs of one panel.
 * TabbedActionsPanel draws them; this class supplies the text and actions from the role component
 * and sends requests back to it. Apart from the window, Update offers a prompt near certain desks
 * or while the player is detained. The map routes share one invisible target object, and
 * `targetFollowsOrder` says whether Update may move it.
 */
#include "hud/panels/city/CivicPanel.h"

#include "game/conflict/justice/CivicLocations.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Money.h"

namespace Zolvan {
namespace {

// The army tab has the longest list, with eight actions. A ninth would need another slot to be
// seen.
constexpr int SlotCount = 8;

std::string LegalHelpText()
{
    return fmt::format(
        "Регистрация адвоката — у юридического бюро.\n"
        "Клиент сначала запрашивает защиту в своём деле.\n"
        "Подойдите к нему и изучайте дело 10 секунд: срок −25%, оплата {} ₽.\n"
        "Один пересмотр на дело; бесплатный дежурный юрист подстрахует через 20 секунд.",
        Money::Spelled(JusticeState::LawyerFee));
}

} // namespace

CivicPanel::CivicPanel(CompactCityHud& hud)
    : TabbedActionsPanel(hud), role(Own<NetworkCityRole>()),
      target(CreateWorldObject("CivicDestination")),
      prompt(hud, {}, 210, {390, 58}, [this] { OpenTab(NearbyTab()); })
{
    // The tab is chosen at the press, so a detained player lands on their own case.
    AddMenuShortcut("Армия и закон", [this] { OpenTab(role->Detained() ? MyCase : Army); });

    SceneObject& card = BuildWindow("CivicPanel", {1120, 920});
    UiKit::Title(card, "АРМИЯ И ЗАКОН", {0, 410}, {1000, 50}, 30);
    AddTabs({"Армия", "Моё дело", "Юридическая помощь"}, 342, 352, {337, 55});
    UiKit::Inset(card, "Summary", {0, 198}, {1062, 212});
    text = UiKit::Label(card, {}, {0, 195}, {1030, 202}, 22);
    text->style.alignment = TextAlignment::UpperLeft;
    // Two columns, with a new line after two slots: index 5 lands at (263, -111).
    for (int i = 0; i < SlotCount; ++i)
        AddSlot({i % 2 == 0 ? -263 : 263, 47 - 79 * (i / 2)}, {510, 66});
    UiKit::Label(card,
                 "Условные правила игрового мира Zolvan.\nПричину и срок определяет сервер; "
                 "полиция не вводит срок вручную.",
                 {0, -300}, {1030, 65}, 19)
        .color = UiTheme::Muted;
    UiKit::Button(card, "Закрыть", {0, -405}, {500, 55}, [this] { Close(); });
}

std::string CivicPanel::TextOf(int tab) const
{
    const std::string summary =
        tab == Army ? role->ArmySummary() : (tab == MyCase ? role->CaseSummary() : LegalHelpText());
    return summary + "\n" + role->Notice();
}

std::vector<CivicPanel::Action> CivicPanel::ActionsOf(int tab)
{
    return tab == Army ? ArmyActions() : (tab == MyCase ? CaseActions() : LegalActions());
}

// The list is built anew on each call, so conditions and captions match the role's present state.
// Entries without a third value count as enabled; here that leaves cancelling as the one that
// depends on a running order.
std::vector<CivicPanel::Action> CivicPanel::ArmyActions()
{
    const auto order = [this](int request) {
        return [this, request] { role->RequestArmy(request); };
    };
    return {{"Северная база · карта", RouteTo(CivicLocations::Recruit, "Армия · Северная база")},
            {"Южная база · карта", RouteTo(CivicLocations::Supply, "Армия · Южная база")},
            {"Вступить в армию у КПП", [this] { role->RequestRole(CityRole::Army); }},
            {"Наряд: обход трёх КПП", order(NetworkCityRole::Patrol)},
            {"Взять снабжение на складе", order(NetworkCityRole::Delivery)},
            {"Сдать снабжение", order(NetworkCityRole::HandIn)},
            {"Показать цель наряда", [this] { TrackOrder(); }},
            {"Отменить наряд", order(NetworkCityRole::CancelOrder), role->ArmyOrder() != 0}};
}

std::vector<CivicPanel::Action> CivicPanel::CaseActions()
{
    // Defence can be asked for while detained, once per case state: not after it was used, and not
    // while a request is pending.
    const bool mayDefend =
        role->Detained() && !role->State().defenseUsed && !role->DefensePending();
    // This changes the caption alone, to tell a wanted player in a vehicle what to do. Whether the
    // button responds is up to CanBeArrested.
    const bool mustGetOut = role->WantedSeconds() > 0 && Player().InTransport();
    return {{"Запросить бесплатную защиту", [this] { role->RequestDefense(); }, mayDefend},
            {mustGetOut ? "Выйдите из транспорта, чтобы сдаться" : "Добровольно сдаться полиции",
             [this] { role->RequestSurrender(); }, role->CanBeArrested()},
            {"Изолятор на карте", RouteTo(CivicLocations::Release, "Изолятор · вход")}};
}

std::vector<CivicPanel::Action> CivicPanel::LegalActions()
{
    // Needs a lawyer who is not busy and a client found nearby. StudyNearestCase looks for the
    // client again at the press.
    const bool mayStudy =
        role->Role() == CityRole::Lawyer && !role->Busy() && role->Nearest().Object;
    return {{"Юридическое бюро · карта",
             RouteTo(CivicLocations::LegalDesk, "Юридическое бюро у изолятора")},
            {"Стать адвокатом у бюро", [this] { role->RequestRole(CityRole::Lawyer); }},
            {"Изучить дело клиента рядом", [this] { StudyNearestCase(); }, mayStudy},
            {"Вернуться к гражданской жизни", [this] { role->RequestRole(CityRole::Citizen); }}};
}

// Returns a handler that moves the shared target and shows it. The title is kept as a pointer, so
// callers must pass text that lives on, such as the literals used here.
std::function<void()> CivicPanel::RouteTo(Vec3 place, const char* title)
{
    return [this, place, title] {
        // Without this, a route chosen during an order would be pulled back to the order's target
        // by the next Update.
        targetFollowsOrder = false;
        target->SetPosition(place);
        ShowOnMap(*target, title);
    };
}

// Without an order the marker goes to the recruiting place, where one can be taken. The condition
// passed along holds as long as an order is running.
void CivicPanel::TrackOrder()
{
    targetFollowsOrder = true;
    target->SetPosition(role->ArmyOrder() > 0 ? role->ArmyTarget() : CivicLocations::Recruit);
    ShowOnMap(*target, "Цель наряда", [this] { return role->ArmyOrder() > 0; });
}

void CivicPanel::StudyNearestCase()
{
    // The nearest client may have changed or left since the buttons were drawn. The panel closes
    // in either case.
    if (const auto client = role->Nearest().Object)
        role->RequestAction(client);
    Close();
}

bool CivicPanel::Near(Vec3 place, float reach) const
{
    return Distance(Player().Position(), place) < reach;
}

/// Only where one can enrol, take an order or hand it in.
bool CivicPanel::AtSomeDesk() const
{
    using namespace CivicLocations;
    // The supply point counts only during a delivery order, and with a reach of its own.
    return Near(Recruit, DeskReach) || Near(LegalDesk, DeskReach) ||
           (role->ArmyOrder() == NetworkCityRole::Delivery && Near(Supply, HandInReach));
}

// Detention comes before place. Away from the legal desk the answer is the army tab, which also
// covers the supply point.
CivicPanel::Tab CivicPanel::NearbyTab() const
{
    if (role->Detained())
        return MyCase;
    return Near(CivicLocations::LegalDesk, CivicLocations::DeskReach) ? LegalHelp : Army;
}

void CivicPanel::Update(bool free)
{
    const bool offered = free && !Player().InTransport();
    // A detained player gets the case prompt wherever they are, even at a desk. In transport, or
    // when `free` is false, nothing is offered.
    if (offered && role->Detained())
        prompt.Show("Моё дело · защита", true);
    else if (offered && AtSomeDesk())
        prompt.Show("Армия / юридическое бюро", true);
    else
        prompt.Hide();

    // An order's target can change while it runs, so the marker is moved along. Once the order
    // ends, it stays at its last position.
    if (targetFollowsOrder && role->ArmyOrder() > 0)
        target->SetPosition(role->ArmyTarget());
}

} // namespace Zolvan
