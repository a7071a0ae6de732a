/*
 * Builds the bytes of an input, one move after another. A header of three bytes comes first, and
 * each move is then its number followed by plain operands or by a length byte and a payload. Names
 * of calls and places become indices of the given arena while the script is built, so a file fits
 * a world with the same lists.
 */
#include "hostile/Script.h"

#include "engine/core/Files.h"
#include "hostile/Means.h"
#include "hostile/Verdict.h"

namespace Zolvan::Hostile {

using Move = Attack::Move;

Script::Script(const Arena& arena, uint8_t means, uint8_t day) : arena(arena)
{
    // The day goes first, though the parameters come the other way round.
    bytes.Byte(day);
    bytes.Byte(means);
    bytes.Byte(Armed);
}

Script& Script::Add(Move move, std::initializer_list<size_t> operands)
{
    bytes.Byte(uint8_t(move));
    for (const size_t operand : operands)
        bytes.Byte(uint8_t(operand));
    return *this;
}

Script& Script::GoTo(Vec3 place)
{
    const std::vector<Vec3>& landmarks = arena.Landmarks();
    const auto nearest =
        std::ranges::min_element(landmarks, {}, [&](Vec3 each) { return Distance(each, place); });
    return Add(Move::GoTo, {size_t(nearest - landmarks.begin())});
}

Script& Script::SendPose(const PoseSample& sample)
{
    WireWriter encoded;
    sample.Write(encoded);
    return Add(Move::Pose).Append(encoded);
}

Script& Script::Wait(double seconds)
{
    // The operand is a power of two of the frame length: five frames' worth gives a logarithm of
    // 2.32, hence 3, hence eight frames. The time must exceed half a frame, or the exponent would
    // be negative.
    return Add(Move::Wait, {size_t(std::ceil(std::log2(seconds / Arena::FrameSeconds)))});
}

Script& Script::Use(size_t rank)
{
    return Add(Move::CallAbout, {KindNamed("PlayerInteractor#0"), rank})
        .Add(Move::CallAbout, {KindNamed("NetworkCityRole#1"), rank});
}

Script& Script::SendCommands(const RawPeer::Commands& commands, uint8_t power, uint8_t countdownAt)
{
    Add(Move::Commands).Append(commands.bytes);
    bytes.Byte(power);
    bytes.Byte(countdownAt);
    return *this;
}

void Script::Save(const std::filesystem::path& path) const
{
    if (!Files::Replace(path, std::string(bytes.Bytes().begin(), bytes.Bytes().end())))
        Fault("cannot write " + path.string());
}

Script& Script::Append(const WireWriter& more)
{
    // The length has one byte, so a payload may hold 255 bytes at most.
    bytes.Byte(uint8_t(more.Size()));
    bytes.Raw(more.Bytes());
    return *this;
}

size_t Script::KindNamed(std::string_view name) const
{
    for (size_t kind = 0; kind < arena.Calls().Count(); ++kind) {
        if (arena.Calls().Name(kind) == name)
            return kind;
    }
    Fault(fmt::format("there is no call {}", name));
}

} // namespace Zolvan::Hostile
