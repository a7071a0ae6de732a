/*
 * Holds which map the server runs, loads it when the server starts and tells others when it is fit
 * to play on. The command line can set the choice, and a button on the connection screen can
 * change it until a server has started. Server and client state changes both refresh that button,
 * and both can clear the NPC simulation so that nothing carries over from an earlier world.
 */
#include "game/session/connection/WorldSession.h"

#include "engine/core/Clock.h"
#include "engine/core/CommandLine.h"
#include "engine/net/NetworkManager.h"
#include "engine/scene/Objects.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiImage.h"
#include "game/population/simulation/NpcSimulation.h"
#include "game/session/backend/BackendSettings.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/shared/SafeAreaPanel.h"
#include "game/shared/UiKit.h"
#include "game/world/WorldMap.h"
#include "game/world/streaming/ChunkScenePump.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {
namespace {

constexpr double MapWaitSeconds = 45;

} // namespace

// Only the root objects of the selected scene are searched, so the map component must sit on one
// of them. Null means that the scene is not loaded or has no such root.
Ref<WorldMap> WorldSession::FindMap() const
{
    const Ref<Scene> scene = Scenes::Find(selected);
    if (!scene)
        return nullptr;
    for (const SceneObject* root : scene->Roots()) {
        if (Ref<WorldMap> map = root->Get<WorldMap>())
            return map;
    }
    return nullptr;
}

bool WorldSession::Ready() const
{
    const Ref<WorldMap> map = FindMap();
    if (!map)
        return false;
    // A map with a streamer is ready when the streamer says so; the test below is for maps without
    // one.
    if (const Ref<WorldChunkStreamer> streamer = map->Get<WorldChunkStreamer>())
        return streamer->ServerReady();
    // What is left of the last map would stand where players appear.
    return ChunkScenePump::Get().States().empty();
}

Routine WorldSession::WaitForMap()
{
    // Ends after 45 seconds whether or not the map came, and does not say which. The caller has to
    // ask Ready again.
    const double deadline = Clock::Real() + MapWaitSeconds;
    while (!Ready() && Clock::Real() < deadline)
        co_await NextFrame();
}

void WorldSession::OnCreated()
{
    network = Get<NetworkManager>();
    // The legacy switch wins if both are given. With neither, the selection keeps its initial
    // value.
    if (CommandLine::Has("-zolvan-legacy-map"))
        selected = LegacyMap;
    else if (CommandLine::Has("-zolvan-room-map"))
        selected = RoomMap;
}

void WorldSession::OnStarted()
{
    network->Server().StateChanged.Subscribe(*this, &WorldSession::OnServerState);
    network->Client().StateChanged.Subscribe(*this, &WorldSession::OnClientState);
    BuildSelector();
    RefreshSelector();
}

void WorldSession::BuildSelector()
{
    const Ref<NetworkConnectionUI> screen = Objects::FindFirst<NetworkConnectionUI>();
    // Without a connection screen there is no button, and RefreshSelector then returns early.
    if (!screen)
        return;

    const auto safeArea = screen->Object().GetInChildren<SafeAreaPanel>(Inactive::Include);
    mapSelector = UiKit::Button(safeArea, "DevelopmentServerMap", {20, 16}, {570, 58}, {},
                                Anchor::BottomLeft);
    mapSelector->Frame().pivot = Anchor::BottomLeft;
    mapSelector->Background().color = {0.07f, 0.15f, 0.2f, 0.95f};
    mapSelector->Clicked.Subscribe(*this, &WorldSession::SelectOtherMap);
}

void WorldSession::RefreshSelector()
{
    if (!mapSelector)
        return;
    mapSelector->SetCaption(std::string("Карта сервера: ") +
                            (selected == MainMap ? "Казань · Zolvan" : "Starter Room"));
    mapSelector->Object().SetActive(MaySelect());
}

bool WorldSession::MaySelect() const
{
    return BackendSettings::CanRunServer() && !selectionLocked &&
           network->Client().State() == ConnectionState::Stopped;
}

void WorldSession::SelectOtherMap()
{
    if (!MaySelect())
        return;
    // From any map other than the main one, this goes back to the main one.
    selected = selected == MainMap ? RoomMap : MainMap;
    RefreshSelector();
}

void WorldSession::OnClientState(ConnectionState state)
{
    // On a host the server's start has already reset the simulation, and a second reset would wipe
    // the population it is running.
    if (state == ConnectionState::Started && !network->Server().Started())
        NpcSimulation::Reset();
    RefreshSelector();
}

void WorldSession::OnServerState(ConnectionState state)
{
    if (state != ConnectionState::Started)
        return;
    // Comes before the load, so that it clears the former population and not what the new scene
    // brings.
    NpcSimulation::Reset();
    // A stop returns above and leaves this set, so stopping the server does not free the choice
    // again.
    selectionLocked = true;
    RefreshSelector();
    network->Server().LoadGlobalScene(std::string(selected));
}

} // namespace Zolvan
