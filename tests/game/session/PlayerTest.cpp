#include "engine/physics/Walker.h"
#include "engine/scene/Objects.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/session/chat/CityChatRules.h"
#include "game/session/interaction/InteractionView.h"
#include "game/session/interaction/NetworkDoor.h"
#include "game/session/interaction/NetworkPickup.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/NetworkIdentity.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "support/game/GameTest.h"

namespace Zolvan {
namespace {

const CharacterProfile Hero{.name = "Д'Арк-Ли", .endurance = 3, .strength = 2, .communication = 1};

TEST(CharacterProfile, NamesStatsAndBodiesAreChecked)
{
    EXPECT_TRUE(NetworkIdentity::Valid(Hero));
    for (const char* name :
         {"Ян", " Алсу", "Ал  су", "Алсу1", "А-у", "Ааааааааааааааааааааааааа"}) {
        CharacterProfile named = Hero;
        named.name = name;
        EXPECT_FALSE(NetworkIdentity::Valid(named)) << name;
    }

    using P = CharacterProfile;
    for (const P& profile :
         {P{.name = "Алсу", .endurance = 4, .strength = 2}, P{.name = "Алсу", .endurance = 3},
          P{.name = "Алсу", .endurance = 3, .strength = 3, .hair = 1},
          P{.name = "Алсу", .endurance = 3, .strength = 3, .customizationVersion = 2},
          P{.name = "Алсу", .endurance = 3, .strength = 3, .customizationVersion = 1, .skin = 6}})
        EXPECT_FALSE(NetworkIdentity::Valid(profile));
}

TEST(CityChatRules, CleansALineAndFindsItsChannel)
{
    EXPECT_EQ(CityChatRules::Parse("  <b>да</b> \t\u200B нет\U0001F600 ")->body, "bда/b нет");
    EXPECT_EQ(CityChatRules::Parse(" /G всем")->channel, CityChatChannel::City);
    EXPECT_TRUE(CityChatRules::Parse(std::string(180, 'a')));
    for (const std::string& refused :
         std::vector<std::string>{"", "/g", "/me  ", "/ да", "/x да", "<>", std::string(181, 'a'),
                                  std::string(512, ' ') + "a"})
        EXPECT_FALSE(CityChatRules::Parse(refused)) << refused;
}

using Player = GameTest;

TEST_F(Player, OnlyTheOwnerHasControlsAndEveryHoldTakesThem)
{
    Host();
    const NetworkPlayer& other = SpawnBystander({3, 0, 0});
    EXPECT_FALSE(other.CanUseActions() || other.motor->Enabled() || other.localUI->ActiveSelf() ||
                 other.characterController->Enabled());

    player->SetInventoryOpen(false);
    for (const auto hold : {&NetworkPlayer::SetInventoryOpen, &NetworkPlayer::SetDebugViewing,
                            &NetworkPlayer::SetRoleDetained, &NetworkPlayer::SetStreamingBlocked}) {
        ((*player).*hold)(true);
        EXPECT_FALSE(player->CanUseActions() || player->motor->Enabled() ||
                     player->interactor->Enabled());
        ((*player).*hold)(false);
        EXPECT_TRUE(player->CanUseActions() && player->motor->Enabled() &&
                    player->interactor->Enabled() && player->characterController->Enabled());
    }
}

TEST_F(Player, TheWalletRefusesRatherThanClamps)
{
    Host();
    NetworkWallet& wallet = Own<NetworkWallet>();
    EXPECT_FALSE(wallet.CreditOnServer(0) || wallet.CreditOnServer(-5) || wallet.SpendOnServer(1));
    EXPECT_TRUE(wallet.CreditOnServer(NetworkWallet::MaximumBalance));
    EXPECT_FALSE(wallet.CreditOnServer(1) || wallet.SpendOnServer(-1));
    EXPECT_EQ(Saved().balance, NetworkWallet::MaximumBalance);
}

TEST_F(Player, ACharacterIsCreatedOnceAndMayThenChooseABodyOnce)
{
    Host();
    NetworkIdentity& identity = Own<NetworkIdentity>();
    identity.Create(Hero);
    Await([&] { return identity.Notice().starts_with("Персонаж создан."); });
    EXPECT_FALSE(identity.TryCreateOnServer(Hero));

    CharacterProfile withBody = Hero;
    withBody.customizationVersion = 1;
    CharacterProfile renamed = withBody;
    renamed.name = "Алсу";
    EXPECT_FALSE(identity.TryCreateOnServer(renamed));
    EXPECT_TRUE(identity.TryCreateOnServer(withBody));
    EXPECT_FALSE(identity.TryCreateOnServer(withBody));
    EXPECT_EQ(Saved().profile, withBody);
    EXPECT_EQ(Own<NetworkProgression>().Skills(), (PlayerSkills{225, 100, 25}));
}

TEST_F(Player, ChatKeepsItsCooldownsAndMutes)
{
    Host();
    const auto say = [&](std::string_view text) {
        const bool sent = player->TrySendChat(text);
        Await([&] { return !player->ChatBusy(); });
        return sent;
    };
    EXPECT_TRUE(say("/g привет"));
    EXPECT_EQ(player->ChatLines().back().name, "Новый житель");
    EXPECT_FALSE(say("рядом"));
    EXPECT_EQ(player->ChatStatus(), "Повторите через 2 с. Текст сохранён.");
    RunFor(2);
    EXPECT_FALSE(say("/g снова"));
    EXPECT_TRUE(say("рядом"));
    EXPECT_EQ(player->ChatLines().size(), 2u);

    EXPECT_FALSE(say("/mute -1"));
    EXPECT_TRUE(say(fmt::format("/mute {}", player->ObjectId())));
    RunFor(2);
    EXPECT_TRUE(say("тихо"));
    ASSERT_EQ(player->ChatLines().size(), 1u);
    EXPECT_EQ(player->ChatLines()[0].sender, CityChatLine::SystemSender);
}

TEST_F(Player, AChatLineCarriesAsFarAsItsChannel)
{
    Host();
    // On the host's connection, so that what it is sent arrives in this process.
    NetworkPlayer& listener = SpawnBystander({});
    network->Server().SetOwner(*listener.NetObject(), player->Owner());
    RunFor(0.2);
    listener.motor->SetEnabled(false);

    const auto heard = [&](std::string_view line, float metres) {
        listener.Object().SetPosition(player->Position() + Vec3::Up * metres);
        const int before = listener.ChatRevision();
        EXPECT_TRUE(player->TrySendChat(line));
        RunFor(1.5);
        return listener.ChatRevision() > before;
    };
    for (const auto& [line, radius] : {std::pair{"/w тише", 4}, {"привет", 25}, {"/s эй", 60}}) {
        EXPECT_TRUE(heard(line, radius - 0.1f)) << line;
        EXPECT_FALSE(heard(line, radius + 0.1f)) << line;
    }
    EXPECT_TRUE(heard("/g всем", 15'000));
}

TEST_F(Player, ADoorIsUsedOnlyWithinReachAndInSight)
{
    backend.character.profile = Hero;
    backend.character.profile->customizationVersion = 1;
    Host();
    const NetworkDoor& door = Objects::FindOnly<NetworkDoor>();
    PlayerInteractor& interactor = *player->interactor;
    for (const Vec3 place : {Vec3{0, 0, -5.4}, Vec3{2.4, 0, -8.4}}) {
        Place(place, 180);
        EXPECT_FALSE(interactor.CanReachOnServer(door) || interactor.View()->IsShown());
    }

    Place({0, 0, -6.4}, 180);
    EXPECT_EQ(interactor.View()->Caption(), "Открыть");
    interactor.RequestInteraction();
    RunFor(0.7);
    EXPECT_EQ(interactor.View()->Caption(), "Закрыть");
    EXPECT_NEAR(door.hinge->Yaw(), 90, 0.1);
}

TEST_F(Player, APickupGoesToTheBackpackAndReturnsInTenSeconds)
{
    backend.character.profile = Hero;
    backend.character.profile->customizationVersion = 1;
    Host();
    const auto lying = [] { return Objects::FindAll<NetworkPickup>().size(); };
    Place({-3, 0, -4.6}, 180);
    EXPECT_EQ(player->interactor->View()->Caption(), "Подобрать: Аптечка");
    player->interactor->RequestInteraction();
    RunFor(9.5);
    EXPECT_EQ(lying(), 1u);
    EXPECT_FALSE(player->interactor->View()->IsShown());
    EXPECT_EQ(Saved().items, (std::vector<StoredItem>{{0, 1, 1}}));
    RunFor(1);
    EXPECT_EQ(lying(), 2u);
}

} // namespace
} // namespace Zolvan
