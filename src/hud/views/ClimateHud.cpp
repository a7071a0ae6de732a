/*
 * Shows a line of date, time and weather, and a panel that previews other seasons, weather and
 * hours. OnFrame waits for an active owner, builds the bar and its panel under that owner's HUD or
 * else the safe area, and hides them while there is no owner. The preview buttons change
 * selectedSeason, selectedWeather and hour and pass them to WorldClimate, whose state Caption
 * reads back at intervals.
 */
#include "hud/views/ClimateHud.h"

#include "engine/scene/Objects.h"
#include "game/characters/input/DesktopInput.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/shared/SafeAreaPanel.h"
#include "game/shared/UiKit.h"
#include "game/world/environment/RealWorldWeather.h"
#include "game/world/environment/WorldCalendar.h"
#include "game/world/environment/WorldClimate.h"
#include "game/world/streaming/WorldChunkStreamer.h"
#include "hud/CompactCityHud.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

constexpr double RefreshSeconds = 0.25;
// The position here is cast to WorldSeason, and in Weather to WorldWeather, so each order must
// match its enum.
constexpr const char* Seasons[] = {"Весна", "Лето", "Осень", "Зима"};
constexpr const char* Weather[] = {"Солнце", "Дождь", "Снег"};

// Without a weather preview the word comes from RealWorldWeather. In a preview it is read from the
// climate's own values, snow before rain, and a rain of 0.1 still counts as clear.
std::string_view WeatherWord(const WorldClimate& climate)
{
    constexpr float Noticeable = 0.15f;
    if (!climate.PreviewActive()) {
        const Ref<RealWorldWeather> weather = RealWorldWeather::Active();
        return weather ? weather->Description() : "Погода: подключение…";
    }
    if (climate.Current().snow > Noticeable)
        return "Снег";
    return climate.Current().rain > Noticeable ? "Дождь" : "Ясно";
}

// Columns 0 to 3 stand at x -270, -90, 90 and 270.
float ColumnX(int column)
{
    return column * 180.0f - 270;
}

} // namespace

std::string ClimateHud::Caption(const WorldClimate& climate)
{
    const bool previewing = climate.PreviewActive() || climate.CalendarPreviewActive();
    // Whole minutes, rounded down: an hour of 13.75 gives 825, printed as 13:45.
    const int minutes = Math::FloorToInt(climate.Current().hour * 60);
    std::string text = fmt::format(
        "{}{} · {:02}:{:02} · {}", previewing ? "Просмотр · " : "Казань · ",
        WorldClimate::LocalDate().DateText(' '), minutes / 60, minutes % 60, WeatherWord(climate));

    const Ref<RealWorldWeather> weather = RealWorldWeather::Active();
    // A real temperature would not belong to previewed weather, and one that is no longer fresh is
    // left out.
    if (!climate.PreviewActive() && weather && weather->Fresh()) {
        const long degrees = std::lround(weather->Snapshot().temperature);
        text += fmt::format(" · {}{}°C", degrees > 0 ? "+" : "", degrees);
    }
    return text;
}

void ClimateHud::OnFrame()
{
    const Ref<NetworkPlayer> owner = WorldChunkStreamer::ActiveOwner();
    // Build may return without making a root, in which case it is tried again on the next frame.
    if (owner && !root)
        Build(owner->Object());
    if (root)
        root->SetActive(bool(owner));
    if (!owner || !root)
        return;

    if (DesktopInput::Pressed(Key::F8))
        panel->SetActive(!panel->ActiveSelf());
    if (next.TryStart(RefreshSeconds))
        caption->text = Caption(*climate);
}

void ClimateHud::OnDestroyed()
{
    // The root hangs under another object, so it could outlive this component if it were not
    // destroyed here.
    if (root)
        root->Destroy();
}

void ClimateHud::Build(SceneObject& owner)
{
    const auto screen = Objects::FindFirst<NetworkConnectionUI>();
    const auto safeArea =
        screen ? screen->Object().GetInChildren<SafeAreaPanel>(Inactive::Include) : nullptr;
    if (!safeArea)
        return;

    climate = Require<WorldClimate>();
    const auto hud = owner.GetInChildren<CompactCityHud>(Inactive::Include);
    UiRect& bar = UiKit::Box(hud ? hud->Object() : safeArea->Object(), "ClimateHUD", {0, -32},
                             {760, 38}, Anchor::Top);
    UiKit::Fill(bar, {0.045f, 0.09f, 0.14f, 0.85f}, 12);
    root = bar.Object();
    caption = UiKit::Label(bar, "", {0, 0}, {744, 34}, 19);
    next.Reset();
    BuildPanel();
}

void ClimateHud::BuildPanel()
{
    panel = UiKit::Card(root, "ClimatePreview", {0, -220}, {760, 380}, Anchor::Center,
                        {0.03f, 0.07f, 0.11f, 0.97f})
                .Object();
    UiKit::Label(panel, "Предпросмотр мира · только на этом устройстве", {0, 145}, {740, 42}, 23);
    const auto button = [this](std::string text, Vec2 position, std::function<void()> action) {
        UiKit::Button(panel, std::move(text), position, {166, 52}, std::move(action),
                      Anchor::Center, 22)
            .Require<UiImage>()
            .color = {0.12f, 0.3f, 0.37f, 1};
    };

    for (int i = 0; i < int(std::size(Seasons)); ++i) {
        button(Seasons[i], {ColumnX(i), 35}, [this, season = WorldSeason(i)] {
            // Winter brings snow and the other seasons sun. A weather button may change that
            // afterwards, but snow in turn forces winter, so Preview() never pairs snow with
            // another season.
            selectedSeason = season;
            selectedWeather =
                season == WorldSeason::Winter ? WorldWeather::Snow : WorldWeather::Sun;
            Preview();
        });
    }
    for (int i = 0; i < int(std::size(Weather)); ++i) {
        button(Weather[i], {ColumnX(i), -30}, [this, weather = WorldWeather(i)] {
            selectedWeather = weather;
            if (weather == WorldWeather::Snow)
                selectedSeason = WorldSeason::Winter;
            Preview();
        });
    }
    button("День / ночь", {270, -30}, [this] {
        // From 12, or from the 17 set by the evening buttons, this goes to 23, and from 23 back to
        // 12.
        hour = hour < 18 ? 23 : 12;
        Preview();
    });
    button("След. день", {-180, -95},
           [this] { climate->SetPreviewDay(climate->Calendar().day + 1); });
    button("Суббота", {0, -95}, [this] { PreviewEvening(WorldCalendar::Saturday); });
    button("Будни", {180, -95}, [this] { PreviewEvening(WorldCalendar::Wednesday); });
    button("Авто", {-90, -145}, [this] {
        // The selected values stay as they are, so the next preview starts from them.
        climate->ClearPreview();
        panel->SetActive(false);
    });
    button("Закрыть", {90, -145}, [this] { panel->SetActive(false); });
    panel->SetActive(false);
}

void ClimateHud::Preview()
{
    climate->SetPreview(selectedSeason, selectedWeather, hour);
}

void ClimateHud::PreviewEvening(int day)
{
    // The hour stays selected, so a season pressed afterwards is also previewed at 17.
    hour = 17;
    Preview();
    climate->SetPreviewDay(day);
}

} // namespace Zolvan
