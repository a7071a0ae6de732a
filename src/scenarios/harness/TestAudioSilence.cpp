/*
 * Keeps a marked test process mute for its whole life. Initialize silences the listener at once,
 * then leaves a component on an object that outlives scenes. That component repeats the listener
 * settings in each late update and mutes the sources themselves every quarter of a second.
 */
#include "scenarios/harness/TestAudioSilence.h"

#include "engine/audio/AudioListener.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/CommandLine.h"
#include "engine/core/Environment.h"
#include "engine/core/Log.h"
#include "engine/scene/Objects.h"

namespace Zolvan {
namespace {

constexpr double SweepSeconds = 0.25;

bool MarksTestRun(std::string_view argument)
{
    // "-zolvan-joining-smoke" matches, while "-zolvan-alpha-load" does not by itself.
    return argument == "-noaudio" || argument == "-runTests" ||
           (argument.starts_with("-zolvan-") && argument.find("smoke") != argument.npos);
}

} // namespace

void TestAudioSilence::Initialize()
{
    if (Environment::Get("ZOLVAN_MUTE_TESTS") != "1" &&
        std::ranges::none_of(CommandLine::Arguments(), MarksTestRun))
        return;
    Silence();
    SceneObject& object = SceneObject::Create("SilentTestSession");
    object.OutliveScenes();
    object.Add<TestAudioSilence>();
    Log::Info("ZOLVAN_TEST_AUDIO_SILENT");
}

bool TestAudioSilence::Active()
{
    return bool(Objects::FindFirst<TestAudioSilence>());
}

void TestAudioSilence::Silence()
{
    AudioListener::volume = 0;
    AudioListener::paused = true;
}

void TestAudioSilence::OnLate()
{
    Silence();
    if (Clock::Unscaled() < next)
        return;
    next = Clock::Unscaled() + SweepSeconds;
    // Inactive sources are included, so one that is enabled between two sweeps is already mute.
    for (AudioSource& source : Objects::Each<AudioSource>(Inactive::Include))
        source.mute = true;
}

} // namespace Zolvan
