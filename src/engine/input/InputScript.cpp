/*
 * Translates text commands into steps, each holding the events of one frame and a pause to wait
 * after them. Lines reach Queue directly or from a followed file, which Advance reads before it
 * plays. Advance then posts at most one due step to Input per call, so a gesture spreads over as
 * many frames as it has steps.
 */
#include "engine/input/InputScript.h"

#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "engine/os/Window.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <optional>
#include <sstream>

namespace Zolvan {
namespace {

/// The last touch id, which a real hand is the least likely to be using.
constexpr int ScriptFinger = Input::MaximumTouches - 1;
constexpr int DragFrames = 10;

// clang-format off
constexpr std::string_view KeyNames[] = {
    "A", "B", "C", "D", "E", "F", "G", "H", "I", "J", "K", "L", "M",
    "N", "O", "P", "Q", "R", "S", "T", "U", "V", "W", "X", "Y", "Z",
    "0", "1", "2", "3", "4", "5", "6", "7", "8", "9",
    "F1", "F2", "F3", "F4", "F5", "F6", "F7", "F8", "F9", "F10", "F11", "F12",
    "Left", "Right", "Up", "Down", "Home", "End", "PageUp", "PageDown",
    "Space", "Enter", "KeypadEnter", "Escape", "Tab", "Backspace", "Delete",
    "LeftShift", "RightShift", "LeftControl", "RightControl", "LeftAlt", "RightAlt"};
// clang-format on
static_assert(std::size(KeyNames) == size_t(Key::Count));

// KeyNames runs in the order of Key, so the position found is the key itself: "C" is at index 2
// and "0" at 26, which is Digit0. Reordering one list means reordering the other.
std::optional<Key> ReadKey(std::istream& words)
{
    std::string name;
    words >> name;
    const auto found = std::ranges::find(KeyNames, name);
    if (found == std::end(KeyNames))
        return std::nullopt;
    return Key(found - std::begin(KeyNames));
}

// Scales fractions to pixels with the window size at queueing time: 0.5 0.25 in a 1920 by 1080
// window gives 960, 270. A missing or malformed number fails the stream, and so the command.
bool ReadPoint(std::istream& words, Vec2& pixels)
{
    words >> pixels.x >> pixels.y;
    pixels = pixels * Window::Size();
    return bool(words);
}

} // namespace

InputScript& InputScript::Shared()
{
    static InputScript script;
    return script;
}

bool InputScript::Queue(std::string_view command)
{
    std::istringstream words{std::string(command)};
    std::string verb;
    words >> verb;
    Vec2 from{0, 0};
    Vec2 to{0, 0};
    double amount = 0;
    std::string rest;

    // The verb is compared before anything is read, so only the matching branch consumes words. If
    // its arguments fail, no later verb matches and the chain ends in false.
    if (verb == "tap" && ReadPoint(words, from)) {
        // Began and Ended need separate frames: within one, Input would show the finger only as
        // Ended.
        steps.push_back({{Touch{ScriptFinger, TouchPhase::Began, from}}});
        steps.push_back({{Touch{ScriptFinger, TouchPhase::Ended, from}}});
    } else if (verb == "drag" && ReadPoint(words, from) && ReadPoint(words, to) &&
               words >> amount) {
        QueueDrag({{from, to}}, amount);
    } else if (verb == "drags" && words >> amount) {
        std::vector<Stroke> strokes;
        // Reads until the line runs out, at most ten strokes, since ids count down from
        // ScriptFinger, 9, to 0.
        while (strokes.size() <= ScriptFinger && ReadPoint(words, from) && ReadPoint(words, to))
            strokes.push_back({from, to});
        QueueDrag(strokes, amount);
    } else if (verb == "click" && ReadPoint(words, from)) {
        steps.push_back({{MouseButtonEvent{MouseButton::Left, true, from}}});
        steps.push_back({{MouseButtonEvent{MouseButton::Left, false, from}}});
    } else if (verb == "wheel" && ReadPoint(words, from) && words >> amount) {
        steps.push_back({{MouseMoveEvent{from, Vec2{0, 0}}, WheelEvent{Vec2{0, float(amount)}}}});
    } else if (const auto key = verb == "key" ? ReadKey(words) : std::nullopt) {
        // The duration is optional: without it amount stays 0 and the release goes out on the next
        // Advance.
        words >> amount;
        steps.push_back({{KeyEvent{*key, true}}, amount});
        steps.push_back({{KeyEvent{*key, false}}});
    } else if (verb == "text" && std::getline(words >> std::ws, rest)) {
        steps.push_back({{TextEvent{rest}}});
    } else if (verb == "wait" && words >> amount) {
        steps.push_back({{}, amount});
    } else {
        return false;
    }
    return true;
}

void InputScript::Follow(std::string path)
{
    followedPath = std::move(path);
}

void InputScript::Advance(double now)
{
    if (!followedPath.empty())
        ReadNewLines();
    // A pause counts from the moment its step was posted. For "key W 2" played at 10, resumeAt
    // becomes 12 and the release goes out in the first call at or after that.
    if (steps.empty() || now < resumeAt)
        return;
    for (InputEvent& event : steps.front().events)
        Input::Post(std::move(event));
    resumeAt = now + steps.front().pauseSeconds;
    steps.pop_front();
}

// Queues twelve steps: Began, ten moves and Ended. The finger count restarts for each step, so a
// stroke keeps its id throughout.
void InputScript::QueueDrag(const std::vector<Stroke>& strokes, double seconds)
{
    const auto queue = [&](TouchPhase phase, float progress) {
        int finger = ScriptFinger;
        Step& step = steps.emplace_back();
        for (const Stroke& stroke : strokes)
            step.events.push_back(Touch{finger--, phase, Lerp(stroke.from, stroke.to, progress)});
    };
    queue(TouchPhase::Began, 0);
    for (int frame = 1; frame <= DragFrames; ++frame)
        queue(TouchPhase::Moved, float(frame) / DragFrames);
    // The last step is now the final move, so the fingers rest on their targets before they lift.
    steps.back().pauseSeconds = seconds;
    queue(TouchPhase::Ended, 1);
}

void InputScript::ReadNewLines()
{
    // The file may appear only after the game has started.
    if (descriptor < 0)
        descriptor = open(followedPath.c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC);
    char buffer[1024];
    // Because of O_NONBLOCK an empty pipe gives -1 instead of stalling the frame, and the loop is
    // skipped. One call takes at most 1024 bytes; a line cut off there waits in unfinishedLine for
    // its newline.
    const ssize_t count = descriptor < 0 ? 0 : read(descriptor, buffer, sizeof buffer);
    for (ssize_t index = 0; index < count; ++index) {
        if (buffer[index] != '\n') {
            unfinishedLine += buffer[index];
            continue;
        }
        // The line stays out of the log: a mistyped "text" command may hold a password.
        if (!unfinishedLine.empty() && !Queue(unfinishedLine))
            Log::Warning("A line of {} is not an input command", followedPath);
        unfinishedLine.clear();
    }
}

} // namespace Zolvan
