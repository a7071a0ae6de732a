/*
 * Keeps SDL's window, its OpenGL ES context and the size in pixels as state of this file. Open
 * creates them in turn and subscribes PollEvents to the input phase of the frame; an event goes
 * first to Handle, which updates the application and the size, and then to the handler set from
 * outside. Present swaps the buffers and, on Wayland, counts frames until the desktop asks for
 * another, from which IsHidden tells that nobody sees the window. Close takes down whichever of
 * subscription, context and window exist, so Fail can call it at any step of Open.
 */
#include "engine/os/Window.h"

#include "engine/core/Application.h"
#include "engine/scene/FrameLoop.h"

#include <SDL.h>
#include <SDL_syswm.h>
#include <fmt/format.h>
#include <optional>
#include <stdexcept>
#include <wayland-client-protocol.h>

namespace Zolvan::Window {
namespace {

constexpr int SmallestWidth = 640;
constexpr int SmallestHeight = 360;

SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
/// Null except on a Wayland desktop. That asks for another frame once it has shown one, and so
/// never for a window that nobody sees.
wl_surface* surface = nullptr;
// Raised by Present and set back to 0 by the desktop's answer; it stays 0 without a Wayland
// surface.
int framesSinceAsked = 0;
Vec2 size{1280, 720};
std::function<void(const SDL_Event&)> eventHandler;
std::optional<Tracked> polling;

[[noreturn]] void Fail(std::string_view what)
{
    // Composed before Close, whose calls into SDL may change the error text.
    const std::string message = fmt::format("{}: {}", what, SDL_GetError());
    Close();
    throw std::runtime_error(message);
}

/// SDL falls back to drivers that show nothing. They are fine only when asked for.
bool FellBackToNoDisplay()
{
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    // SDL_GetHint also looks at the environment, so a driver named in SDL_VIDEODRIVER counts as
    // asked for.
    return (driver == "offscreen" || driver == "dummy") && !SDL_GetHint(SDL_HINT_VIDEODRIVER);
}

wl_surface* WaylandSurface()
{
    SDL_SysWMinfo system;
    // SDL fills in the structure only if it carries the version that the program was compiled
    // with.
    SDL_VERSION(&system.version);
    const bool wayland =
        SDL_GetWindowWMInfo(window, &system) && system.subsystem == SDL_SYSWM_WAYLAND;
    return wayland ? system.info.wl.surface : nullptr;
}

void AwaitRequest()
{
    // Static because Wayland keeps just the pointer, and the answer comes after this function has
    // returned.
    static constexpr wl_callback_listener Asked{[](void*, wl_callback* request, uint32_t) {
        wl_callback_destroy(request);
        framesSinceAsked = 0;
    }};
    wl_callback_add_listener(wl_surface_frame(surface), &Asked, nullptr);
}

void ReadSize()
{
    int width = 0;
    int height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    // At least 1 each way, so that dividing by the size stays finite.
    size = {std::max(width, 1), std::max(height, 1)};
}

void Handle(const SDL_Event& event)
{
    if (event.type == SDL_QUIT)
        Application::Quit();
    else if (event.type == SDL_APP_WILLENTERBACKGROUND || event.type == SDL_APP_DIDENTERFOREGROUND)
        Application::PauseChanged().Raise(event.type == SDL_APP_WILLENTERBACKGROUND);
    else if (event.type != SDL_WINDOWEVENT)
        return;
    else if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED)
        ReadSize();
    else if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED)
        Application::SetFocused(true);
    else if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
        Application::SetFocused(false);
}

void PollEvents()
{
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        // Goes first, so that the outside handler already finds the new size.
        Handle(event);
        if (eventHandler)
            eventHandler(event);
    }
}

} // namespace

void Open(const std::string& title, int width, int height)
{
    // SDL would otherwise turn SIGINT and SIGTERM into quit events.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        Fail("No display");
    if (FellBackToNoDisplay()) {
        // Fail appends SDL's error text, so the advice is placed there.
        SDL_SetError("use --headless, or set SDL_VIDEODRIVER=offscreen");
        Fail("No display");
    }

    // The attributes must be set before the window and the context are created, or they have no
    // effect on them.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    for (const SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
        SDL_GL_SetAttribute(channel, 8);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);

    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width,
                              height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window)
        Fail("Cannot open a window");
    context = SDL_GL_CreateContext(window);
    if (!context)
        Fail("No OpenGL ES 3.0");
    surface = WaylandSurface();
    framesSinceAsked = 0;

    // A window asked for below the limits keeps its own size as the minimum: a width of 320 gives
    // min(320, 640) = 320.
    SDL_SetWindowMinimumSize(window, std::min(width, SmallestWidth),
                             std::min(height, SmallestHeight));
    // On a dense display the drawable has more pixels than the width and height that were asked
    // for.
    ReadSize();
    FrameLoop::On(FramePhase::Input).Subscribe(polling.emplace(), PollEvents);
}

void Close()
{
    polling.reset();
    // The context goes before the window that it was made for.
    if (context)
        SDL_GL_DeleteContext(std::exchange(context, nullptr));
    if (window)
        SDL_DestroyWindow(std::exchange(window, nullptr));
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool IsOpen()
{
    return context != nullptr;
}

// Present lifts the count from 0 to 1 as it asks. An answer brings it back to 0; if the next
// Present comes first, the count is 2 and the window passes for hidden.
bool IsHidden()
{
    // One frame is drawn while the desktop is still busy with the last.
    return framesSinceAsked > 1 ||
           (window && (SDL_GetWindowFlags(window) & SDL_WINDOW_MINIMIZED) != 0);
}

Vec2 Size()
{
    return size;
}

void Resize(int width, int height)
{
    // Stands as it is without a window; with one, ReadSize replaces it by what the drawable really
    // got.
    size = {width, height};
    if (!window)
        return;
    SDL_SetWindowSize(window, width, height);
    ReadSize();
}

float PixelScale()
{
    int width = 0;
    if (window)
        SDL_GetWindowSize(window, &width, nullptr);
    // A window 1280 units wide with 2560 pixels gives 2.
    return width > 0 ? size.x / width : 1;
}

void SetEventHandler(std::function<void(const SDL_Event&)> handler)
{
    eventHandler = std::move(handler);
}

void SetVerticalSync(bool enabled)
{
    // A Wayland desktop always keeps to its display's rate. Until SDL is told to wait for it, the
    // driver does, and without end while the window is hidden. SDL gives up after a few frames.
    const int interval = enabled || surface;
    if (SDL_GL_GetSwapInterval() != interval)
        SDL_GL_SetSwapInterval(interval);
}

void Present()
{
    // The request takes effect with the surface's next commit, which the swap makes, so it has to
    // come first. Asking only at a count of 0 keeps a single request pending.
    if (surface && framesSinceAsked++ == 0)
        AwaitRequest();
    SDL_GL_SwapWindow(window);
}

} // namespace Zolvan::Window
