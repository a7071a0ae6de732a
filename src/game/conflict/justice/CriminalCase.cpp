#include "game/conflict/justice/CriminalCase.h"

#include "engine/core/Guid.h"
#include "game/conflict/Countdown.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr int DutyLawyerDelaySeconds = 20;
constexpr int64_t LawyerFee = 20'000;
/// Time for the detainee's client to load the prison before it is looked for again.
constexpr double ConfinementSeconds = 8;

double UnscaledTimeOf(int64_t unixTime)
{
    return Clock::Unscaled() +
           static_cast<double>(std::max<int64_t>(0, unixTime - JusticeState::Now()));
}

/// Changes only when the host's clock is set.
double UtcOfStart()
{
    return Clock::Utc() - Clock::Real();
}

} // namespace

CriminalCase::CriminalCase(NetworkCityRole& suspect)
    : suspect(suspect), wanted(suspect), custody(suspect, &NetworkCityRole::OnCustodyChanged),
      record(suspect)
{
}

std::string CriminalCase::Summary() const
{
    if (record->charges == 0)
        return "Открытых дел нет";

    const std::string heading =
        fmt::format("Дело № {:.8}\nОснование: {}\n", record->caseId.value_or(""),
                    JusticeState::Reasons(record->charges));
    if (!suspect.Detained())
        return heading + "Вы в розыске. Причина зафиксирована игровым сервером.";

    const bool booking = CustodySeconds() > record->detainedUntil - record->bookingUntil;
    const char* stage = booking ? "Оформление дела" : "Отбывание срока";
    const char* defense = record->defenseUsed ? "Защита учтена: срок уменьшен на 25%"
                          : suspect.DefensePending()
                              ? "Защита запрошена. Адвокат или дежурный юрист рассмотрит дело."
                              : "Можно бесплатно запросить защиту.";
    return heading + fmt::format("{} · осталось {} с\n", stage, CustodySeconds()) + defense;
}

void CriminalCase::Load(const JusticeState& stored)
{
    initial = JusticeState::Valid(stored) ? stored : JusticeState();
}

void CriminalCase::Start()
{
    record.Set(std::exchange(initial, {}));
    startedAt = UtcOfStart();
    // A case with more time left than it can have is from before the clock was put back.
    const int term = JusticeState::BookingSeconds + JusticeState::Sentence(record->charges);
    const int longest = record->detainedUntil > 0 ? term : WantedSecondsFor(GameOffence::Bank);
    const int64_t left = std::max(record->wantedUntil, record->detainedUntil) - JusticeState::Now();
    MoveTimes(std::min<int64_t>(0, longest - left));

    wantedUntil = UnscaledTimeOf(record->wantedUntil);
    custodyUntil = UnscaledTimeOf(record->detainedUntil);
    stolen = record->stolen;
    restoredCustody = record->detainedUntil > 0;
    RefreshCountdowns();
}

void CriminalCase::RefreshCountdowns()
{
    wanted.Set(SecondsUntil(wantedUntil));
    custody.Set(SecondsUntil(custodyUntil));
    if (WantedSeconds() == 0)
        stolen = 0;
}

void CriminalCase::MoveTimes(int64_t seconds)
{
    record.Edit([seconds](JusticeState& state) {
        for (int64_t* time :
             {&state.wantedUntil, &state.detainedUntil, &state.bookingUntil, &state.reviewAt})
            *time += *time > 0 ? seconds : 0;
    });
}

void CriminalCase::FollowClock()
{
    const double step = UtcOfStart() - startedAt;
    if (std::abs(step) < 1)
        return;
    startedAt += step;
    MoveTimes(std::llround(step));
    suspect.Changed.Raise();
}

void CriminalCase::Tick()
{
    FollowClock();
    RefreshCountdowns();
    if (record->detainedUntil <= 0) {
        if (record->charges != 0 && WantedSeconds() == 0)
            SaveTimers();
        return;
    }

    const int64_t now = JusticeState::Now();
    if (now >= record->detainedUntil)
        return Release();
    if (record->reviewAt > 0 && now >= record->reviewAt)
        ReviewDefense(nullptr);
    if (nextConfinement.Ready() && (restoredCustody || !CivicLocations::InYard(suspect.Position())))
        SendToCell();
}

void CriminalCase::SaveTimers()
{
    JusticeState next = record.Value();
    const int wantedSeconds = SecondsUntil(wantedUntil);
    next.wantedUntil = wantedSeconds > 0 ? JusticeState::Now() + wantedSeconds : 0;
    next.stolen = stolen;
    // Wanted time without a charge would make a record that cannot be loaded again.
    const bool open = next.charges != 0 && (next.detainedUntil != 0 || next.wantedUntil != 0);
    record.Set(open ? std::move(next) : JusticeState());
    suspect.Changed.Raise();
}

bool CriminalCase::RecordOffence(GameOffence offence)
{
    if (!suspect.IsServer() || suspect.Detained() || KremlinPeaceZone::Contains(suspect.Position()))
        return false;
    if (offence != GameOffence::Robbery && offence != GameOffence::Bank &&
        offence != GameOffence::Assault)
        return false;
    Charge(offence, WantedSecondsFor(offence));
    return true;
}

bool CriminalCase::RecordContractOffence(int64_t pickedAt)
{
    const int wantedSeconds = WantedSecondsFor(GameOffence::Robbery);
    const int64_t now = JusticeState::Now();
    if (!suspect.IsServer() || suspect.Detained() || pickedAt > now ||
        pickedAt <= now - wantedSeconds)
        return false;
    Charge(GameOffence::Robbery, wantedSeconds - static_cast<int>(now - pickedAt));
    return true;
}

void CriminalCase::Charge(GameOffence offence, int wantedSeconds)
{
    record.Edit([&](JusticeState& state) {
        if (state.charges == 0)
            state.caseId = Guid::New().ToCompactString();
        state.charges |= static_cast<int32_t>(offence);
    });
    RaiseWanted(wantedSeconds);
    suspect.CancelArmy();
}

void CriminalCase::RaiseWanted(int seconds)
{
    wantedUntil = std::max(wantedUntil, Clock::Unscaled() + seconds);
    RefreshCountdowns();
    SaveTimers();
}

bool CriminalCase::Arrest()
{
    if (!suspect.IsServer() || !suspect.CanAct() || WantedSeconds() < 1 || record->charges == 0)
        return false;
    suspect.CancelOnServer();
    suspect.CancelArmy();
    suspect.DropLootOnServer();

    FollowClock();
    const int64_t bookingUntil = JusticeState::Now() + JusticeState::BookingSeconds;
    record.Set({.caseId = record->caseId,
                .charges = record->charges,
                .detainedUntil = bookingUntil + JusticeState::Sentence(record->charges),
                .bookingUntil = bookingUntil});
    wantedUntil = 0;
    custodyUntil = UnscaledTimeOf(record->detainedUntil);

    // What has been spent is forgiven.
    NetworkWallet& wallet = suspect.Require<NetworkWallet>();
    std::ignore = wallet.SpendOnServer(std::min(wallet.BalanceKopeks(), stolen));

    RefreshCountdowns();
    SaveTimers();
    SendToCell();
    suspect.Tell(
        "Вы доставлены в изолятор. Меню → Армия и закон: причина, срок, бесплатная защита.");
    return true;
}

void CriminalCase::SendToCell()
{
    restoredCustody = false;
    nextConfinement.Start(ConfinementSeconds);
    suspect.TransferCivic(CivicLocations::Cell);
}

bool CriminalCase::RequestDefense()
{
    if (!suspect.IsServer() || !suspect.Detained() || record->defenseUsed || record->reviewAt > 0)
        return false;
    FollowClock();
    record.Edit(
        [](JusticeState& state) { state.reviewAt = JusticeState::Now() + DutyLawyerDelaySeconds; });
    suspect.Changed.Raise();
    suspect.Tell(
        "Защита запрошена. Дежурный юрист поможет бесплатно, даже если адвокаты не в сети.");
    return true;
}

bool CriminalCase::MayDefend(const NetworkCityRole& lawyer) const
{
    return &lawyer != &suspect && lawyer.Role() == CityRole::Lawyer && lawyer.CanAct() &&
           Distance(lawyer.Position(), suspect.Position()) <= SpecOf(CityRole::Lawyer).reach &&
           CivicLocations::InLegalQuarter(lawyer.Position());
}

bool CriminalCase::ReviewDefense(const Ref<NetworkCityRole>& lawyer)
{
    if (!suspect.IsServer() || !suspect.DefensePending() || (lawyer && !MayDefend(*lawyer)))
        return false;

    record.Edit([](JusticeState& state) {
        const int cut = std::max(1, JusticeState::Sentence(state.charges) / 4);
        state.detainedUntil =
            std::max({JusticeState::Now() + 1, state.bookingUntil, state.detainedUntil - cut});
        state.reviewAt = 0;
        state.defenseUsed = true;
    });
    custodyUntil = UnscaledTimeOf(record->detainedUntil);
    RefreshCountdowns();
    suspect.Changed.Raise();

    if (lawyer) {
        lawyer->Require<NetworkWallet>().CreditOnServer(LawyerFee);
        if (const Ref<NetworkProgression> progression = lawyer->Get<NetworkProgression>())
            progression->RewardServiceOnServer();
    }
    suspect.Tell("Защитник помог: игровой срок уменьшен на 25%. Повторное уменьшение по этому делу "
                 "недоступно.");
    return true;
}

void CriminalCase::Release()
{
    record.Set({});
    restoredCustody = false;
    wantedUntil = custodyUntil = 0;
    suspect.role.Set(CityRole::Citizen);
    RefreshCountdowns();
    suspect.Changed.Raise();
    suspect.TransferCivic(CivicLocations::Release);
    suspect.Tell(
        "Срок завершён. Вы свободны. Вещи возвращены; похищенные деньги изъяты при задержании.");
}

} // namespace Zolvan
