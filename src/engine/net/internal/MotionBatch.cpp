/*
 * Packs poses into a bit stream as whole-number differences and unpacks them again.
 * `Writer::Begin` puts the batch's time first, then each `Add` writes id, coarseness, age,
 * position and rotation, and `Reader::Next` takes them in that same order. Both sides keep the
 * previous entry as the reader can know it, already rounded, so their sums agree and rounding
 * errors do not pile up. A change to a field's order, width or rounding has to be made on both
 * sides.
 */
#include "engine/net/internal/MotionBatch.h"

#include "engine/net/NetworkTypes.h"

namespace Zolvan::MotionBatch {
namespace {

/// Nearer than this, nothing is lost. At each doubling of the distance the units double.
constexpr float FinestMetres = 4;
constexpr int Coarsest = 5;
/// Of a full turn, at the finest.
constexpr int TurnBits = 12;
constexpr int TimeBits = 16;

// How many bits each kind of number usually has. Neighbours stand at much the same height.
constexpr std::array UsualOffsetBits{8, 0, 8};
constexpr std::array UsualFirstBits{12, 0, 12};
constexpr int UsualAgeBits = 6;
constexpr int UsualTiltBits = 1;

// Below 4 m this gives 0, from 4 m 1, from 8 m 2, and from 64 m 5. At 10 m the quotient 2.5 is cut
// to 2, which is two bits wide. The cap comes before the cast, so a huge distance still fits.
int CoarsenessAt(float distance)
{
    const float doublings = std::min(distance / FinestMetres, float(1 << (Coarsest - 1)));
    return static_cast<int>(std::bit_width(static_cast<unsigned>(doublings)));
}

// Rounds to the nearest unit: at coarseness 3, 13 steps become (13 + 4) >> 3 = 2, which stand for
// 16.
int64_t Coarsened(int64_t steps, int coarseness)
{
    return (steps + (1 << coarseness) / 2) >> coarseness;
}

/// Milliseconds double too, once a unit of position is what a runner covers in four.
int AgeShift(int coarseness)
{
    return std::max(coarseness - 2, 0);
}

int UsualBits(const Entry& previous, int axis)
{
    return (previous.objectId < 0 ? UsualFirstBits : UsualOffsetBits)[axis];
}

float DegreesPerStep(int coarseness)
{
    return 360.0f / float(1 << (TurnBits - coarseness));
}

void WriteRotation(BitWriter& bits, Quat rotation, int coarseness)
{
    const auto steps = [unit = DegreesPerStep(coarseness)](float degrees) {
        return Math::RoundToInt(Math::DeltaAngle(0, degrees) / unit);
    };
    const Vec3 angles = rotation.EulerAngles();
    // A turn of -90 degrees is -1024 steps at the finest; its low 12 bits are 3072, which read
    // back as 270 degrees.
    bits.Bits(static_cast<uint32_t>(steps(angles.y)), TurnBits - coarseness);

    const bool tilted = steps(angles.x) != 0 || steps(angles.z) != 0;
    bits.Flag(tilted);
    if (tilted) {
        bits.Signed(steps(angles.x), UsualTiltBits);
        bits.Signed(steps(angles.z), UsualTiltBits);
    }
}

Quat ReadRotation(BitReader& bits, int coarseness)
{
    Vec3 steps{0, float(bits.Bits(TurnBits - coarseness)), 0};
    if (bits.Flag()) {
        steps.x = float(bits.Signed(UsualTiltBits));
        steps.z = float(bits.Signed(UsualTiltBits));
    }
    return Quat::Euler(steps * DegreesPerStep(coarseness));
}

} // namespace

void Writer::Begin(double now)
{
    bits.Clear();
    previous = {};
    lowMilliseconds = PoseSample::LowMilliseconds(now);
    bits.Bits(lowMilliseconds, TimeBits);
}

void Writer::Add(int objectId, const PoseSample& sample, float distance)
{
    Entry entry{objectId, CoarsenessAt(distance)};
    // The first entry follows id -1, so id 0 is written as 0. A repeated or lower id would give a
    // negative gap.
    bits.Unsigned(objectId - previous.objectId - 1, 0);
    bits.Signed(entry.coarseness - previous.coarseness, 0);

    // What the server drives was sampled just now. The others are rounded to older, or a sample
    // that follows at once would look late.
    const int shift = AgeShift(entry.coarseness);
    // The 16-bit difference survives the wrap of the milliseconds: a batch at 5 and a sample at
    // 65530 are 11 apart.
    const auto age =
        static_cast<int16_t>(lowMilliseconds - PoseSample::LowMilliseconds(sample.time));
    bits.Flag(age != 0);
    if (age != 0)
        bits.Signed((age + (1 << shift) - 1) >> shift, UsualAgeBits - shift);

    for (int axis = 0; axis < 3; ++axis) {
        const int64_t steps =
            Coarsened(PoseSample::PositionSteps(sample.pose.position[axis]), entry.coarseness);
        // The previous position is rounded anew, as the two entries may differ in coarseness.
        const int64_t offset = steps - Coarsened(previous.position[axis], entry.coarseness);
        bits.Signed(static_cast<int32_t>(offset), UsualBits(previous, axis));
        entry.position[axis] = steps << entry.coarseness;
    }
    WriteRotation(bits, sample.pose.rotation, entry.coarseness);
    previous = entry;
}

Reader::Reader(ByteSpan bytes, double now)
    : bits(bytes), now(now), lowMilliseconds(static_cast<uint16_t>(bits.Bits(TimeBits)))
{
}

std::optional<Reader::Motion> Reader::Next()
{
    // Sums in 64 bits cannot overflow before the range check below.
    const int64_t objectId = previous.objectId + int64_t{1} + bits.Unsigned(0);
    const int64_t coarseness = previous.coarseness + int64_t{bits.Signed(0)};
    if (objectId >= NoObjectId || coarseness < 0 || coarseness > Coarsest)
        return std::nullopt;
    Entry entry{static_cast<int>(objectId), static_cast<int>(coarseness)};

    const int shift = AgeShift(entry.coarseness);
    const int64_t age = bits.Flag() ? int64_t{bits.Signed(UsualAgeBits - shift)} << shift : 0;
    PoseSample sample{.time =
                          PoseSample::TimeNear(now, static_cast<uint16_t>(lowMilliseconds - age))};

    for (int axis = 0; axis < 3; ++axis) {
        const int64_t steps = Coarsened(previous.position[axis], entry.coarseness) +
                              bits.Signed(UsualBits(previous, axis));
        entry.position[axis] = steps << entry.coarseness;
        const std::optional<float> metres = PoseSample::Metres(entry.position[axis]);
        if (!metres)
            return std::nullopt;
        sample.pose.position[axis] = *metres;
    }
    sample.pose.rotation = ReadRotation(bits, entry.coarseness);
    previous = entry;
    // The reads above go unchecked until here, where an entry cut short is discarded.
    return bits.Failed() ? std::nullopt : std::optional(Motion{entry.objectId, sample});
}

} // namespace Zolvan::MotionBatch
