/*
 * Converts poses and times to the small integers of the wire and back. `Write` and `Read` mirror
 * each other field by field: a byte of flags, the low bits of the time, three position steps, then
 * the rotation parts y and w, with x and z only when the object leans. The position and time
 * conversions also serve `MotionBatch`, so a change of unit alters both formats.
 */
#include "engine/net/internal/PoseSample.h"

#include <algorithm>

namespace Zolvan {
namespace {

constexpr float StepsPerMetre = 512;
constexpr float StepsPerRotationUnit = 32767;
/// Far beyond any map, and well inside what the physics can take.
constexpr float FarthestMetres = 1'000'000;
/// How far ahead of ours the sender's idea of the shared clock may run.
constexpr double ClockLeadSeconds = 0.5;

enum Flag : uint8_t { Teleport = 1, Resting = 2, Upright = 4 };

int16_t RotationSteps(float part)
{
    return static_cast<int16_t>(Math::RoundToInt(Math::Clamp(part, -1, 1) * StepsPerRotationUnit));
}

} // namespace

// Clamping first keeps the product within an int: at most 1,000,000 * 512 = 512,000,000 steps
// either way.
int PoseSample::PositionSteps(float metres)
{
    return Math::RoundToInt(std::clamp(metres, -FarthestMetres, FarthestMetres) * StepsPerMetre);
}

std::optional<float> PoseSample::Metres(int64_t steps)
{
    const float metres = float(steps) / StepsPerMetre;
    return std::abs(metres) <= FarthestMetres ? std::optional(metres) : std::nullopt;
}

// The cast keeps the value modulo 65,536, so it repeats about every 65.5 seconds.
uint16_t PoseSample::LowMilliseconds(double seconds)
{
    return static_cast<uint16_t>(Math::ToInt64(std::round(seconds * 1000)));
}

// The signed 16-bit difference picks the nearest match, up to about 32.8 s either way. If our
// clock shows 65.530 s and 4 arrives, 4 - 65530 wraps to 10, so the time is 65.540 s.
double PoseSample::TimeNear(double now, uint16_t lowMilliseconds)
{
    const auto lead = static_cast<int16_t>(lowMilliseconds - LowMilliseconds(now));
    return std::min((std::round(now * 1000) + lead) / 1000, now + ClockLeadSeconds);
}

Pose PoseSample::Quantised(const Pose& pose)
{
    const auto place = [](float metres) { return float(PositionSteps(metres)) / StepsPerMetre; };
    const auto turn = [](float part) { return RotationSteps(part) / StepsPerRotationUnit; };
    const auto& [p, r] = pose;
    return {{place(p.x), place(p.y), place(p.z)}, {turn(r.x), turn(r.y), turn(r.z), turn(r.w)}};
}

void PoseSample::Write(WireWriter& writer) const
{
    const auto& [position, rotation] = pose;
    // Judged after rounding, so a lean too small to be written counts as none.
    const bool upright = RotationSteps(rotation.x) == 0 && RotationSteps(rotation.z) == 0;
    writer.Byte((teleport ? Teleport : 0) | (resting ? Resting : 0) | (upright ? Upright : 0));
    writer.Fixed16(LowMilliseconds(time));
    for (const float metres : {position.x, position.y, position.z})
        writer.Signed(PositionSteps(metres));

    const auto writePart = [&](float part) { writer.Fixed16(uint16_t(RotationSteps(part))); };
    writePart(rotation.y);
    writePart(rotation.w);
    if (!upright) {
        writePart(rotation.x);
        writePart(rotation.z);
    }
}

std::optional<PoseSample> PoseSample::Read(WireReader& reader, double now)
{
    PoseSample sample;
    const uint8_t flags = reader.Byte();
    sample.teleport = flags & Teleport;
    sample.resting = flags & Resting;
    sample.time = TimeNear(now, reader.Fixed16());

    auto& [position, rotation] = sample.pose;
    for (int axis = 0; axis < 3; ++axis) {
        // A failure is just noted here; the reads go on, and the last line turns it into nothing.
        const std::optional<float> metres = Metres(reader.Signed32());
        if (!metres)
            reader.Fail();
        position[axis] = metres.value_or(0);
    }

    const auto readPart = [&] { return int16_t(reader.Fixed16()) / StepsPerRotationUnit; };
    rotation.y = readPart();
    rotation.w = readPart();
    if (!(flags & Upright)) {
        rotation.x = readPart();
        rotation.z = readPart();
    }
    rotation = rotation.Normalized();
    return reader.Failed() ? std::nullopt : std::optional(sample);
}

} // namespace Zolvan
