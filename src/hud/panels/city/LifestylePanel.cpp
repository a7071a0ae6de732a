/*
 * Runs the window for food, sport and venues, and the prompt that appears near them. Buttons and
 * prompt send requests to the lifestyle and progression components, and Refresh rebuilds the texts
 * and button states from their replies. The small queries about place and rest are shared by the
 * captions, the button states and the prompt, so that these agree. Mall doors get special
 * handling: they can be used straight from the prompt or by key, without opening the window.
 */
#include "hud/panels/city/LifestylePanel.h"

#include "game/characters/input/DesktopInput.h"
#include "game/conflict/health/NetworkHealth.h"
#include "game/economy/housing/NetworkHousing.h"
#include "game/economy/lifestyle/CityVenueCatalog.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/session/progression/SkillTraining.h"
#include "game/shared/Money.h"
#include "hud/cards/PlaceRouter.h"

namespace Zolvan {
namespace {

constexpr Vec2 ButtonSize{440, 60};
constexpr float Reach = NetworkLifestyle::VenueReach;

} // namespace

LifestylePanel::LifestylePanel(CompactCityHud& hud)
    : HudPanel(hud), lifestyle(Own<NetworkLifestyle>()), progression(Own<NetworkProgression>()),
      prompt(hud, "Войти", 142, {330, 64}, [this] { UsePrompt(); })
{
    // The shortcut is registered under the longer name, and the shorter text then replaces it on
    // the button.
    AddMenuShortcut("Город · Еда · Спорт", [this] { Open(); }).SetCaption("Еда и спорт");
    SceneObject& card = BuildWindow("CityLifePanel", {1000, 920});
    UiKit::Title(card, "ГОРОД И ФОРМА", {0, 395}, {900, 54}, 30);
    UiKit::Inset(card, "State", {0, 244}, {940, 232});
    text = UiKit::LeftLabel(card, {}, {0, 244}, {900, 225}, 23);
    // The venue and route buttons are attached to View, so the window must be built before these
    // calls.
    BuildVenueButtons();
    BuildRouteButtons();
    UiKit::Label(card,
                 "Регулярная еда меняет массу. Ходьба и спорт развивают форму.\n"
                 "На площадке: подойдите к мячу, повернитесь к воротам, G — удар, V — пас.",
                 {0, -361}, {910, 48}, 17)
        .color = UiTheme::Muted;
    UiKit::Button(card, "Закрыть", {0, -418}, {420, 55}, [this] { Close(); });
}

void LifestylePanel::BuildVenueButtons()
{
    SceneObject& card = *View();
    // The nearby venue is looked up at the press, so the request names the place where the player
    // is then.
    enter = UiKit::Button(card, "Войти", {-230, 78}, ButtonSize, [this] {
        lifestyle->Request(LifestyleAction::Enter, lifestyle->NearbyVenue());
    });
    exit = UiKit::Button(card, "Выйти на улицу", {230, 78}, ButtonSize,
                         [this] { lifestyle->Request(LifestyleAction::Exit); });
    // One button serves two orders. The press tests for a club just as OrderCaption does, so the
    // action matches the caption.
    burger = UiKit::Button(card, OrderCaption(), {-230, -2}, ButtonSize, [this] {
        lifestyle->Request(Inside(VenueKind::Club) ? LifestyleAction::Drink
                                                   : LifestyleAction::Burger);
    });
    lightMeal = UiKit::Button(card, BodyRules::MenuLine(BodyRules::Dish::LightMeal), {230, -2},
                              ButtonSize, [this] { lifestyle->Request(LifestyleAction::Meal); });
    // Starts or cancels depending on the state at the press, then closes the window either way.
    workout = UiKit::Button(card, "Начать тренировку", {-230, -82}, ButtonSize, [this] {
        lifestyle->Request(lifestyle->WorkingOut() ? LifestyleAction::CancelWorkout
                                                   : LifestyleAction::Workout);
        Close();
    });
    boxing = UiKit::Button(card, "Бокс · подойдите к груше", {0, -233}, {900, 58}, [this] {
        progression->RequestBoxing();
        Close();
    });
    shooting = UiKit::Button(card, "Тир · на отметке в зале", {-230, -303}, {440, 58}, [this] {
        progression->RequestShooting();
        Close();
    });
}

void LifestylePanel::BuildRouteButtons()
{
    // Makes a click handler for a kind of venue. The kind is captured by value because the handler
    // outlives this method.
    const auto routeTo = [this](VenueKind kind) {
        return [this, kind] { hud.Call<PlaceRouter>(&PlaceRouter::TrackVenue, kind); };
    };
    UiKit::Button(View(), "Ближайший спортзал", {230, -82}, ButtonSize, routeTo(VenueKind::Gym));
    UiKit::Button(View(), "Где поесть", {-230, -162}, ButtonSize, routeTo(VenueKind::Food));
    UiKit::Button(View(), "Клубы и бары", {230, -162}, ButtonSize, routeTo(VenueKind::Club));
    UiKit::Button(View(), "Футбольная коробка", {230, -303}, {440, 58},
                  [this] { hud.Call<PlaceRouter>(&PlaceRouter::TrackFootball); });
}

bool LifestylePanel::Inside(VenueKind kind) const
{
    // There is no current venue out on the street, so the pointer is tested before its kind is
    // read.
    return lifestyle->Current() && lifestyle->Current()->kind == kind;
}

bool LifestylePanel::AtCounterOf(VenueKind kind) const
{
    // Inside has to come first: it proves that there is a current venue whose counter can be
    // measured.
    return Inside(kind) && Distance(Player().Position(), lifestyle->Current()->Counter()) < Reach;
}

std::string LifestylePanel::OrderCaption() const
{
    if (Inside(VenueKind::Club))
        return fmt::format("Напиток · {} ₽", Money::Rubles(BodyRules::DrinkPrice));
    return fmt::format("Бургер + картофель · {} ₽", Money::Rubles(BodyRules::BurgerPrice));
}

bool LifestylePanel::CanStart(TrainingKind kind) const
{
    // Any kind other than boxing is checked against the shooting rest.
    const bool rested = kind == TrainingKind::Boxing ? progression->BoxingWait() == 0
                                                     : progression->ShootingWait() == 0;
    return rested && Own<SkillTraining>()->CanStart(kind);
}

std::optional<LifestyleAction> LifestylePanel::MallDoor() const
{
    // Inside a venue the answer is Exit or nothing: it must be a mall, with the player within
    // reach of its exit. Nearby venues are considered only from the street.
    if (const CityVenue* venue = lifestyle->Current())
        return venue->IsMall() && Distance(Player().Position(), venue->Exit()) < Reach
                   ? std::optional(LifestyleAction::Exit)
                   : std::nullopt;
    // A negative index means that no venue is near, so it is tested before indexing the catalog.
    const int nearby = lifestyle->NearbyVenue();
    return nearby >= 0 && lifestyle->catalog->venues[nearby].IsMall()
               ? std::optional(LifestyleAction::Enter)
               : std::nullopt;
}

void LifestylePanel::Refresh()
{
    text->text = StateText();
    RefreshVenueButtons();
    RefreshTrainingButtons();
}

std::string LifestylePanel::StateText() const
{
    const BodyState& body = lifestyle->Body();
    // Dividing by 1000.0 keeps the fraction: 72500 grams become 72.5 kg.
    std::string state = fmt::format("Масса: {} кг · Форма: {} / 1000\n",
                                    Text::Decimal(body.grams / 1000.0, 1), body.fitness);
    if (const CityVenue* venue = lifestyle->Current())
        state +=
            venue->title + (venue->IsMall() ? "\nФуд-корт наверху · выход на первом этаже.\n"
                                            : "\nПодойдите к стойке или тренировочному коврику.\n");
    else if (const int nearby = lifestyle->NearbyVenue(); nearby >= 0)
        state += "Рядом: " + lifestyle->catalog->venues[nearby].title + "\n";
    else
        state += lifestyle->Available() ? "Вы на улице. Места отмечены на карте.\n"
                                        : "Места отмечены на карте.\n";
    if (lifestyle->Intoxication() > 0)
        state += lifestyle->SobrietyText() + "\n";
    if (lifestyle->WorkingOut())
        state += "Идёт тренировка.\n";
    // At home the housing notice ends the text, and the lifestyle notice is left out.
    if (const auto home = Own<NetworkHousing>(); home->Inside())
        return state + home->Notice();
    // Training on the bag or the range is excluded, so an unavailable player who is training still
    // sees the ordinary notice and not the refusal.
    const bool busy = !lifestyle->Available() && !progression->Training();
    return state + (busy ? NetworkLifestyle::NotAvailable : lifestyle->Notice());
}

void LifestylePanel::RefreshVenueButtons()
{
    const BodyState& body = lifestyle->Body();
    const int64_t now = Own<NetworkHealth>()->RecoveryNow();
    const bool inside = lifestyle->Current() != nullptr;
    const bool available = lifestyle->Available();
    // A meal needs an available player, the end of the wait since the last one, and the counter of
    // a food venue or a mall.
    const bool mayEat = available && now >= body.mealAt &&
                        (AtCounterOf(VenueKind::Food) || AtCounterOf(VenueKind::Mall));

    enter->interactable = available && !inside && lifestyle->NearbyVenue() >= 0;
    // Most venues can be left from anywhere inside, but a mall only next to its door, where
    // MallDoor gives Exit.
    exit->interactable = inside && (!Inside(VenueKind::Mall) || MallDoor());
    lightMeal->interactable = mayEat;
    // In a club mayEat is false, so the second half decides. It is limited by intoxication and not
    // by the meal time.
    burger->interactable = mayEat || (available && AtCounterOf(VenueKind::Club) &&
                                      lifestyle->Intoxication() < BodyRules::MaximumIntoxication);
    burger->SetCaption(OrderCaption());
    // Stays enabled during a workout so that it can be cancelled; a new one needs the gym counter
    // and the end of the rest.
    workout->interactable = lifestyle->WorkingOut() ||
                            (available && AtCounterOf(VenueKind::Gym) && now >= body.workoutAt);
    workout->SetCaption(lifestyle->WorkingOut() ? "Прервать тренировку" : "Тренироваться · 20 с");
    // Comes after the rules above because it can only turn a button off: while a request is
    // pending, all five are disabled.
    for (const auto& button : {enter, exit, burger, lightMeal, workout})
        button->interactable &= lifestyle->requests.Ready();
}

void LifestylePanel::RefreshTrainingButtons()
{
    boxing->interactable = CanStart(TrainingKind::Boxing);
    // A running session is named before the rest, and the rest before the player's place, so the
    // caption gives the most pressing state.
    if (progression->BoxingTraining())
        boxing->SetCaption("Бокс · занятие идёт (движение прервёт его)");
    else if (progression->BoxingWait() > 0)
        boxing->SetCaption(fmt::format("Бокс · отдых {} с", progression->BoxingWait()));
    else
        boxing->SetCaption(
            progression->AtBoxingBag()
                ? fmt::format("Бокс · 20 секунд · +{} XP", NetworkProgression::TechniqueGain)
                : "Бокс · подойдите к груше в зале");

    shooting->interactable = CanStart(TrainingKind::Shooting);
    // Follows the same order as the boxing caption: session, rest, then place.
    if (progression->ShootingTraining())
        shooting->SetCaption("Тир · учебная серия идёт");
    else if (progression->ShootingWait() > 0)
        shooting->SetCaption(fmt::format("Тир · отдых {} с", progression->ShootingWait()));
    else
        shooting->SetCaption(
            progression->AtShootingLane()
                ? fmt::format("Тир · 20 секунд · +{} XP", NetworkProgression::TechniqueGain)
                : "Тир · на отметке в зале");
}

std::string LifestylePanel::PromptCaption() const
{
    // A mall door is named first because UsePrompt can act on it directly.
    if (const auto door = MallDoor())
        return door == LifestyleAction::Enter ? "Войти в ТЦ" : "Выйти на улицу";
    if (progression->ShootingTraining())
        return "Тир · учебная серия…";
    if (progression->BoxingTraining())
        return "Бокс · тренировка…";
    // At the bag the prompt shows the seconds of rest left, so the player sees why boxing does not
    // start yet.
    if (progression->AtBoxingBag())
        return progression->BoxingWait() > 0
                   ? fmt::format("Бокс · отдых {} с", progression->BoxingWait())
                   : "Бокс · начать занятие";
    if (Inside(VenueKind::Gym))
        return "Спортзал";
    if (Inside(VenueKind::Food))
        return "Заказать еду";
    return lifestyle->Current() ? "Заведение / выход" : "Войти в заведение";
}

void LifestylePanel::UsePrompt()
{
    const auto door = MallDoor();
    // Boxing goes first when it can start. Next comes a mall door: leaving needs no availability,
    // entering does. In any other case the prompt opens the window.
    if (CanStart(TrainingKind::Boxing))
        progression->RequestBoxing();
    else if (door == LifestyleAction::Exit || (door && lifestyle->Available()))
        lifestyle->Request(*door, door == LifestyleAction::Enter ? lifestyle->NearbyVenue() : -1);
    else
        Open();
}

void LifestylePanel::Update(bool free)
{
    // Hidden in transport, while a request is pending, or with no venue around, which also keeps
    // the key below from acting.
    if (!free || Player().InTransport() || !lifestyle->requests.Ready() ||
        (!lifestyle->Current() && lifestyle->NearbyVenue() < 0))
        return prompt.Hide();
    // The key is the interactor's while that has a target.
    const bool answersKey =
        MallDoor() && Player().CanUseActions() && !Player().interactor->Current();
    // The key hint is added only when the key would work, which is at a mall door; elsewhere the
    // prompt itself has to be pressed.
    prompt.Show(PromptCaption() + (answersKey ? " · E" : ""));
    // Does the same as pressing the prompt, so key and button cannot differ.
    if (answersKey && DesktopInput::Pressed(Key::E))
        UsePrompt();
}

} // namespace Zolvan
