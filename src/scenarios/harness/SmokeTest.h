#pragma once

#include "engine/net/NetworkManager.h"
#include "game/characters/vehicles/VehicleInputState.h"
#include "game/session/connection/NetworkConnectionUI.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/streaming/WorldChunkStreamer.h"
#include "hud/CompactCityHud.h"
#include "scenarios/harness/Lookups.h"
#include "scenarios/harness/OnExit.h"
#include "scenarios/harness/SmokeRegistry.h"
#include "scenarios/harness/SmokeScript.h"
#include "scenarios/harness/StepStyles.h"

#include <filesystem>

namespace Zolvan {

class NetworkVehicle;

/// The base of every smoke test: a script with the steps that play the game. Where tests word or
/// time a step differently, they set its style once or pass their own.
class SmokeTest : public SmokeScript {
protected:
    /// The silencer is on and the listener is mute and paused.
    static bool Silent();

    // Joining

    /// Presses "HostButton" in mode "host", nothing in a phone's mode, else "ClientButton".
    void PressConnect();
    void Press(std::string_view button) { Click(ui, button); }
    bool PhoneMode() const { return mode.starts_with("android"); }

    /// Waits for a one-shot file in the data folder and deletes it, whether or not it parses.
    Task<Credentials> TakeFixture(std::string file, std::string label, double seconds);
    void TypeCredentials(const Credentials& credentials);
    /// Types into the login panel and presses "LoginButton", after setting any endpoints given.
    void SignIn(const Credentials& credentials);
    /// Signs in from the fixture on a phone, else from the environment; then waits for the world
    /// ("PUBLIC_JOIN") and the server's clock ("SERVER_CLOCK"), and closes the HUD's panels.
    Routine JoinPublicGame(std::string fixtureFile);

    /// The streamer is ready and has an owner.
    static bool WorldReady();
    /// Waits for that, as a check or without a limit of its own, and binds the streamer's owner.
    Routine EnterWorld(std::string label, double seconds);
    Routine EnterWorld();
    /// Waits until the client knows exactly that many players, as a check when there is a label,
    /// and binds its own.
    Routine AwaitPlayers(size_t count, std::string label = {}, double seconds = 0);
    /// Sets `player` and `hud`.
    void Bind(Ref<NetworkPlayer> local);
    /// Presses "Позже / закрыть" and waits a frame, when the character creator is open.
    Routine CloseOnboarding();

    /// Leaves the game, waits until its players are gone, and then for game seconds more.
    Routine Leave(double pauseSeconds = 0);
    /// The same by the connection screen's button.
    Routine PressDisconnect(double pauseSeconds = 0);
    /// Leaves, pauses and signs in again. The caller waits for the world.
    Routine Reconnect(double pauseSeconds);

    // The game as the bound player has it

    static WorldChunkStreamer& Stream();
    /// From the client's table of objects, in its order.
    std::vector<Ref<NetworkPlayer>> Players() const;
    std::vector<Ref<NetworkPlayer>> ServerPlayers() const;
    Ref<NetworkPlayer> OwnedPlayer() const;
    Ref<NetworkPlayer> RemotePlayer() const;

    /// A component of the bound player, on its root or below it.
    template <class T>
    T& Own() const
    {
        return *player->Object().GetInChildren<T>(Inactive::Include);
    }

    /// In kopeks.
    int64_t Balance() const;

    // Moving

    /// A streamed teleport. `name` fills the "{}" of the style's labels.
    Routine Travel(Vec3 point, std::string name = {})
    {
        return Travel(point, travel, std::move(name));
    }
    Routine Travel(Vec3 point, TravelStyle style, std::string name = {});
    /// The streamer is ready and no teleport is pending.
    static bool Settled();

    /// Puts the player there at once, without streaming, and resets the camera.
    void Place(Vec3 position, float yaw);
    Routine Warp(Vec3 position, float yaw, double settleSeconds = 0.6);

    /// Drags the walker there in a straight line, with the motor off.
    Routine Walk(Vec3 goal) { return Walk({goal}, walk); }
    Routine Walk(std::vector<Vec3> goals, WalkStyle style);

    /// Moves the walker at that velocity for real seconds, beside whatever the motor does.
    Routine Push(Vec3 velocity, double seconds);

    /// Presses the joystick's centre and drags it by that many of its units; y is forward.
    void HoldJoystick(Vec2 offset, int pointer = 7);
    void ReleaseJoystick(int pointer = 7);
    /// Holds it for that many game seconds.
    Routine DriveJoystick(Vec2 offset, double seconds, int pointer = 7);

    // Driving

    /// Where a walker is offered the seat.
    static Vec3 DriverSide(const NetworkVehicle& vehicle, float metresOut = 1.8f);
    /// In km/h, forwards or backwards, as replicated.
    static float SpeedOf(const NetworkVehicle& vehicle);
    bool Drives(const NetworkVehicle& vehicle) const;

    /// Turns the player towards its seat, and tells the server at once.
    void FaceSeat(const NetworkVehicle& vehicle);
    /// The player must stand beside it.
    Routine EnterVehicle(Ref<NetworkVehicle> vehicle, EntryStyle style = {});
    /// Stands in for the driver's keys and overlay until released.
    void HoldControls(const VehicleInputState& input);
    void ReleaseControls();
    /// Steers straight for the goal, and arrives still rolling.
    Routine DriveTo(Ref<NetworkVehicle> vehicle, Vec3 goal, DriveStyle style = {});
    /// These two are checks when they have a label.
    Routine StopVehicle(Ref<NetworkVehicle> vehicle, std::string label = {}, double seconds = 0,
                        float belowKph = 0.5f);
    Routine ExitVehicle(Ref<NetworkVehicle> vehicle, std::string label = {}, double seconds = 0);
    /// Asks to get out, waits as `AwaitRefusal` does, and checks that the player still drives.
    Routine RefusedExit(Ref<NetworkVehicle> vehicle, double seconds, std::string label);

    // Asking

    /// Asks the server to use the target and skips the client's own tests, as a cheat would.
    void RawRequest(const NetworkComponent& target);
    /// Sends it that often and waits as `AwaitRefusal` does. Only a host sees the server's counter.
    Routine RefusedRequest(Ref<NetworkComponent> target, double seconds, int times = 1);
    /// Like `AwaitRefusal`, where the server refuses without a word. It takes the player's calls in
    /// order, so once it has answered a line of chat it has refused what was sent before.
    Routine AwaitSilentRefusal(double seconds);

    /// One process holds a passing state until the other says, in the city chat, that it has seen
    /// it.
    void Say(std::string_view line);
    Wait Heard(std::string_view line);

    /// Sends a work or business request once the work exchange is free to take it.
    Routine WhenWorkIsFree(std::function<void()> request);
    /// Like `Until`, sending the request each second, when the exchange is free, until it shows.
    Routine RequestUntil(std::function<void()> request, Condition effect, std::string label,
                         double seconds);

    // Looking

    /// Previews a sunny summer day at that hour.
    static void Daylight(float hour = 14);

    /// Takes a picture, where the process draws, and logs the capture line. A picture that is
    /// missing or of one colour fails the run.
    Routine Shot(std::string name) { return Shot(std::move(name), shot); }
    Routine Shot(std::string name, ShotStyle style);
    /// Takes the owner's camera from its drivers and aims it, for as long as the result lives.
    OnExit Frame(Vec3 eye, Vec3 target);
    Routine FramedShot(std::string name, Vec3 eye, Vec3 target);

    /// After a frame, checks that each text of the view fits ("TEXT_FITS_") and that the view lies
    /// on the screen ("PANEL_BOUNDS_").
    Routine CheckLayout(Ref<SceneObject> view, std::string label);

    TravelStyle travel;
    WalkStyle walk;
    ShotStyle shot;

    Ref<NetworkManager> network;
    Ref<NetworkConnectionUI> ui;
    Ref<NetworkPlayer> player;
    Ref<CompactCityHud> hud;

private:
    void Prepare() final;
    void LogCircumstances() const final;
    Routine AwaitDeparture(double pauseSeconds);
    std::filesystem::path PicturePath(const std::string& name, const ShotStyle& style) const;

    std::optional<Credentials> heldFixture;
};

} // namespace Zolvan
