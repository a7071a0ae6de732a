#pragma once

#include "engine/core/Event.h"

#include <string>

namespace Zolvan {

/// What was decided when the executable was built.
struct BuildInfo {
    bool development = true;
    bool mayServe = true;
    std::string version = "0";
    std::string backendUrl = "http://127.0.0.1:7771";
    std::string gameHost = "127.0.0.1";
};

namespace Application {

const BuildInfo& Build();
void SetBuild(BuildInfo build);
inline bool IsDevelopmentBuild()
{
    return Build().development;
}

/// True unless the process was started with a window.
bool IsBatchMode();
void SetBatchMode(bool batch);

bool IsFocused();
void SetFocused(bool focused);

/// The process counts as focused from here on, whatever its window says.
void HoldFocus();
Event<bool>& FocusChanged();

/// The system has put the process in the background, or brought it back.
Event<bool>& PauseChanged();

/// Frames a second that the loop keeps to by sleeping; 0 for as many as it can.
int TargetFrameRate();
void SetTargetFrameRate(int framesPerSecond);

/// Asks to end the process after this frame. It ends with the first status that is not 0, if any.
void Quit(int status = 0);

/// Makes SIGINT, SIGTERM and, unless it is ignored, SIGHUP quit requests. When one has gone
/// unanswered for five seconds the process is stuck, and the next ends it on the spot.
void QuitOnSignals();

/// Raised for each request. A handler that sets the flag refuses it, and calls `Quit` again later.
Event<bool&>& QuitRequested();

/// Raised once, when a request has been granted and before the scenes are torn down.
Event<>& Quitting();

/// For the frame loop: puts a pending request to the handlers; true when it is granted.
bool ShouldQuit();
int ExitStatus();

} // namespace Application
} // namespace Zolvan
