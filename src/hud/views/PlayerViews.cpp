/*
 * Builds the backpack, the courier HUD and the journal as trees of widgets under one canvas, and
 * wires their components to those of the player's root. The backpack comes first because the
 * courier HUD keeps a reference to it. Each builder adds its component to a holder that stays
 * active, while the parts that open and close are children of it. References are filled after Add,
 * so the components must not start before the builders are done.
 */
#include "hud/views/PlayerViews.h"

#include "engine/ui/text/Font.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/courier/NetworkCourierJob.h"
#include "game/economy/inventory/NetworkInventory.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/player/NetworkWallet.h"
#include "game/shared/SafeAreaPanel.h"
#include "game/shared/UiKit.h"
#include "hud/journal/QuestJournal.h"
#include "hud/views/CourierHud.h"
#include "hud/views/InventorySlotView.h"
#include "hud/views/InventoryView.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

using namespace UiKit;

constexpr Color Backdrop{0.01f, 0.02f, 0.03f, 0.55f};
constexpr int BackpackOrder = 45;

/// A rectangle over the safe area. It must be a direct child of a canvas.
UiRect& SafeCover(Node canvas, std::string name)
{
    UiRect& cover = Cover(canvas, std::move(name));
    cover.Object().Add<SafeAreaPanel>();
    return cover;
}

/// Dims the screen and takes all its pointer hits.
UiRect& ModalCover(Node parent)
{
    UiRect& cover = Cover(parent, "Panel");
    Fill(cover, Backdrop);
    return cover;
}

InventorySlotView& AddSlot(Node window, int index)
{
    constexpr int Columns = 4;
    constexpr float Pitch = 156;
    const Vec2 position{(index % Columns - 1.5f) * Pitch, 180 - index / Columns * Pitch};
    UiButton& button = Button(window, "", position, {144, 144});
    button.Object().SetName(fmt::format("Slot{}", index));

    InventorySlotView& slot = button.Object().Add<InventorySlotView>();
    slot.button = button;
    slot.background = button.Background();
    slot.icon = Fill(Box(button, "Icon", {0, 4}, {112, 112}), Color::White);
    // Lets a click on the picture reach the button beneath it.
    slot.icon->takesHits = false;
    slot.quantity = Outlined(Label(button, "", {-24, 22}, {44, 36}, 27, Anchor::BottomRight));
    return slot;
}

InventoryView& AddBackpack(SceneObject& canvas, SceneObject& root)
{
    UiRect& holder = Cover(canvas, "Backpack");
    InventoryView& view = holder.Object().Add<InventoryView>();
    view.player = root.Require<NetworkPlayer>();
    view.inventory = root.Require<NetworkInventory>();
    view.health = root.Require<NetworkHealth>();
    // It belongs to the holder and not to the panel, so it does not vanish when the panel is
    // hidden.
    view.bagButton = Button(holder, "Рюкзак", {-126, -166}, {180, 58}, {}, Anchor::TopRight);
    view.bagButton->Object().SetName("BagButton");

    UiRect& panel = ModalCover(holder);
    // A canvas of its own with order 45 lets the window sort above content of lower order, such as
    // the journal's canvas at 0.
    Canvas(panel, BackpackOrder);
    view.panel = panel.Object();
    UiImage& window = Card(panel, "Window", {0, 0}, {700, 760});
    Title(window, "Рюкзак", {0, 322}, {500, 60}, 38);
    // The rows lie at 180, 24 and -132. A fourth at -288 would cover the item name at -244, so
    // this layout has room for twelve slots.
    for (int index = 0; index < NetworkInventory::Capacity; ++index)
        view.slots.push_back(AddSlot(window, index));
    view.selectedName = Label(window, "", {0, -244}, {620, 50}, 28);
    view.useButton = Button(window, "Использовать", {-156, -318}, {300, 68});
    Select(*view.useButton, true);
    view.closeButton = Button(window, "Закрыть", {156, -318}, {300, 68});
    return view;
}

void AddCourierHud(SceneObject& canvas, SceneObject& root, InventoryView& backpack)
{
    UiRect& holder = SafeCover(canvas, "CourierHud");
    CourierHud& hud = holder.Object().Add<CourierHud>();
    hud.wallet = root.Require<NetworkWallet>();
    hud.job = root.Require<NetworkCourierJob>();
    hud.health = root.Require<NetworkHealth>();
    // Read once at this point, so a camera given to the player later does not reach the HUD.
    hud.localCamera = root.Require<NetworkPlayer>().localCamera;
    hud.inventoryView = backpack;

    // Apart from the marker, so that CourierHud can hide the texts by themselves while the
    // backpack is open. The component sits on the holder and keeps running then.
    UiRect& content = Cover(holder, "Content");
    hud.content = content.Object();
    hud.balance = Backed(LeftLabel(content, "", {190, -98}, {350, 36}, 24, Anchor::TopLeft));
    hud.balance->Object().SetName("Balance");
    hud.notice = Backed(Label(content, "", {0, -300}, {506, 76}, 28, Anchor::Top));
    hud.notice->bestFitMinimum = 18;
    hud.notice->color = UiTheme::Gold;

    UiImage& task =
        Card(content, "Task", {255, -530}, {480, 170}, Anchor::TopLeft, UiTheme::Overlay);
    hud.taskPanel = task.Object();
    hud.goal = LeftLabel(task, "", {0, 34}, {440, 80}, 22);
    hud.cancel = Button(task, "Отменить работу", {0, -46}, {440, 54});

    hud.marker = Box(holder, "TargetMarker", {0, 0}, {180, 64});
    // CourierHud finds this label by searching the marker for a UiText, so the marker should hold
    // no other text.
    Outlined(Label(hud.marker, "", {0, 0}, {180, 64}, 23)).color = UiTheme::Gold;
}

void AddJournalListing(QuestJournal& journal, Node window)
{
    // The journal gives every entry three lines of this height.
    constexpr float LineHeight = 30;
    constexpr float FontSize = 21;
    Inset(window, "ListingWell", {-292, -6}, {540, 550});
    journal.scroll = ScrollView(window, "Scroll", {-292, -6}, {524, 526});
    journal.listing =
        LeftLabel(journal.scroll->content, "", {0, 0}, {500, 420}, FontSize, Anchor::Top);
    // With the pivot at the top, a longer list grows downwards and its first line stays in place.
    journal.listing->Frame().pivot = Anchor::Top;
    // The spacing is a factor on the font's natural line height, chosen so that lines end up 30
    // apart. With a natural factor of 1.2, for example, 21 * 1.2 = 25.2 and the spacing is about
    // 1.19. Wrapping is off because a wrapped line would push later entries off their fixed
    // heights.
    journal.listing->style = {.fontSize = FontSize,
                              .wrap = false,
                              .lineSpacing = LineHeight / (FontSize * Font::LineHeight)};
}

void AddJournal(SceneObject& canvas, SceneObject& root)
{
    // The holder covers the whole canvas so that the backdrop also dims the area outside the safe
    // one. Only the open button and the tracking text go into a safe cover.
    UiRect& holder = Cover(canvas, "QuestJournal");
    Canvas(holder, 0);
    QuestJournal& journal = holder.Object().Add<QuestJournal>();
    journal.player = root.Require<NetworkPlayer>();
    journal.forecastServiceName = "Open-Meteo";

    UiRect& always = SafeCover(holder, "SafeArea");
    journal.openButton = Button(always, "Журнал", {260, -42}, {165, 58}, {}, Anchor::TopLeft);
    journal.tracking = Outlined(LeftLabel(always, "", {265, -190}, {500, 60}, 21, Anchor::TopLeft));

    UiRect& panel = ModalCover(holder);
    journal.panel = panel.Object();
    UiImage& window = Card(panel, "Window", {0, 0}, {1170, 800});
    Title(window, "Журнал", {-440, 335}, {240, 60}, 38).style.alignment = TextAlignment::MiddleLeft;
    journal.weather = Label(window, "", {200, 335}, {720, 60}, 19);
    journal.weather->style.alignment = TextAlignment::MiddleRight;
    journal.weather->color = UiTheme::Muted;
    AddJournalListing(journal, window);
    journal.detail = LeftLabel(window, "", {282, -6}, {550, 530}, 23);
    journal.detail->style.alignment = TextAlignment::UpperLeft;

    journal.previousButton = Button(window, "↑ Выше", {-430, -338}, {264, 66});
    journal.nextButton = Button(window, "↓ Ниже", {-154, -338}, {264, 66});
    journal.trackButton = Button(window, "Отслеживать", {154, -338}, {294, 66});
    Select(*journal.trackButton, true);
    journal.closeButton = Button(window, "Закрыть", {438, -338}, {250, 66});
}

} // namespace

void AddEconomyViews(SceneObject& root, SceneObject& canvas)
{
    // The courier HUD looks for the journal when it is created, so that step has to come after
    // both calls, with the canvas already under the root.
    AddCourierHud(canvas, root, AddBackpack(canvas, root));
    AddJournal(canvas, root);
}

} // namespace Zolvan
