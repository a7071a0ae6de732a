/*
 * Enters the world as a client and checks the HUD at rest, the menu and the views that replace it,
 * then footsteps, muting and the sound of the river, taking pictures on the way. The steps hand
 * state to each other: CheckMenu leaves the menu open for CheckViewsReplaceMenu, which closes it
 * and so frees the player for the walks. The city volume is noted once before it is changed, and
 * the checks that change it put that value back when they end.
 */
#include "engine/audio/AudioSource.h"
#include "engine/core/Preferences.h"
#include "engine/core/Text.h"
#include "engine/ui/text/Font.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/world/environment/WorldClimate.h"
#include "game/world/sound/CitySoundscape.h"
#include "hud/HudFontRefresh.h"
#include "hud/journal/QuestJournal.h"
#include "hud/map/CityNavigation.h"
#include "hud/views/CombatHud.h"
#include "hud/views/CourierHud.h"
#include "hud/views/InventoryView.h"
#include "scenarios/harness/SmokeTest.h"

namespace Zolvan {
namespace {

// Holds Cyrillic letters of both cases, a space, the digits, a slash and the degree sign.
constexpr std::string_view GlyphSample = "Журнал Рюкзак 0123456789/°";

/// The spawn lies in the peace zone, where the HUD offers no fighting.
constexpr Vec3 OutsidePeaceZone{0, 0.2, -126};

// Reads the group on the node itself; the alpha of groups above it is not taken into account.
float Alpha(UiKit::Node node)
{
    return node.object.Require<UiGroup>().alpha;
}

// Sets the preference without saving it. RestoringVolume saves after it has put the old value
// back.
void SetCityVolume(float volume)
{
    Preferences::SetFloat(CitySoundscape::VolumeKey, volume);
}

/// What a player first sees and hears: the HUD at rest, the menu, footsteps and the river.
class ExperienceSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        // The picture and walking styles are set before the first step that takes a picture or
        // walks.
        shot = {.path = "Logs/Experience/{}.png",
                .phoneFile = "experience-{}.png",
                .leadSeconds = 0.5,
                .settleSeconds = 0.8};
        walk = {.speed = 6,
                .tolerance = 0.15f,
                .seconds = 25,
                .longestFrame = Clock::MaximumDelta,
                .pullDown = 6,
                .settleSeconds = 0.15,
                .lowestHeight = -0.1f,
                .highestHeight = 0.25f,
                .blockedFormat = "Approach blocked at {0} goal={1}",
                .fallFormat = "Surface gap or bump {}"};

        if (!PhoneMode())
            Press("ClientButton");
        co_await EnterWorld("AUTHENTICATED_WORLD", 55);
        sound = Own<CitySoundscape>();
        // Must be read before CheckMenu clicks the sound button, since this is the value that gets
        // restored.
        volume = CitySoundscape::Volume();
        co_await Seconds(1);

        CheckRestingHud();
        co_await CheckFightButton();
        co_await CheckMenu();
        CheckViewsReplaceMenu();

        Daylight();
        co_await CheckFootsteps();
        co_await CheckMute();
        CheckSurfaceRules();
        // The second of settling gives the water sound time to rise before its level is read.
        co_await Travel({360, -13.8, 535}, {.requestLabel = "TRAVEL_RIVER",
                                            .readyLabel = "RIVER_LOADED",
                                            .seconds = 25,
                                            .settleSeconds = 1});
        Check(sound->WaterLevel() > 0.7f, "RIVER_SOUND_FOLLOWS_LOCATION");
        co_await Shot("river");
        WorldClimate::Active()->ClearPreview();
    }

    void CheckRestingHud()
    {
        Check(hud && sound->SourceCount() == 5, "LOCAL_HUD_AND_BOUNDED_AUDIO_POOL");
        Check(!hud->IsOpen() && !hud->CombatExpanded, "COMPACT_DEFAULT");

        const HudFontRefresh& fonts = Objects::FindOnly<HudFontRefresh>();
        const auto& display = hud->MenuButton()->Caption().display;
        // Compares the font object itself: the caption must share the one held by HudFontRefresh,
        // not merely look alike.
        Check(display && display->font && display->font == fonts.displayFont, "SDF_HUD_RENDERER");
        const auto& font = fonts.interfaceFont;
        // A font that is not dynamic cannot gain glyphs while running, so each letter of the
        // sample must already be in it. Decoding first makes the test go by letters and not by
        // bytes.
        Check(font && !font->IsDynamic() &&
                  std::ranges::all_of(
                      Text::Decode(GlyphSample),
                      [&font](char32_t letter) { return font->HasCharacter(letter); }),
              "FIXED_RUSSIAN_HUD_GLYPHS");

        // The card is found by its path, so moving or renaming it in the HUD means changing this
        // line.
        Check(Alpha(Own<CourierHud>().Object().Find("Content/Task")) == 0, "LONG_TASK_CARD_HIDDEN");
        Check(Alpha(ui->MenuButton()) == 0, "SERVICE_BUTTON_IN_MENU");
        // An alpha of 0 does not make an object inactive, so the shoot button is checked for that
        // separately.
        Check(Alpha(Own<CombatHud>()) == 0 && !Own<CombatHud>().shoot->Object().ActiveSelf(),
              "UNARMED_COMBAT_COLLAPSED");
    }

    Routine CheckFightButton()
    {
        const TravelStyle unchecked{.requestLabel = "", .readyLabel = ""};
        // Noted so that the player can be brought back; the later checks carry on from the spawn.
        const Vec3 spawn = player->Position();
        co_await Travel(OutsidePeaceZone, unchecked);
        hud->FightButton()->Click();
        // Waits for the next frame and then for its end, so that the HUD has had a full frame to
        // react to the click.
        co_await NextFrame();
        co_await EndOfFrame();
        Check(Alpha(Own<CombatHud>()) == 1, "FIGHT_EXPANDS_ACTIONS");
        // Clicked before the way back, because fighting is not offered inside the peace zone.
        hud->FightButton()->Click();
        co_await Travel(spawn, unchecked);
        co_await Shot("clean");
    }

    // Ends with the menu still open.
    Routine CheckMenu()
    {
        if (PhoneMode()) {
            // On a phone the script does not open the menu itself. It logs where to tap and gives
            // a real touch 15 seconds to do it.
            Mark("TAP " + TapPoint(hud->MenuButton()));
            co_await Until([this] { return hud->IsOpen(); }, "TOUCH_MENU_OPEN", 15);
        } else {
            hud->Open();
        }
        Check(player->ModalOpen() && !player->CanUseActions() && !player->motor->Enabled(),
              "MENU_BLOCKS_GAMEPLAY");
        co_await Shot("menu");

        // Created before the click, so the volume is restored however the routine is left, a
        // failed check included.
        const OnExit restore = RestoringVolume();
        hud->SoundButton()->Click();
        Check(CitySoundscape::Volume() != volume, "CITY_VOLUME_CONTROL");
    }

    // Each view must close the menu by opening. The journal comes first and needs no call to Open,
    // because CheckMenu left the menu showing.
    void CheckViewsReplaceMenu()
    {
        QuestJournal& journal = Own<QuestJournal>();
        journal.Toggle();
        Check(!hud->IsOpen() && journal.IsOpen(), "JOURNAL_REPLACES_MENU");
        journal.Close();

        hud->Open();
        Own<CityNavigation>().Open();
        // For the map, the player's modal state stands in for a check of the view itself.
        Check(!hud->IsOpen() && player->ModalOpen(), "MAP_REPLACES_MENU");
        Own<CityNavigation>().Close();

        InventoryView& bag = Own<InventoryView>();
        hud->Open();
        bag.Toggle();
        Check(!hud->IsOpen() && bag.IsOpen(), "BAG_REPLACES_MENU");
        bag.Close();

        // Nothing replaces the menu this time: closing it must give the controls back, which the
        // walks need next.
        hud->Open();
        hud->Close();
        Check(player->CanUseActions(), "MENU_RESTORES_CONTROLS");
    }

    Routine CheckFootsteps()
    {
        int steps = sound->FootstepsPlayed();
        // Standing still for longer than a step takes must not move the counter.
        co_await Seconds(0.8);
        Check(sound->FootstepsPlayed() == steps, "NO_IDLE_FOOTSTEPS");
        // Forward is a fixed world direction, whichever way the player faces.
        co_await Walk(player->Position() + Vec3::Forward * 6);
        Check(sound->FootstepsPlayed() > steps && sound->Surface() == FootSurface::Stone,
              "STONE_FOOTSTEPS_FROM_MOTION");

        co_await Travel({0, 0.2, -120}, {.requestLabel = "TRAVEL_ROAD",
                                         .readyLabel = "ROAD_LOADED",
                                         .seconds = 25,
                                         .settleSeconds = 0.5});
        // Read again after the journey, so that steps heard on arrival do not count as part of the
        // walk.
        steps = sound->FootstepsPlayed();
        co_await Walk({0, 0, -126});
        Check(sound->FootstepsPlayed() > steps && sound->Surface() == FootSurface::Asphalt,
              "ASPHALT_FOOTSTEPS");
    }

    Routine CheckMute()
    {
        const OnExit restore = RestoringVolume();
        SetCityVolume(0);
        // Gives the soundscape time to take up the new preference.
        co_await Seconds(0.2);
        // Looks for offenders: a city source with any volume other than exactly 0, so a fade still
        // under way fails. The prefix must match the names the sources are given.
        const auto heard = [](const AudioSource& source) {
            return source.Name().starts_with("CityAudio") && source.volume != 0;
        };
        Check(Where(AllBelow<AudioSource>(sound), heard).empty(), "MUTE_ALL_CITY_CHANNELS");
    }

    void CheckSurfaceRules()
    {
        // Snow wins over the collider's name and the place.
        Check(CitySoundscape::ResolveSurface("RoadPaving", {0, 0, -121}, true) == FootSurface::Snow,
              "SNOW_OVERRIDES_FOOT_SURFACE");
        // The same collider name, without snow and at x = -7, must count as stone, so the name
        // alone does not settle the surface.
        Check(CitySoundscape::ResolveSurface("RoadPaving", {-7, 0, -200}, false) ==
                  FootSurface::Stone,
              "SIDEWALK_IS_NOT_ASPHALT");
        Check(CitySoundscape::ResolveSurface("GroundCollider", {40, 0, -121}, false) ==
                  FootSurface::Grass,
              "GRASS_SURFACE");
    }

    // The guard carries its own copy of the volume and does not reach back into the test when it
    // runs.
    OnExit RestoringVolume() const
    {
        return OnExit([noted = volume] {
            SetCityVolume(noted);
            Preferences::Save();
        });
    }

    Ref<CitySoundscape> sound;
    float volume = 0;
};

// The deadline has to leave room for the limits inside the script, among them 55 to enter the
// world, 15 for the tap and 25 for each labelled journey.
const bool registered = SmokeRegistry::Add<ExperienceSmokeTest>({.flag = "-zolvan-experience-smoke",
                                                                 .objectName = "ExperienceSmoke",
                                                                 .word = "EXPERIENCE",
                                                                 .deadline = 240});

} // namespace
} // namespace Zolvan
