/*
 * Gathers controls that belong to other views into the top of the HUD and decides on each update
 * which of them are seen. The constructor sorts them into lists: replaced ones stay hidden, others
 * follow the free state, and the bag, the stick and the clock are handled singly. Visibility goes
 * through groups, so the owning views can go on updating. Reset shows the connection buttons
 * again, which Update would otherwise keep hidden.
 */
#include "hud/cards/TopRow.h"

#include "game/characters/input/MobileJoystick.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/session/player/NetworkPlayer.h"
#include "hud/cards/CardStack.h"
#include "hud/journal/QuestJournal.h"
#include "hud/views/CityRoleHud.h"
#include "hud/views/CourierHud.h"
#include "hud/views/HealthView.h"
#include "hud/views/InventoryView.h"

namespace Zolvan {

using namespace UiKit;

TopRow::TopRow(CompactCityHud& hud) : HudElement(hud)
{
    menuButton = Button(
        hud, "Меню", {90, -42}, {150, 58}, [&hud] { hud.Toggle(); }, Anchor::TopLeft);
    AdoptJournal();
    AdoptCourierView();
    AdoptConnectionScreen();
    if (const auto health = OwnChild<HealthView>())
        shownWhileFree.push_back(Adopt(health->Object()));
    if (const auto backpack = OwnChild<InventoryView>(); backpack && backpack->bagButton)
        bag = Adopt(backpack->bagButton->Object());
    if (const auto joystick = OwnChild<MobileJoystick>())
        stick = Group(joystick->Object());
    // Hides the label's parent, so whatever surrounds the status goes with it. TaskLines still
    // reads the label's text.
    if (const auto services = OwnChild<CityRoleHud>(); services && services->status)
        replaced.push_back(Group(services->status->Object().Parent()));
}

void TopRow::Update(bool free)
{
    // The climate display makes its caption under the HUD whenever the world is ready.
    if (!clock)
        clock = Group(hud.Object().Find("ClimateHUD"));

    // Hidden anew on each update, so a group shown in the meantime, as by Reset, does not stay
    // visible.
    for (const auto& group : replaced)
        Show(group, false);
    for (const auto& group : connectionButtons)
        Show(group, false);
    for (const auto& group : shownWhileFree)
        Show(group, free);
    Show(clock, free);
    Show(bag, free && !Player().InTransport());
    // The stick has a narrower rule than the bag: InTransport alone does not hide it, only a bus
    // or metro ride does.
    Show(stick, free && !Player().InBus() && !Player().InMetroRide());
}

void TopRow::Reset()
{
    for (const auto& group : connectionButtons)
        Show(group, true);
}

// Moves the object under the HUD with its local pose kept, so its place is then counted from the
// HUD's rectangle.
Ref<UiGroup> TopRow::Adopt(SceneObject& object)
{
    object.SetParent(hud.Object(), SceneObject::Keep::LocalPose);
    return Group(object);
}

void TopRow::AdoptJournal()
{
    const auto journal = hud.Journal();
    if (!journal)
        return;
    if (const auto& button = journal->openButton) {
        shownWhileFree.push_back(Adopt(button->Object()));
        // Placed after the move, since the anchor refers to the new parent.
        button->Frame().Place({260, -42}, {165, 58}, Anchor::TopLeft);
        button->SetCaption("Журнал");
    }
    if (journal->tracking)
        replaced.push_back(Group(journal->tracking->Object()));
}

void TopRow::AdoptCourierView()
{
    const auto courier = OwnChild<CourierHud>();
    if (!courier)
        return;
    // The courier's task and marker are hidden in place; TaskLines shows the goal instead.
    replaced.push_back(Group(courier->Object().Find("Content/Task")));
    replaced.push_back(Group(courier->Object().Find("TargetMarker")));
    // The notice stays with its view but joins the card stack.
    hud.Find<CardStack>()->Add(courier->notice->Frame());
    if (const auto& balance = courier->balance) {
        // The balance is placed anew without being moved under the HUD.
        balance->Frame().Place({126, -98}, {205, 40}, Anchor::TopLeft);
        balance->style.fontSize = 23;
        shownWhileFree.push_back(Group(balance->Object()));
    }
}

void TopRow::AdoptConnectionScreen()
{
    const auto connection = hud.Connection();
    if (!connection)
        return;
    // The menu button is optional, while the diagnostics button is found by its name in the
    // screen's tree.
    if (const auto& button = connection->MenuButton())
        connectionButtons.push_back(Group(button->Object()));
    connectionButtons.push_back(Group(connection->Object().FindDescendant("DiagnosticsButton")));
}

} // namespace Zolvan
