#pragma once

#include "engine/ui/UiElement.h"
#include "game/characters/input/DevelopmentTouchState.h"
#include "hud/devtools/FrameWindow.h"

#include <array>
#include <optional>
#include <string>

namespace Zolvan {

class NetworkConnectionUI;
class NetworkManager;
class UiButton;
class UiText;

/// The developers' overlay: frame rate, memory, connection, streaming and touches, and a baseline
/// log of one line a second. It exists in every build, on the connection screen.
class DevelopmentDiagnostics final : public UiElement {
public:
    /// Creates the one overlay, once the start scene is loaded.
    static void Install();
    static Ref<DevelopmentDiagnostics> Instance();

    static void OpenFromGameMenu();
    static void CloseForModal();
    /// Takes 30 and 60 only.
    static bool SetTarget(int framesPerSecond);

    void SetPanel(bool shown);
    bool PanelVisible() const;
    void TogglePanel();
    void ClosePanel() { SetPanel(false); }
    void SetRecording(bool on);

    float AverageFps() const { return frames.Fps(); }
    /// The graphics interface in use.
    static std::string Graphics();
    int TextUpdates() const { return textUpdates; }

private:
    friend struct TestAccess;

    void OnFrame() override;
    void OnFocusChanged(bool focused) override;
    void OnPauseChanged(bool paused) override;
    void OnDestroyed() override;

    void Build();
    void BuildWorldTools();
    void ResetTransientState();
    void RefreshText();
    std::string MetricsText() const;
    void RefreshWorldTools();
    void RefreshTouchIndicators();
    void LogSample() const;
    void TeleportToNextChunk();

    Ref<NetworkManager> network;
    Ref<NetworkConnectionUI> menu;
    Ref<SceneObject> panel;
    Ref<UiText> metrics;
    Ref<UiButton> touchToggle;
    Ref<UiButton> recordToggle;
    Ref<UiText> chunks;
    std::vector<Ref<SceneObject>> worldTools; ///< Shown only while a world is streaming.
    std::array<Ref<UiText>, DevelopmentTouchState::Capacity> contacts;

    FrameWindow frames;
    std::optional<int64_t> roundTripMilliseconds;
    double nextText = 0; ///< Real seconds, like `nextLog`.
    double nextLog = 0;
    bool recording = false;
    int segment = 0;
    int teleportIndex = 0;
    int textUpdates = 0;
};

} // namespace Zolvan
