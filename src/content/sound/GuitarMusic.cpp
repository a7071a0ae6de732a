/*
 * Synthesises a guitar loop by computing each sample from the time alone. `Playing` finds the
 * notes still sounding and adds up what `Pluck` returns for them, and the finished clip is made
 * once and then shared.
 */
#include "content/sound/GuitarMusic.h"

#include "content/sound/Synth.h"

namespace Zolvan {
namespace {

constexpr float NoteSeconds = 0.28f;
constexpr int NotesPerChord = 8;
/// Semitones above the A string: A minor, F, C and G.
constexpr int Chords[][4] = {{0, 7, 12, 15}, {-4, 8, 12, 15}, {3, 7, 10, 15}, {-2, 5, 10, 14}};
constexpr int Picking[NotesPerChord] = {0, 1, 2, 3, 2, 1, 3, 2};
constexpr int NoteCount = NotesPerChord * std::size(Chords);
constexpr int RingingNotes = 5;

/// The higher a partial, the sooner it dies.
float Pluck(int note, float time)
{
    // Note 9 is the second of the second chord: `Picking[1]` selects string 1, 8 semitones up, or
    // about 349 Hz.
    const int semitones = Chords[note / NotesPerChord][Picking[note % NotesPerChord]];
    const float hertz = 220 * std::exp2(static_cast<float>(semitones) / 12);
    float sound = 0;
    for (const float partial : {1.0f, 2.0f, 3.0f})
        sound += Synth::Sine(hertz * partial, time) *
                 Synth::Envelope(time, 0.004f, 0.35f / partial) / partial;
    return sound;
}

float Playing(float time)
{
    const int latest = Math::FloorToInt(time / NoteSeconds);
    float sound = 0;
    // Near time 0 this reaches negative notes, which `Wrap` maps to the end of the loop: -1
    // becomes 31. Their tails thus ring on across the seam. Their ages stay positive because the
    // unwrapped number is used for the time.
    for (int note = latest; note > latest - RingingNotes; --note)
        sound += Pluck(Math::Wrap(note, NoteCount), time - static_cast<float>(note) * NoteSeconds);
    return sound;
}

} // namespace

const std::shared_ptr<AudioClip>& GuitarMusic()
{
    static const auto clip = Synth::Loop("Guitar", NoteCount * NoteSeconds, 0.5f, Playing);
    return clip;
}

} // namespace Zolvan
