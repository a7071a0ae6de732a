#pragma once

#include "engine/input/InputEvent.h"

#include <deque>
#include <string>
#include <string_view>
#include <vector>

namespace Zolvan {

/// Plays taps, drags and keys into `Input` as if a user made them, one command after another.
///
///     tap X Y                      a finger; X and Y are fractions of the screen from bottom left
///     drag X1 Y1 X2 Y2 SECONDS     a finger that moves for ten frames, then rests for SECONDS
///     drags SECONDS X1 Y1 X2 Y2 ...  several fingers at once, four numbers for each
///     click X Y                    the left mouse button
///     wheel X Y NOTCHES
///     key NAME [SECONDS]           holds a key: W, 3, F3, Space, Enter, Escape, Tab, Left, ...
///     text WORDS                   types the rest of the line
///     wait SECONDS
///
/// A development build follows the file or pipe named by ZOLVAN_INPUT_FILE, a command a line.
class InputScript {
public:
    /// The script that the frame loop plays.
    static InputScript& Shared();

    /// False, and nothing queued, for a line that is not a command.
    bool Queue(std::string_view command);
    bool Idle() const { return steps.empty(); }

    /// Starts reading commands from a file as it grows, or from a pipe.
    void Follow(std::string path);
    /// Posts the next step when it is due. Called once a frame, before `Input::BeginFrame`.
    void Advance(double now);

private:
    /// The events of one frame.
    struct Step {
        std::vector<InputEvent> events;
        double pauseSeconds = 0;
    };

    struct Stroke {
        Vec2 from;
        Vec2 to;
    };

    void QueueDrag(const std::vector<Stroke>& strokes, double seconds);
    void ReadNewLines();

    std::deque<Step> steps;
    double resumeAt = 0;
    std::string followedPath;
    int descriptor = -1;
    std::string unfinishedLine;
};

} // namespace Zolvan
