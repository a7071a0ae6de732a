#pragma once

#include "engine/core/Pose.h"
#include "engine/net/WireReader.h"

#include <optional>

namespace Zolvan {

/// Where the driving peer had an object at one moment of the shared clock.
struct PoseSample {
    Pose pose;
    double time = 0;
    bool teleport = false; ///< Not to be glided to.
    bool resting = false;  ///< Nothing follows until the object moves again.

    /// The pose as it comes off the wire: in steps of 2 mm and about a hundredth of a degree.
    static Pose Quantised(const Pose& pose);

    /// 10 to 24 bytes. Only the low 16 bits of the milliseconds travel.
    void Write(WireWriter& writer) const;
    /// `now` supplies the rest of the time. Nothing when the bytes are not a usable pose.
    static std::optional<PoseSample> Read(WireReader& reader, double now);

    // The units of the wire, and the ways back.
    static int PositionSteps(float metres);
    /// Nothing for a place beyond any map.
    static std::optional<float> Metres(int64_t steps);
    static uint16_t LowMilliseconds(double seconds);
    static double TimeNear(double now, uint16_t lowMilliseconds);
};

} // namespace Zolvan
