#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <optional>
#include <string>

namespace Zolvan {

/// The bits of `JusticeState::charges`.
enum class GameOffence : uint8_t { None = 0, Robbery = 1, Bank = 2, Assault = 4 };

/// A player's one criminal case, saved with the character. Times are Unix seconds, so they run on
/// while the player is away; 0 is "not".
struct JusticeState {
    static constexpr int BookingSeconds = 30;
    static constexpr int64_t LawyerFee = 20'000; ///< Kopeks.

    /// 32 hex digits. Absent, or empty when it was stored, without charges.
    std::optional<std::string> caseId;
    int32_t charges = 0;
    int64_t wantedUntil = 0;
    int64_t detainedUntil = 0; ///< The end of booking and sentence.
    int64_t bookingUntil = 0;
    int64_t reviewAt = 0; ///< When the duty lawyer takes up a requested defence.
    int64_t stolen = 0;   ///< Kopeks, taken back at an arrest.
    bool defenseUsed = false;

    static int64_t Now();
    /// Seconds.
    static int Sentence(int charges);
    static std::string Reasons(int charges);
    /// Whether a stored record may be loaded.
    static bool Valid(const JusticeState& stored);

    bool Has(GameOffence offence) const { return charges & static_cast<int32_t>(offence); }
    bool operator==(const JusticeState&) const = default;
};
BOOST_DESCRIBE_STRUCT(JusticeState, (),
                      (caseId, charges, wantedUntil, detainedUntil, bookingUntil, reviewAt, stolen,
                       defenseUsed))

} // namespace Zolvan
