#pragma once

#include "engine/net/internal/BitStream.h"
#include "engine/net/internal/PoseSample.h"

/// The samples of moving objects that one observer gets at one tick, which are most of a server's
/// traffic. Each is written as its difference from the one before, and the farther an object is
/// from the observer, the more coarsely: the error stays under half a pixel. A batch depends on no
/// other, so a lost one costs nothing more. Where an object comes to rest is sent apart, in full.
namespace Zolvan::MotionBatch {

/// An entry in the whole numbers that travel.
struct Entry {
    int objectId = -1;
    /// Each step doubles the units of position and rotation.
    int coarseness = 0;
    /// In the finest unit, whatever the coarseness.
    std::array<int64_t, 3> position{};
};

class Writer {
public:
    /// Starts a batch, for samples from about that time.
    void Begin(double now);
    /// In rising order of id. `distance` is from the observer, in metres.
    void Add(int objectId, const PoseSample& sample, float distance);

    bool Empty() const { return previous.objectId < 0; }
    ByteSpan Bytes() const { return bits.Bytes(); }

private:
    BitWriter bits;
    Entry previous;
    uint16_t lowMilliseconds = 0;
};

class Reader {
public:
    struct Motion {
        int objectId;
        PoseSample sample;
    };

    Reader(ByteSpan bytes, double now);

    /// Nothing at the end, and where the bytes are not a usable pose.
    std::optional<Motion> Next();

private:
    BitReader bits;
    Entry previous;
    double now;
    uint16_t lowMilliseconds;
};

} // namespace Zolvan::MotionBatch
