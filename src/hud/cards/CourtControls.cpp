/*
 * Shows the score and the kick and pass buttons while the player is on a court where sport is
 * possible. Each update finds the court, sets what is visible and then reads the keys; buttons and
 * keys end in the same Kick, which passes the court's id to the player's NetworkLifestyle.
 */
#include "hud/cards/CourtControls.h"

#include "game/characters/input/DesktopInput.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/sport/NetworkSportCourt.h"
#include "hud/cards/CardStack.h"

namespace Zolvan {
namespace {

std::string_view Advice(const NetworkSportCourt& court)
{
    // A goal is recognised by its text, so this must match what LastGoal returns letter for
    // letter.
    if (court.LastGoal() == "Гол!")
        return "Гол! · мяч возвращается в центр";
    return court.sport == Sport::Football ? "G — удар · V — короткий пас · играйте вместе"
                                          : "Подойдите к мячу · G — удар";
}

} // namespace

CourtControls::CourtControls(CompactCityHud& hud) : HudElement(hud)
{
    // Above the jump button and beside the fight button.
    kick = UiKit::Button(
        hud, "Удар · G", {-110, 180}, {185, 78}, [this] { Kick(false); }, Anchor::BottomRight);
    pass = UiKit::Button(
        hud, "Пас · V", {-285, 270}, {185, 58}, [this] { Kick(true); }, Anchor::BottomRight);
    scoreCard = UiKit::Card(hud, "CourtScore", {0, -108}, {530, 72}, Anchor::Top, UiTheme::Overlay);
    scoreCard->takesHits = false;
    score = UiKit::Label(scoreCard, {}, {}, {510, 64}, 21);
    hud.Find<CardStack>()->Add(scoreCard->Frame());
    // With free false no court is looked up, so this just hides everything until the first real
    // update.
    Update(false);
}

Ref<NetworkSportCourt> CourtControls::CourtUnderfoot() const
{
    const auto court = NetworkSportCourt::Around(PlayerObject().Position());
    return court && Own<NetworkLifestyle>()->CanPlaySport() ? court : nullptr;
}

void CourtControls::Kick(bool isPass) const
{
    // Looks the court up again at the moment of the kick, because a button's callback has no court
    // from the last update to rely on.
    if (const auto court = NetworkSportCourt::Nearest(PlayerObject().Position()))
        Own<NetworkLifestyle>()->KickSport(court->courtId, isPass);
}

void CourtControls::Update(bool free)
{
    const auto court = free ? CourtUnderfoot() : nullptr;
    const bool football = court && court->sport == Sport::Football;
    // Being near the ball brings up the buttons; CanReachBall below then decides whether they can
    // be pressed.
    const bool atBall =
        court && Distance(PlayerObject().Position(), court->Ball()) < court->KickReach();
    UiKit::SetActive(scoreCard, bool(court));
    UiKit::SetActive(kick, atBall);
    UiKit::SetActive(pass, atBall && football);
    // Returns only after the controls are hidden, and everything below may use the court.
    if (!court)
        return;

    kick->interactable = pass->interactable = atBall && court->CanReachBall(PlayerObject());
    UiKit::Print(*score, "{}\n{}", court->Score(), Advice(*court));
    kick->SetCaption(court->sport == Sport::Hoops ? "Бросок · G" : "Пнуть · G");
    if (DesktopInput::Pressed(Key::G))
        Kick(false);
    // Passing exists only in football, for the key as for the button.
    if (football && DesktopInput::Pressed(Key::V))
        Kick(true);
}

} // namespace Zolvan
