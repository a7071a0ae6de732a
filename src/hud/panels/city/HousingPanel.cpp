/*
 * Runs the apartment window and its prompt at the building entrance and at the room door. Buttons
 * send requests to the housing component, and Refresh rewrites the texts and button states from
 * what that component reports. Paying takes two presses that share the confirming flag, which both
 * PressBuy and the captions depend on.
 */
#include "hud/panels/city/HousingPanel.h"

#include "game/economy/housing/NetworkHousing.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/Money.h"

namespace Zolvan {
namespace {

// An offset from the origin of the player's room, added in Update.
constexpr Vec3 RoomDoor{0, 0, -4};
// Compared with a squared distance, so the reach is about 3.16 units.
constexpr float RoomDoorReachSquared = 10;

} // namespace

HousingPanel::HousingPanel(CompactCityHud& hud)
    : HudPanel(hud), housing(Own<NetworkHousing>()),
      prompt(hud, "Квартира", 65, {300, 64}, [this] { Open(); })
{
    AddMenuShortcut("Жильё", [this] { Open(); });
    const Ref<SceneObject> entrance = CreateWorldObject("ApartmentEntranceMarker");
    entrance->SetPosition(NetworkHousing::Entrance);

    SceneObject& card = BuildWindow("Housing", {980, 720});
    UiKit::Title(card, "Моя квартира", {0, 302}, {880, 48}, 30);
    UiKit::Label(card, "Студия → Комфорт → Премиум", {0, 242}, {880, 48}, 23).color = UiTheme::Gold;
    UiKit::Inset(card, "State", {0, 90}, {900, 220});
    text = UiKit::LeftLabel(card, {}, {0, 90}, {860, 220}, 23);

    constexpr Vec2 Size{420, 60};
    buy = UiKit::Button(card, fmt::format("Купить · {} ₽", Money::Spelled(NetworkHousing::Price)),
                        {-225, -76}, Size, [this] { PressBuy(); });
    enter =
        UiKit::Button(card, "Войти домой", {225, -76}, Size, [this] { housing->RequestEnter(); });
    UiKit::Button(card, "Показать подъезд на карте", {-225, -160}, Size,
                  [this, entrance] { ShowOnMap(*entrance, "Моя квартира · южный квартал"); });
    exit = UiKit::Button(card, "Выйти на улицу", {225, -160}, Size,
                         [this] { housing->RequestExit(); });
    UiKit::Label(card,
                 "Покупка сохраняется за персонажем. После входа в игру вы появляетесь в городе.",
                 {0, -237}, {880, 60}, 19)
        .color = UiTheme::Muted;
    UiKit::Button(card, "Закрыть", {0, -303}, {420, 56}, [this] { Close(); });
}

void HousingPanel::PressBuy()
{
    // Flips the flag and returns its old value: the first press gets false and merely arms the
    // button, the second gets true, sends the request and disarms it.
    const bool confirmed = std::exchange(confirming, !confirming);
    // A home already owned turns the confirmed press into an upgrade from that tier; otherwise it
    // is a first purchase.
    if (confirmed && housing->OwnedHome() > 0)
        housing->RequestUpgrade(housing->OwnedHome());
    else if (confirmed)
        housing->RequestPurchase();
    // Shows the changed verb and the confirmation text right after the press.
    Refresh();
}

std::string_view HousingPanel::Whereabouts() const
{
    // Being inside is tested first, so it wins over the entrance.
    if (housing->Inside())
        return "Вы в своей квартире.\n";
    return housing->AtEntrance() ? "Вы у подъезда.\n"
                                 : "Чтобы купить или войти, подойдите к подъезду.\n";
}

void HousingPanel::Refresh()
{
    const int tier = housing->OwnedHome();
    // Depends on the tier owned, so the button shows the price of the next step and not the base
    // price.
    const int64_t price = Money::Rubles(NetworkHousing::PurchasePrice(tier));
    const bool atDoor = housing->AtEntrance() && !housing->Inside();

    text->text = tier > 0 ? fmt::format("Ваше жильё: {}.\n", NetworkHousing::HomeTitle(tier))
                          : fmt::format("Цена: {} ₽ · разовая покупка.\n",
                                        Money::Spelled(NetworkHousing::Price));
    text->text += tier > 1 ? "Отдельная квартира: " : "Отдельная студия: ";
    text->text += "гостиная, кухня, кровать и рабочее место.\n";
    text->text += Whereabouts();
    // While a confirmation is pending, it takes the place of the housing notice.
    text->text += confirming ? fmt::format("Подтвердите покупку: {} ₽.", price) : housing->Notice();

    const char* verb = confirming ? "Подтвердить" : (tier > 0 ? "Улучшить" : "Купить");
    const bool best = tier == NetworkHousing::TopTier;
    buy->SetCaption(best ? "Максимальное улучшение" : fmt::format("{} · {} ₽", verb, price));
    // Purchases and doors have separate request gates, so a pending purchase does not by itself
    // disable entering or leaving.
    buy->interactable = !best && atDoor && housing->purchaseRequests.Ready();
    enter->interactable = tier > 0 && atDoor && housing->doorRequests.Ready();
    exit->interactable = housing->Inside() && housing->doorRequests.Ready();
}

void HousingPanel::Update(bool free)
{
    const bool offered = free && !Player().InTransport();
    // The room door is tried before the street entrance. Both prompts open this same window, where
    // the exit button is.
    if (offered && housing->Inside() &&
        DistanceSquared(Player().Position(), housing->RoomOrigin() + RoomDoor) <
            RoomDoorReachSquared)
        prompt.Show("Выход из квартиры");
    else if (offered && housing->AtEntrance())
        prompt.Show("Квартира");
    else
        prompt.Hide();
}

} // namespace Zolvan
