/*
 * Runs a player's entry in a daily city event, from sign-up to reward, with the server deciding
 * everything. TryStart checks the calendar, the player's state and the place, then fills in `run`;
 * quiz answers, counted points and sprint markers each move its step through Advance until
 * Complete pays out. OnFrame keeps the replicated clock going and ends runs that expire or lose
 * their conditions. The run, notice and rewards are replicated values, and every way out of a run
 * goes through End, which clears it.
 */
#include "game/session/progression/CityEventEntrant.h"

#include "game/characters/vehicles/VehicleSeat.h"
#include "game/economy/Driving.h"
#include "game/economy/events/CityEventCalendar.h"
#include "game/economy/events/CityQuiz.h"
#include "game/economy/lifestyle/CityVenue.h"
#include "game/economy/lifestyle/NetworkLifestyle.h"
#include "game/economy/sport/NetworkSportCourt.h"
#include "game/session/player/Engagements.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/shared/StoredTime.h"

namespace Zolvan {
namespace {

namespace Calendar = CityEventCalendar;

struct Entry {
    // The sprint begins at 1 because standing near marker 0 is already the condition for signing
    // up.
    int firstStep;
    /// The event is complete when the run's step reaches this.
    int finalStep;
    int64_t seconds;     ///< For the quiz, for each question.
    const char* welcome; ///< A format for the reward of a first success.
    const char* wrongPlace;
};

constexpr const auto& Route = NetworkProgression::EventRaceRoute;

// Indexed by the calendar's kind, so the order of the rows must match it. Elsewhere `run` holds
// the kind plus one, leaving 0 to mean no event.
constexpr std::array<Entry, Calendar::KindCount> Entries{{
    {0, CityQuiz::RoundLength, 20,
     "Пять вопросов · 20 секунд на каждый. За верный ответ — {} игровых ₽.",
     "Выйдите из транспорта перед квизом."},
    {1, Route.size(), 180, "Старт! Пройдите отметки по порядку за 3 минуты.",
     "Подъедьте на автомобиле к старту спринта. Откройте маршрут в календаре."},
    {0, 3, 900, "Завершите три занятия у груши в этом спортзале за 15 минут.",
     "Войдите в спортзал, затем запишитесь на три раунда у груши."},
    {0, 3, 900, "Забейте три гола в этой коробке за 15 минут.",
     "Войдите в футбольную коробку, затем запишитесь."},
}};

constexpr double RequestIntervalSeconds = 0.5;
constexpr double BookkeepingSeconds = 0.2;
constexpr int AnswerCount = 3;
constexpr float CourtMargin = 3;
constexpr float StartReach = 10;
constexpr float MarkerReach = 8;

/// Whether a car could have made this move on the course, rather than been put there.
bool IsDriven(Vec3 from, Vec3 to, double seconds)
{
    // A sample 0.2 seconds after the last may be up to 70 * 0.2 + 2 = 16 units away. A gap over 2
    // seconds fails whatever the distance, and height is measured against the first point of the
    // route.
    constexpr double LongestGapSeconds = 2;
    constexpr double FastestSpeed = 70;
    constexpr double Slack = 2;
    constexpr float CourseHeight = 6;
    return seconds <= LongestGapSeconds && Distance(from, to) <= FastestSpeed * seconds + Slack &&
           std::abs(to.y - Route.front().y) <= CourseHeight;
}

} // namespace

int64_t CityEventEntrant::Now() const
{
    if (!IsServer())
        return clock.Value();
    // A positive held time replaces the server's; holding 0 lets the real clock run again.
    return heldClock > 0 ? heldClock : NetworkProgression::EventServerNow();
}

void CityEventEntrant::HoldClock(int64_t utc)
{
    if (!IsServer())
        return;
    heldClock = utc;
    clock.Set(Now());
}

std::string_view CityEventEntrant::Notice() const
{
    if (notice->empty())
        return "Участие бесплатное. Одна награда за день события.";
    return notice.Value();
}

bool CityEventEntrant::Free() const
{
    using enum Engagement;
    const Ref<NetworkLifestyle> lifestyle = Get<NetworkLifestyle>();
    // Training is not listed because this is also checked during a run; TryStart tests it
    // separately at sign-up.
    return !(lifestyle && lifestyle->WorkingOut()) &&
           !Engaged(Object(), {Unconscious, Detained, RoleAction, Loot, Wanted, DebugFlight});
}

bool CityEventEntrant::TryStart(int kind)
{
    if (!IsServer() || kind < 0 || kind >= Calendar::KindCount)
        return false;

    const int day = Calendar::Day(Now());
    if (run->kind != 0)
        return Refuse("Сначала завершите или отмените текущее событие.");
    if (!Calendar::Open(kind, day))
        return Refuse("Событие начнётся " + Calendar::Date(Calendar::Next(kind, day)) +
                      " в 00:00 МСК.");
    // The stored day of the last reward is what limits a kind to one reward per event day. A run
    // that ended without reward leaves it untouched, so the player may sign up again.
    if (Rewards().Day(kind) == day)
        return Refuse("Награда за это событие уже получена. Следующая — в следующий день события.");
    if (!Free() || Engaged(Object(), {Engagement::Training}))
        return Refuse("Завершите тренировку или служебное действие и выйдите из боя.");

    // Counted even if the place is then refused, so serials can skip numbers. What matters is that
    // a new run differs from the last, which lets AnswerQuiz reject answers meant for an earlier
    // one.
    ++lastSerial;
    const Entry& entry = Entries[kind];
    const std::optional<int> place = StartingPlace(kind);
    if (!place)
        return Refuse(entry.wrongPlace);

    if (kind == Calendar::Race) {
        const Ref<VehicleSeat>& seat = Require<NetworkPlayer>().VehicleSeat();
        // The sprint is tied to this very seat, and its first sample is the starting position, so
        // the first check has something to measure from.
        sprint = {seat, seat->Position(), Clock::Unscaled(), Clock::Unscaled()};
    }
    run.Set({.kind = kind + 1,
             .day = day,
             .step = entry.firstStep,
             .serial = lastSerial,
             .place = *place,
             .until = Now() + entry.seconds});
    // The formats come from a table, hence the runtime check. The sprint's text has no placeholder
    // and simply ignores the argument.
    notice.Set(fmt::format(fmt::runtime(entry.welcome), Calendar::Reward(kind, 1)));
    return true;
}

bool CityEventEntrant::AnswerQuiz(int serial, int step, int answer)
{
    // Serial and step must both match, so a second answer to step 2 is refused once the run has
    // moved to step 3, rather than being taken for the next question.
    if (answer < 0 || answer >= AnswerCount || !Accepts(Calendar::Quiz) || serial != run->serial ||
        step != run->step || !Free())
        return false;
    AdvanceQuiz(answer);
    return true;
}

void CityEventEntrant::CountPoint(int kind, int place)
{
    // A point scored in a gym or court other than the one signed up for is ignored.
    if (Accepts(kind) && place == run->place)
        Advance();
}

void CityEventEntrant::OnFrame()
{
    if (!IsServer() || !bookkeeping.TryStart(BookkeepingSeconds))
        return;
    clock.Set(Now());
    if (run->kind == 0)
        return;

    const int kind = run->kind - 1;
    run.Edit([&](CityEventRun& next) { LimitWait(next.until, Now(), Entries[kind].seconds); });
    // The order matters: a changed day or a busy player ends any run first. An expired quiz
    // question counts as unanswered and moves on, while the other kinds end, and the sprint is
    // sampled only while time is left.
    if (run->day != Calendar::Day(Now()) || !Free())
        End("Событие завершено: день сменился или персонаж занят. Награда не израсходована.");
    else if (Now() >= run->until && kind == Calendar::Quiz)
        AdvanceQuiz(std::nullopt);
    else if (Now() >= run->until)
        End("Время участия истекло. Можно записаться снова.");
    else if (kind == Calendar::Race)
        FollowSprint();
}

void CityEventEntrant::HandleStart(int kind)
{
    // The interval limits client requests only; TryStart called on the server is not held back.
    // Its result can be dropped because a refusal reaches the player through the notice.
    if (requests.TryStart(RequestIntervalSeconds))
        TryStart(kind);
}

void CityEventEntrant::HandleCancel()
{
    if (run->kind != 0)
        End("Участие отменено. Награда не израсходована.");
}

bool CityEventEntrant::Refuse(std::string reason)
{
    notice.Set(std::move(reason));
    // The same reason twice leaves the notice text unchanged, but the count still grows, so a
    // repeated refusal can be noticed.
    refusals.Set(Refusals() + 1);
    return false;
}

std::optional<int> CityEventEntrant::StartingPlace(int kind) const
{
    // The value returned is kept as the run's place: the gym or court for CountPoint to compare,
    // and 0 for the quiz and the sprint, which need none.
    const NetworkPlayer& player = Require<NetworkPlayer>();
    if (kind == Calendar::Quiz && !player.InTransport())
        return 0;

    if (kind == Calendar::Race) {
        const Ref<VehicleSeat> seat = DrivenCarSeat(player);
        if (seat && Distance(seat->Position(), Route.front()) <= StartReach)
            return 0;
    } else if (kind == Calendar::Boxing) {
        const NetworkLifestyle& lifestyle = Require<NetworkLifestyle>();
        if (lifestyle.Current() && lifestyle.Current()->kind == VenueKind::Gym)
            return lifestyle.Inside();
    } else if (kind == Calendar::Football) {
        const Ref<NetworkSportCourt> court = NetworkSportCourt::NearestFootball(Position());
        if (court && court->Contains(Position(), CourtMargin) &&
            Require<NetworkLifestyle>().CanPlaySport())
            return court->courtId;
    }
    return std::nullopt;
}

bool CityEventEntrant::Accepts(int kind) const
{
    // The deadline itself is already too late, matching OnFrame, which treats a time equal to
    // `until` as expired.
    return IsServer() && run->kind == kind + 1 && Now() < run->until &&
           run->day == Calendar::Day(Now());
}

void CityEventEntrant::AdvanceQuiz(std::optional<int> answer)
{
    const QuizQuestion question = CityQuiz::Question(run->day, run->step);
    // An empty answer never equals a number, so a timeout scores nothing.
    const bool correct = answer == question.correct;
    const char* verdict = !answer ? "Время вышло. " : (correct ? "Верно! " : "Неверно. ");
    notice.Set(fmt::format("{}{}", verdict, question.explanation));
    // The verdict, score and fresh deadline are set before Advance, because the last question
    // leads straight into Complete, which reads the score and quotes the notice.
    run.Edit([&](CityEventRun& next) {
        next.score += correct ? 1 : 0;
        next.until = Now() + Entries[Calendar::Quiz].seconds;
    });
    Advance();
}

void CityEventEntrant::FollowSprint()
{
    const Ref<VehicleSeat> seat = DrivenCarSeat(Require<NetworkPlayer>());
    // Getting into another car ends the sprint as surely as getting out.
    if (!seat || seat != sprint.seat)
        return End("Заезд прерван: вы покинули автомобиль.");
    const double seconds = Clock::Unscaled() - sprint.lastSample;
    if (seconds <= 0)
        return;

    const Vec3 position = seat->Position();
    const Vec3 previous = std::exchange(sprint.lastPosition, position);
    sprint.lastSample = Clock::Unscaled();
    if (!IsDriven(previous, position, seconds))
        return End("Заезд прерван: скачок позиции или выход за высоту трассы.");

    const Vec3 marker = Route[run->step];
    // Measured from the path between two samples, not from the latest position, so a marker passed
    // between them still counts. One sample advances one marker at most.
    if (Distance(ClosestOnSegment(marker, previous, position), marker) < MarkerReach)
        Advance();
}

void CityEventEntrant::Advance()
{
    run.Edit([](CityEventRun& next) { ++next.step; });
    if (run->step >= Entries[run->kind - 1].finalStep)
        Complete();
}

void CityEventEntrant::Complete()
{
    const int kind = run->kind - 1;
    const int rubles = Calendar::Reward(kind, run->score);
    // Payment comes before the day is marked, so a full wallet does not use up the reward. A
    // result worth 0 rubles skips the wallet but still marks the day.
    if (rubles > 0 && !Require<NetworkWallet>().CreditOnServer(rubles * Money::KopeksPerRuble))
        return End("Кошелёк заполнен. Участие можно повторить после освобождения места.");

    rewards.Edit([&](CityEventRewards& paid) { paid.Set(kind, run->day); });
    Require<NetworkProgression>().Changed.Raise();

    std::string detail;
    std::string lastVerdict;
    if (kind == Calendar::Quiz) {
        detail = fmt::format("верно {}/5 · ", run->score);
        // Taken now because End overwrites the notice and clears the run and sprint that this text
        // is built from.
        lastVerdict = "\n" + notice.Value();
    } else if (kind == Calendar::Race) {
        detail = Text::Decimal(Clock::Unscaled() - sprint.started, 1) + " с · ";
    }
    End(fmt::format("{}: {}+{} игровых ₽. Награда сохранится в аккаунте.{}", Calendar::Title(kind),
                    detail, rubles, lastVerdict));
}

void CityEventEntrant::End(std::string text)
{
    run.Set({});
    sprint = {};
    notice.Set(std::move(text));
}

} // namespace Zolvan
