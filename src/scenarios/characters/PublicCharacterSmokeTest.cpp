/*
 * Checks that characters made by two clients look right on both sides and outlive a new sign-in.
 * Script joins, creates a character, compares the looks of both players, tries two changes that
 * must be refused, then leaves and joins again without creating anything. The environment gives
 * each process a label: the one labelled a goes through an old-style profile first, the other
 * creates its final one at once. Chat lines serve as barriers, so neither process leaves while the
 * other is still checking.
 */
#include "engine/core/Application.h"
#include "engine/core/Environment.h"
#include "engine/render/MeshRenderer.h"
#include "game/characters/appearance/CharacterCustomization.h"
#include "game/characters/appearance/CharacterCustomizationCatalog.h"
#include "game/characters/appearance/CitizenFacePresentation.h"
#include "game/characters/appearance/GarmentCatalog.h"
#include "game/characters/appearance/GarmentPresentation.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/session/progression/NetworkProgression.h"
#include "scenarios/characters/Creation.h"
#include "scenarios/harness/SmokeTest.h"
#include "scenarios/harness/TestProfile.h"

namespace Zolvan {
namespace {

// Does double duty: Expected writes it into the first profile, and VerifyAppearance recognises
// that profile by it.
constexpr const char* FirstName = "Первый Житель";

/// What a character of that name looked like before bodies could be chosen.
CharacterProfile Legacy(std::string name)
{
    CharacterProfile profile = TestProfile(std::move(name));
    profile.appearance = 2;
    return profile;
}

/// A short, slim, bald man for the first process; a tall, heavy woman for the other.
CharacterProfile Expected(bool first)
{
    CharacterProfile profile = Legacy(first ? FirstName : "Вторая Жительница");
    profile.customizationVersion = 1;
    // The first gets 1 for height, build and outfit and keeps the rest from Legacy. The second
    // gets 2 for those, then gender 1, skin 5, and 3 for both hair and hair colour.
    profile.height = profile.build = profile.starterOutfit = first ? 1 : 2;
    if (!first) {
        profile.gender = 1;
        profile.skin = 5;
        profile.hair = profile.hairColor = 3;
    }
    return profile;
}

bool Customized(const NetworkPlayer& player)
{
    const auto& profile = player.Require<NetworkIdentity>().Profile();
    return profile && profile->customizationVersion == 1;
}

/// Two clients create their characters, see each other's, fail to change them, and find them again
/// after signing in anew.
class PublicCharacterSmokeTest final : public SmokeTest {
    Routine Script() override
    {
        shot = ShotStyle::Silent("CharacterCreator-{}.png");
        Check(Silent(), "SILENT");
        co_await Join();
        co_await Create();

        co_await Until(
            [this] { return Players().size() == 2 && Where(Players(), Customized).size() == 2; },
            "TWO_CUSTOM_CHARACTERS", 90);
        co_await Seconds(1);
        for (const Ref<NetworkPlayer>& each : Players())
            VerifyAppearance(*each);
        co_await PictureHeroPanel();
        co_await TryChanges();
        co_await Barrier("saved");
        co_await Seconds(8);

        co_await Leave(8);
        co_await Join();
        // Nothing has been created since the new sign-in, so a customised profile here has to be
        // the one that was saved.
        co_await Until([this] { return Customized(*player); }, "PROFILE_RESTORED", 90);
        co_await Seconds(2);
        VerifyAppearance(*player);
        co_await AwaitPlayers(2, "TWO_RECONNECTED", 90);
        co_await Barrier("restored");
        co_await Seconds(2);
        co_await Leave(3);
    }

    Routine Join()
    {
        Press("LoginButton");
        co_await EnterWorld("PUBLIC_WORLD_READY", 150);
        // Taken anew on each join, as the reference from before Leave belongs to the earlier
        // session.
        identity = Own<NetworkIdentity>();
    }

    Routine Create()
    {
        const bool upgrades = label == "a";
        hud->Close();
        // The old-style profile already carries the wanted name, so the upgrade below changes the
        // looks and the version but not who this is.
        identity->Create(upgrades ? Legacy(wanted.name) : wanted);
        co_await Until([this] { return identity->Created(); }, "CREATED", 30);
        co_await Seconds(1);
        if (!upgrades)
            co_return;

        // Copied before the upgrade, because the check needs the skills as the first creation left
        // them.
        const PlayerSkills granted = Own<NetworkProgression>().Skills();
        identity->Create(wanted);
        co_await Until([this] { return Customized(*player); }, "LEGACY_UPGRADED", 30);
        Check(Own<NetworkProgression>().Skills() == granted, "NO_SECOND_SKILL_GRANT");
    }

    void VerifyAppearance(const NetworkPlayer& subject)
    {
        // Throws when there is no profile, so Script first waits for Customized, which is false
        // without one.
        const CharacterProfile& profile = subject.Require<NetworkIdentity>().Profile().value();
        const auto palette = CharacterCustomizationCatalog::Active();
        const auto& skin = palette->skins.at(profile.skin);
        const Ref<SceneObject> visual = subject.Object().Find("Visual");
        const std::string gender = std::to_string(profile.gender);

        Check(profile == Expected(profile.name == FirstName), "PROFILE_MATCH_" + gender);
        Check(Distance(visual->LocalScale(), CharacterCustomizationCatalog::Scale(profile)) <
                  0.001f,
              "BODY_SCALE_" + gender);
        Check(visual->Require<GarmentPresentation>().Style() ==
                  CharacterCustomization::Outfit(profile.starterOutfit),
              "OUTFIT_" + gender);
        Check(visual->Require<CitizenFacePresentation>().BodySkin() == skin, "SKIN_" + gender);

        for (const std::string level : {"0", "1", "2"}) {
            const auto& hair =
                visual->Find("HeadRig/NaturalHairLOD" + level)->Require<MeshRenderer>();
            const auto& garment = visual->Find("GarmentLOD" + level)->Require<Renderer>();
            // Compares two truths: the mesh has to be missing exactly when hair is 0, so a bald
            // head with a mesh fails as well as hair without one.
            Check(!hair.mesh == (profile.hair == 0), "HAIR_LOD_" + level);
            Check(hair.MainMaterial() == palette->hairColors.at(profile.hairColor),
                  "HAIR_COLOR_LOD_" + level);
            Check(garment.materials.at(GarmentSlot::Skin) == skin, "BODY_SKIN_LOD_" + level);
        }
    }

    Routine PictureHeroPanel()
    {
        if (Application::IsBatchMode())
            co_return;
        hud->OpenIdentity();
        co_await Seconds(2);
        co_await Shot(label);
        hud->CloseIdentity();
    }

    Routine TryChanges()
    {
        CharacterProfile invalid = wanted;
        invalid.skin = CharacterCustomization::Skins;
        co_await AskToCreate(identity, invalid, 1);
        Check(identity->Profile()->skin == wanted.skin, "INVALID_SKIN_REJECTED");

        CharacterProfile second = wanted;
        // Turns 0 into 1 and 1 into 0. Either value is valid, so the refusal has to come from the
        // character having been customised already.
        second.gender = 1 - wanted.gender;
        co_await AskToCreate(identity, second, 1);
        Check(identity->Profile()->gender == wanted.gender, "SECOND_CHANGE_REJECTED");
    }

    /// Neither process goes on until both have said, in the city chat, that they are here.
    Routine Barrier(std::string stage)
    {
        // With run 7 and stage saved, the lines are 7-saved-a and 7-saved-b. The run keeps lines
        // of another run from opening the barrier, and the stage those of an earlier barrier.
        const std::string line = fmt::format("{}-{}-", run, stage);
        const auto heard = [&](const char* speaker) {
            return std::ranges::count(player->ChatLines(), line + speaker, &CityChatLine::body) > 0;
        };
        Say(line + label);
        co_await Until([&] { return heard("a") && heard("b"); }, "BOTH_" + stage, 40);
    }

    std::string TimeoutDetail() const override
    {
        // No identity is set before the first join, so the notice is then left blank instead of
        // being read through an empty reference.
        return " notice=" + (identity ? identity->Notice() : "");
    }

    const std::string label = Environment::Get("ZOLVAN_PUBLIC_LABEL").value_or("");
    const std::string run = Environment::Get("ZOLVAN_PUBLIC_RUN").value_or("");
    // Members are initialised in the order of declaration, so label has to stay above this one.
    const CharacterProfile wanted = Expected(label == "a");
    Ref<NetworkIdentity> identity;
};

const bool registered =
    SmokeRegistry::Add<PublicCharacterSmokeTest>({.flag = "-zolvan-public-character-smoke",
                                                  .modeWord = ModeWord::None,
                                                  .objectName = "PublicCharacterSmoke",
                                                  .word = "CHARACTER",
                                                  .timeoutFormat = "TIMEOUT {}"});

} // namespace
} // namespace Zolvan
