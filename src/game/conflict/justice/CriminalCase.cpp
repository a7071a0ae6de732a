/*
 * Keeps one suspect's criminal case on the server, from the first charge through arrest, booking
 * and sentence to release. The working copy, `kept`, holds its deadlines in steady time, so a
 * change of the wall clock does not alter a term; `record` is the same case in Unix time, and
 * `wanted` and `custody` are the seconds left. `Load` has to come before `Start`, which publishes
 * what was loaded. After that `Tick` drives expiry, release, the duty lawyer and returns to the
 * cell, and code that edits `kept` ends with `SaveTimers` to publish it.
 */
#include "game/conflict/justice/CriminalCase.h"

#include "engine/core/Guid.h"
#include "engine/scene/Objects.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/conflict/KremlinPeaceZone.h"
#include "game/conflict/justice/CivicLocations.h"
#include "game/conflict/roles/NetworkCityRole.h"
#include "game/conflict/roles/RoleAction.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/shared/StoredTime.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr int DutyLawyerDelaySeconds = 20;
/// Enough for the lawyer at work to finish, but not for another who takes over from them.
constexpr int DutyLawyerPatienceSeconds = 12;
/// Time for the detainee's client to load the prison before it is looked for again.
constexpr double ConfinementSeconds = 8;
/// Metres from the gate to what is parked there.
constexpr float ParkingReach = 60;

// A deadline that has passed, or one of zero, gives 0 rather than a negative count.
int SecondsLeft(int64_t until)
{
    return static_cast<int>(std::max<int64_t>(0, until - SteadySeconds()));
}

JusticeState Moved(JusticeState state, int64_t seconds)
{
    // Zero means that a time is not set, so it must stay zero; shifting it would invent a
    // deadline.
    for (int64_t* time :
         {&state.wantedUntil, &state.detainedUntil, &state.bookingUntil, &state.reviewAt})
        *time += *time > 0 ? seconds : 0;
    return state;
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

    // More time left than lies between the end of booking and the end of detention means booking
    // still runs. If those are 240 s apart, 250 s left is booking and 240 s is the sentence.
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
    kept = JusticeState::Valid(stored) ? stored : JusticeState();
    // A case with more time left than it can have is from before the clock was put back.
    const int term = JusticeState::BookingSeconds + JusticeState::Sentence(kept.charges);
    const int longest = kept.detainedUntil > 0 ? term : WantedSecondsFor(GameOffence::Bank);
    const int64_t left = std::max(kept.wantedUntil, kept.detainedUntil) - JusticeState::Now();
    // Turns Unix time into steady time and trims any excess. If the longest possible term is 600 s
    // and 900 s are left, every set time also moves 300 s back; a shorter remainder is not
    // stretched.
    kept = Moved(kept, std::min<int64_t>(0, longest - left) - ClockStep());
    restoredCustody = kept.detainedUntil > 0;
}

void CriminalCase::Start()
{
    RefreshCountdowns();
    record.Set(InUnixTime());
}

void CriminalCase::RefreshCountdowns()
{
    wanted.Set(SecondsLeft(kept.wantedUntil));
    custody.Set(SecondsLeft(kept.detainedUntil));
}

JusticeState CriminalCase::InUnixTime() const
{
    // Wanted time without a charge would make a record that cannot be loaded again.
    return kept.charges == 0 ? JusticeState() : Moved(kept, ClockStep());
}

void CriminalCase::Tick()
{
    // Once the wanted time runs out uncaught, the charges and the case number go with it, and the
    // next offence opens a new case.
    if (kept.detainedUntil == 0 && SecondsLeft(kept.wantedUntil) == 0)
        kept = {};
    RefreshCountdowns();
    // Differs after an edit of `kept`, but also when the wall clock has been adjusted, since the
    // same steady deadline then has another Unix time.
    if (record.Value() != InUnixTime())
        SaveTimers();
    if (kept.detainedUntil == 0)
        return;

    // A detention end is still set but the suspect no longer counts as detained, so the term is
    // over. `Release` clears that end, which keeps this from running again.
    if (!suspect.Detained())
        return Release();
    if (DutyLawyerDue())
        ReviewDefense(nullptr);
    // Restored custody leads to the cell even from inside the yard. Otherwise only leaving the
    // yard does, and no sooner than 8 s after the last transfer.
    if (nextConfinement.Ready() && (restoredCustody || !CivicLocations::InYard(suspect.Position())))
        SendToCell();
}

void CriminalCase::SaveTimers()
{
    // Countdowns and record are brought up to date first, so listeners to `Changed` read the new
    // values.
    RefreshCountdowns();
    record.Set(InUnixTime());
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
    // `pickedAt` is in Unix time. A time in the future is refused, as is one so old that no wanted
    // time would remain.
    if (!suspect.IsServer() || suspect.Detained() || pickedAt > now ||
        pickedAt <= now - wantedSeconds)
        return false;
    // The wanted time runs from the pick: reported 40 s later, it is 40 s shorter.
    Charge(GameOffence::Robbery, wantedSeconds - static_cast<int>(now - pickedAt));
    return true;
}

void CriminalCase::Charge(GameOffence offence, int wantedSeconds)
{
    if (kept.charges == 0)
        kept.caseId = Guid::New().ToCompactString();
    // Charges are bits, so repeating an offence adds nothing to them, though it can still extend
    // the wanted time.
    kept.charges |= static_cast<int32_t>(offence);
    RaiseWanted(wantedSeconds);
    suspect.CancelArmy();
}

void CriminalCase::RaiseWanted(int seconds)
{
    // Never shortens: with 300 s left, a new 120 s changes nothing.
    kept.wantedUntil = std::max(kept.wantedUntil, SteadySeconds() + seconds);
    SaveTimers();
}

bool CriminalCase::Arrest()
{
    if (!suspect.IsServer() || !suspect.CanBeArrested())
        return false;
    suspect.CancelOnServer();
    suspect.CancelArmy();
    suspect.DropLootOnServer();

    // What has been spent is forgiven.
    NetworkWallet& wallet = suspect.Require<NetworkWallet>();
    // Must precede the new `kept`, which drops `stolen`. With 500 stolen and 300 in the wallet,
    // 300 is taken.
    std::ignore = wallet.SpendOnServer(std::min(wallet.BalanceKopeks(), kept.stolen));

    const int64_t bookingUntil = SteadySeconds() + JusticeState::BookingSeconds;
    // Fields not named here fall back to their defaults, so the wanted time ends and a defence can
    // be requested for this detention.
    kept = {.caseId = kept.caseId,
            .charges = kept.charges,
            .detainedUntil = bookingUntil + JusticeState::Sentence(kept.charges),
            .bookingUntil = bookingUntil};
    SaveTimers();
    SendToCell();
    suspect.Tell("Вы в изоляторе. Нажмите «Моё дело · защита».");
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
    if (!suspect.IsServer() || !suspect.Detained() || kept.defenseUsed || kept.reviewAt > 0)
        return false;
    kept.reviewAt = SteadySeconds() + DutyLawyerDelaySeconds;
    SaveTimers();
    suspect.Tell(
        "Защита запрошена. Дежурный юрист поможет бесплатно, даже если адвокаты не в сети.");
    return true;
}

bool CriminalCase::DutyLawyerDue() const
{
    // The duty lawyer steps in 20 s after the request, or after 32 s while the suspect's action is
    // claimed.
    const int patience = suspect.action->Claimed() ? DutyLawyerPatienceSeconds : 0;
    return kept.reviewAt > 0 && SteadySeconds() >= kept.reviewAt + patience;
}

bool CriminalCase::MayDefend(const NetworkCityRole& lawyer) const
{
    // The lawyer must be close to the suspect and also in the legal quarter. The cell is about 63
    // m from the legal desk, within its 70 m.
    return &lawyer != &suspect && lawyer.Role() == CityRole::Lawyer && lawyer.CanAct() &&
           Distance(lawyer.Position(), suspect.Position()) <= SpecOf(CityRole::Lawyer).reach &&
           CivicLocations::InLegalQuarter(lawyer.Position());
}

bool CriminalCase::ReviewDefense(const Ref<NetworkCityRole>& lawyer)
{
    if (!suspect.IsServer() || !suspect.DefensePending() || (lawyer && !MayDefend(*lawyer)))
        return false;

    // A quarter of the whole sentence, not of what is left. For 240 s with 270 s to go, the cut of
    // 60 leaves 210. Booking is never shortened, and at least one second remains, so the release
    // itself is left to `Tick`.
    const int cut = std::max(1, JusticeState::Sentence(kept.charges) / 4);
    kept.detainedUntil =
        std::max({SteadySeconds() + 1, kept.bookingUntil, kept.detainedUntil - cut});
    kept.reviewAt = 0;
    kept.defenseUsed = true;
    SaveTimers();

    // An empty lawyer is the duty lawyer, who cuts the term just as much but is paid nothing.
    if (lawyer) {
        lawyer->Require<NetworkWallet>().CreditOnServer(JusticeState::LawyerFee);
        if (const Ref<NetworkProgression> progression = lawyer->Get<NetworkProgression>())
            progression->RewardServiceOnServer();
    }
    suspect.Tell("Защитник помог: игровой срок уменьшен на 25%. Повторное уменьшение по этому делу "
                 "недоступно.");
    return true;
}

void CriminalCase::Release()
{
    // Cleared before the transfer, so that the next `Tick` finds no detention and does not send
    // the suspect back to the cell.
    kept = {};
    restoredCustody = false;
    suspect.role.Set(CityRole::Citizen);
    SaveTimers();
    suspect.TransferCivic(CivicLocations::Release);
    // The city is far, and whoever was released before has ridden there.
    for (NetworkVehicle& vehicle : Objects::Each<NetworkVehicle>())
        if (Distance(vehicle.SpawnPosition(), CivicLocations::Release) < ParkingReach)
            vehicle.ReturnIfLeft();
    suspect.Tell(
        "Срок завершён. Вы свободны. Вещи возвращены; похищенные деньги изъяты при задержании.");
}

} // namespace Zolvan
