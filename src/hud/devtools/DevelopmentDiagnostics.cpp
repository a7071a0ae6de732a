/*
 * Builds an overlay under the connection screen's SafeArea and keeps it current from OnFrame. That
 * method adds the frame time to a window of samples, follows touches and, about every quarter
 * second, refreshes the texts and may write a log line. Install must set the menu and network
 * before Build, which hooks into both; without a network the readouts show a stopped connection.
 * Touch contacts live in the static DevelopmentTouchState, while the recording flag and timers
 * belong to the overlay. Losing focus or pausing drops the contacts, the frame samples and the
 * round trip time.
 */
#include "hud/devtools/DevelopmentDiagnostics.h"

#include "engine/core/Application.h"
#include "engine/core/DateTime.h"
#include "engine/core/Log.h"
#include "engine/core/Memory.h"
#include "engine/core/Text.h"
#include "engine/input/Input.h"
#include "engine/net/NetworkManager.h"
#include "engine/os/Device.h"
#include "engine/os/Window.h"
#include "engine/render/Graphics.h"
#include "engine/render/RenderQuality.h"
#include "engine/scene/Objects.h"
#include "game/characters/input/DevelopmentTouchProbe.h"
#include "game/characters/vehicles/NetworkVehicle.h"
#include "game/characters/vehicles/VehicleSeat.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/SafeAreaPanel.h"
#include "game/shared/UiKit.h"
#include "game/world/streaming/WorldChunkManifest.h"
#include "game/world/streaming/WorldChunkStreamer.h"
#include "hud/views/InventoryView.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

constexpr double TextSeconds = 0.25;
constexpr double LogSeconds = 1;
constexpr double BytesPerMebibyte = 1 << 20;
constexpr float CarReturnMetres = 8;
constexpr Vec2 IndicatorSize{300, 66};
constexpr Vec2 IndicatorLift{0, 80};
// Indexed by a contact's Role, so the order has to follow that enumeration.
constexpr std::string_view PurposeNames[] = {"Joystick", "Look", "Interaction", "UI"};

UiButton& ToolButton(UiKit::Node parent, std::string name, std::string caption, Vec2 position,
                     Vec2 size, std::function<void()> action)
{
    UiButton& button = UiKit::Button(parent, std::move(caption), position, size, std::move(action));
    button.Object().SetName(std::move(name));
    button.Caption().Object().SetName("Caption");
    return button;
}

UiText& Readout(UiKit::Node parent, std::string name, Vec2 position, Vec2 size, float fontSize)
{
    UiText& label = UiKit::Label(parent, {}, position, size, fontSize);
    label.Object().SetName(std::move(name));
    label.style.alignment = TextAlignment::UpperLeft;
    label.style.truncate = true;
    label.bestFitMinimum = fontSize / 2;
    return label;
}

/// "2026-03-01T09:15:02.1234567Z".
std::string PreciseUtc()
{
    const double now = Clock::Utc();
    std::string text = DateTime::FromUnix(int64_t(now)).IsoText();
    // The seven digits go in front of the closing Z, padded with zeros: a fraction of 0.0625 s
    // gives 625000 and is written as .0625000.
    return text.insert(text.size() - 1, fmt::format(".{:07}", int((now - std::floor(now)) * 1e7)));
}

/// Fingers move and lift without the control under them hearing of it.
void FollowTouches()
{
    // Only touches whose id already has an active slot are handled. Role and source are carried
    // over from that slot, so a move changes the position alone.
    for (const Touch& touch : Input::Touches()) {
        for (int slot = 0; slot < DevelopmentTouchState::Capacity; ++slot) {
            const auto contact = DevelopmentTouchState::Get(slot);
            if (!contact.Active || contact.Id != touch.id)
                continue;
            if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled)
                DevelopmentTouchState::Release(contact.Id, contact.Source);
            else
                DevelopmentTouchState::Record(contact.Id, touch.position, contact.Role,
                                              contact.Source);
        }
    }
}

void ReturnNearestCar()
{
    const auto player = WorldChunkStreamer::ActiveOwner();
    if (!player)
        return;
    Ref<NetworkVehicle> nearest;
    // The limit doubles as the best distance so far, so one strict comparison does both jobs: cars
    // at 9, 7 and 5 m yield the one at 5, and a car at exactly 8 m is out of reach.
    float nearestMetres = CarReturnMetres;
    for (NetworkVehicle& vehicle : Objects::Each<NetworkVehicle>()) {
        if (const float metres = Distance(vehicle.Position(), player->Position());
            metres < nearestMetres) {
            nearest = vehicle;
            nearestMetres = metres;
        }
    }
    if (nearest)
        nearest->RequestDevelopmentReset();
}

} // namespace

void DevelopmentDiagnostics::Install()
{
    // Inactive objects count in this search and in Instance, so a hidden screen is found and a
    // second call adds no second overlay.
    const auto screen = Objects::FindFirst<NetworkConnectionUI>(Inactive::Include);
    if (Instance() || !screen)
        return;
    const auto canvas = screen->Object().GetInParents<UiCanvas>();
    const auto safeArea =
        canvas ? canvas->Object().GetInChildren<SafeAreaPanel>(Inactive::Include) : nullptr;
    if (!safeArea)
        return Log::Error("Zolvan: diagnostics require the shared connection SafeArea.");

    auto& overlay =
        UiKit::Cover(safeArea, "DevelopmentDiagnostics").Object().Add<DevelopmentDiagnostics>();
    overlay.menu = screen;
    overlay.network = NetworkManager::Active();
    overlay.Build();
}

Ref<DevelopmentDiagnostics> DevelopmentDiagnostics::Instance()
{
    return Objects::FindFirst<DevelopmentDiagnostics>(Inactive::Include);
}

void DevelopmentDiagnostics::OpenFromGameMenu()
{
    if (const auto overlay = Instance())
        overlay->TogglePanel();
}

void DevelopmentDiagnostics::CloseForModal()
{
    if (const auto overlay = Instance())
        overlay->ClosePanel();
}

// Static, so the rate can be set before an overlay exists. The samples are dropped so that the
// average does not mix frames from the old and the new target.
bool DevelopmentDiagnostics::SetTarget(int framesPerSecond)
{
    if (framesPerSecond != 30 && framesPerSecond != 60)
        return false;
    RenderQuality::Current().verticalSync = false;
    Application::SetTargetFrameRate(framesPerSecond);
    if (const auto overlay = Instance())
        overlay->frames.Reset();
    return true;
}

void DevelopmentDiagnostics::SetPanel(bool shown)
{
    if (panel)
        panel->SetActive(shown);
}

bool DevelopmentDiagnostics::PanelVisible() const
{
    return panel && panel->ActiveSelf();
}

void DevelopmentDiagnostics::TogglePanel()
{
    if (PanelVisible())
        return ClosePanel();
    // The backpacks and the menu's panel are closed first. Opening the menu in turn closes this
    // panel through PanelOpened, so the two give way to each other.
    for (InventoryView& backpack : Objects::Each<InventoryView>())
        backpack.Close();
    menu->ClosePanel();
    SetPanel(true);
    // A due time of zero makes the next OnFrame refresh the texts, which RefreshText skips while
    // the panel is hidden. Otherwise stale ones could show for up to a quarter second.
    nextText = 0;
}

// Turning it on, even when it is on already, begins a new numbered segment with an empty frame
// window, and the first sample falls due a second later. Turning it off only clears the flag.
void DevelopmentDiagnostics::SetRecording(bool on)
{
    recording = on;
    if (!on)
        return;
    frames.Reset();
    nextLog = Clock::Real() + LogSeconds;
    Log::Info("ZOLVAN_BASELINE_START segment={} utc={} model={} cpu={} ramMB={} graphics={}",
              ++segment, PreciseUtc(), Device::Model(), Device::Processor(),
              Device::MemoryMegabytes(), Graphics());
    // These eleven columns have to match the values in LogSample in number and order.
    Log::Info("ZOLVAN_BASELINE_HEADER segment,time_s,target,current_fps,window_fps,window_ms,"
              "heap_allocated_bytes,heap_reserved_bytes,rtt_ms,client,server");
}

std::string DevelopmentDiagnostics::Graphics()
{
    // The namespace must be spelled out, because inside the class the plain name means this
    // method.
    return Zolvan::Graphics::InterfaceName();
}

void DevelopmentDiagnostics::OnFrame()
{
    if (Input::Pressed(Key::F3))
        TogglePanel();
    frames.Add(Clock::UnscaledDelta());
    // Without this the last round trip time would outlive its connection on the panel and in the
    // log.
    if (!network || !network->Client().Started())
        roundTripMilliseconds.reset();
    if (DevelopmentTouchState::Enabled())
        FollowTouches();

    const double now = Clock::Real();
    if (now < nextText)
        return;
    nextText = now + TextSeconds;
    RefreshText();
    // Sampling happens only on a text refresh, so a line comes at the first refresh a second or
    // more after the last. With frames of 0.4 s the refreshes fall at 0.4, 0.8 and 1.2 s, and the
    // line is written at 1.2.
    if (recording && now >= nextLog) {
        nextLog = now + LogSeconds;
        LogSample();
    }
}

void DevelopmentDiagnostics::OnFocusChanged(bool focused)
{
    if (!focused)
        ResetTransientState();
}

void DevelopmentDiagnostics::OnPauseChanged(bool paused)
{
    if (paused)
        ResetTransientState();
}

void DevelopmentDiagnostics::OnDestroyed()
{
    // The touch state is static and would stay enabled after the overlay is gone.
    DevelopmentTouchState::SetEnabled(false);
}

void DevelopmentDiagnostics::Build()
{
    ToolButton(*this, "DiagnosticsButton", "Диагностика", {}, {}, [this] { TogglePanel(); })
        .Frame()
        .Place({122, -42}, {205, 58}, Anchor::TopLeft);

    constexpr Vec2 ButtonSize{205, 70};
    panel = UiKit::Card(*this, "DiagnosticsPanel", {0, 210}, {940, 340}, Anchor::Bottom).Object();
    metrics = Readout(panel, "Metrics", {0, 35}, {900, 235}, 24);
    ToolButton(panel, "Fps30", "30 FPS", {-345, -125}, ButtonSize, [] { SetTarget(30); });
    ToolButton(panel, "Fps60", "60 FPS", {-115, -125}, ButtonSize, [] { SetTarget(60); });
    // The click only flips the shared state; the caption follows at the next RefreshText.
    touchToggle = ToolButton(panel, "Touches", "Касания: выкл", {115, -125}, ButtonSize, [] {
        DevelopmentTouchState::SetEnabled(!DevelopmentTouchState::Enabled());
    });
    recordToggle = ToolButton(panel, "Record", "Запись: выкл", {345, -125}, ButtonSize,
                              [this] { SetRecording(!recording); });
    BuildWorldTools();
    // The panel starts hidden. The touch labels made below hang on the overlay itself, so they can
    // be seen with the panel closed.
    ClosePanel();

    for (size_t slot = 0; slot < contacts.size(); ++slot) {
        contacts[slot] = UiKit::Outlined(UiKit::Label(*this, {}, {}, IndicatorSize, 23));
        contacts[slot]->Object().SetName(fmt::format("TouchIndicator{}", slot));
        contacts[slot]->color = Color::Hex(0xffeb04);
    }
    RefreshTouchIndicators();

    DevelopmentTouchProbe::Install(menu->Object());
    DevelopmentTouchProbe::Install(Object());
    menu->PanelOpened.Subscribe(*this, &DevelopmentDiagnostics::ClosePanel);
    if (network)
        network->Client().RoundTripTimeUpdated.Subscribe(
            *this, [this](int milliseconds) { roundTripMilliseconds = milliseconds; });
}

void DevelopmentDiagnostics::BuildWorldTools()
{
    worldTools.push_back(UiKit::Card(panel, "ChunkBackground", {0, 330}, {940, 300}).Object());
    chunks = Readout(panel, "ChunkStatus", {0, 290}, {900, 200}, 21);
    worldTools.push_back(chunks->Object());
    worldTools.push_back(
        ToolButton(panel, "ChunkTeleport", "Следующий chunk", {-185, 435}, {500, 65}, [this] {
            TeleportToNextChunk();
        }).Object());
    worldTools.push_back(ToolButton(panel, "VehicleResetNearby", "Вернуть автомобиль", {275, 435},
                                    {350, 65}, ReturnNearestCar)
                             .Object());
    RefreshWorldTools();
}

// Touches held at this moment may never report their end, and a long gap before the next frame
// would distort the average. The round trip time reads N/A until the client reports a new one.
void DevelopmentDiagnostics::ResetTransientState()
{
    DevelopmentTouchState::Clear();
    frames.Reset();
    roundTripMilliseconds.reset();
    RefreshTouchIndicators();
}

void DevelopmentDiagnostics::RefreshText()
{
    ++textUpdates;
    // The indicators come before the visibility check because they are also shown with the panel
    // closed; textUpdates counts those passes too.
    RefreshTouchIndicators();
    if (!PanelVisible())
        return;
    metrics->text = MetricsText();
    touchToggle->SetCaption(DevelopmentTouchState::Enabled() ? "Касания: вкл" : "Касания: выкл");
    recordToggle->SetCaption(recording ? "Запись: вкл" : "Запись: выкл");
    RefreshWorldTools();
}

std::string DevelopmentDiagnostics::MetricsText() const
{
    const Rect safe = SafeAreaPanel::EffectiveArea();
    // A missing network counts as stopped on both sides. The loopback mark after the round trip
    // time depends on the server's state alone.
    const auto client = network ? network->Transport().ClientState() : ConnectionState::Stopped;
    const auto server = network ? network->Transport().ServerState() : ConnectionState::Stopped;
    return fmt::format("FPS {:.1f}  | avg(300 frames) {:.1f}  | frame avg {:.2f} ms\n"
                       "Heap alloc {:.1f} MB / reserved {:.1f} MB\n"
                       "Target {} FPS  | {} × {}  | {}\n"
                       "Safe Area px: ({}, {}) {} × {}\n"
                       "Client {}  | Server {}\n"
                       "Network RTT {}{}\n"
                       "Heap memory ≠ Android process RAM; RTT includes ticks",
                       frames.CurrentFps(), frames.Fps(), frames.Milliseconds(),
                       double(Memory::AllocatedBytes()) / BytesPerMebibyte,
                       double(Memory::ReservedBytes()) / BytesPerMebibyte,
                       Application::TargetFrameRate(), Window::Size().x, Window::Size().y,
                       Graphics(), safe.x, safe.y, safe.width, safe.height, ToString(client),
                       ToString(server),
                       roundTripMilliseconds ? fmt::format("{} ms", *roundTripMilliseconds) : "N/A",
                       server == ConnectionState::Started ? " (Host / loopback)" : "");
}

void DevelopmentDiagnostics::RefreshWorldTools()
{
    const auto streamer = WorldChunkStreamer::Active();
    for (const auto& tool : worldTools)
        tool->SetActive(bool(streamer));
    if (!streamer)
        return;
    chunks->text = streamer->Diagnostics();
    // The vehicle line is added only while the streamer's owner has a seat. Its packet count is
    // live; the rest is fixed text.
    if (const auto& player = streamer->Owner(); player && player->VehicleSeat())
        chunks->text +=
            fmt::format("\nVehicle: server interpolation | prediction OFF | corrections "
                        "N/A (0) | input packets {}",
                        player->VehicleSeat()->Vehicle()->SentInputs());
}

void DevelopmentDiagnostics::RefreshTouchIndicators()
{
    for (int slot = 0; slot < DevelopmentTouchState::Capacity; ++slot) {
        const auto& contact = DevelopmentTouchState::Get(slot);
        UiKit::SetActive(contacts[slot], contact.Active);
        if (!contact.Active)
            continue;
        const Rect area = Frame().LocalRect();
        // Shrinking the area by one label's size leaves the positions where a label centred there
        // stays wholly inside. In a 1000 × 600 area centred on zero, y may run from -267 to 267: a
        // touch at 250 is lifted to 330 and brought back to 267.
        contacts[slot]->Frame().position =
            Rect::Around(area.Center(), area.Size() - IndicatorSize)
                .ClosestPoint(Frame().ToLocal(contact.Position) + IndicatorLift);
        contacts[slot]->text =
            fmt::format("{} · {}\n({:.0f}, {:.0f})", contact.Id, PurposeNames[int(contact.Role)],
                        contact.Position.x, contact.Position.y);
    }
}

void DevelopmentDiagnostics::LogSample() const
{
    Log::Info("ZOLVAN_BASELINE {},{:.3f},{},{:.1f},{:.1f},{:.2f},{},{},{},{},{}", segment,
              Clock::Real(), Application::TargetFrameRate(), frames.CurrentFps(), frames.Fps(),
              frames.Milliseconds(), Memory::AllocatedBytes(), Memory::ReservedBytes(),
              roundTripMilliseconds ? std::to_string(*roundTripMilliseconds) : "N/A",
              Text::Flag(network && network->Client().Started()),
              Text::Flag(network && network->Server().Started()));
}

void DevelopmentDiagnostics::TeleportToNextChunk()
{
    const auto streamer = WorldChunkStreamer::Active();
    if (!streamer || !streamer->manifest || streamer->manifest->chunks.empty())
        return;
    // The index moves before the jump, so the first press goes to chunk 1: three chunks give 1, 2,
    // 0. The check above keeps an empty list from causing a division by zero.
    teleportIndex = (teleportIndex + 1) % int(streamer->manifest->chunks.size());
    streamer->DevelopmentTeleport(teleportIndex);
}

} // namespace Zolvan
