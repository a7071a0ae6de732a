/*
 * Supplies the steps that a smoke test's script awaits: signing in, entering the world, moving the
 * player, sending requests and taking pictures. Most steps act on the game and then poll a
 * condition through `Until`, and a failed step throws. `Prepare` finds `network` and `ui`, which
 * the joining steps use. `EnterWorld`, or `AwaitPlayers` with a count above 0, then binds `player`
 * and `hud`, and this must come before steps that move the player, ask the server or aim the
 * camera. After a departure or a reconnect the script has to bind again.
 */
#include "scenarios/harness/SmokeTest.h"

#include "engine/audio/AudioListener.h"
#include "engine/core/Application.h"
#include "engine/core/Environment.h"
#include "engine/core/Files.h"
#include "engine/core/RecordJson.h"
#include "engine/net/NetworkTransform.h"
#include "engine/os/Device.h"
#include "engine/physics/Walker.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/PictureFile.h"
#include "game/characters/cameras/ThirdPersonCamera.h"
#include "game/characters/cameras/VehicleCameraController.h"
#include "game/characters/input/MobileJoystick.h"
#include "game/characters/motor/PlayerMotor.h"
#include "game/economy/business/NetworkBusiness.h"
#include "game/session/backend/BackendSettings.h"
#include "game/session/connection/AccountLoginUI.h"
#include "game/session/interaction/PlayerInteractor.h"
#include "game/session/player/NetworkWallet.h"
#include "game/session/progression/NetworkProgression.h"
#include "game/world/environment/WorldClimate.h"
#include "scenarios/harness/TestAccess.h"
#include "scenarios/harness/TestAudioSilence.h"

namespace Zolvan {
namespace {

constexpr double RequestRepeatSeconds = 1;
constexpr float NearClipShare = 0.015f;

// Keeps the table's order and passes over empty references and objects that have no NetworkPlayer,
// so the size of the result is a count of players only.
std::vector<Ref<NetworkPlayer>> PlayersOf(const SpawnedObjects& objects)
{
    std::vector<Ref<NetworkPlayer>> players;
    for (const Ref<NetworkObject>& object : objects)
        if (const auto player = object ? object->Get<NetworkPlayer>() : nullptr)
            players.push_back(player);
    return players;
}

void RequirePicture(const std::filesystem::path& path)
{
    // A file that cannot be read reaches the decoder as empty input, so a missing file and a
    // damaged one are both judged by what `Decode` returns.
    const std::optional<Bitmap> picture = PictureFile::Decode(Files::Read(path).value_or(""));
    if (!picture)
        throw std::runtime_error("No picture was written: " + path.string());

    const std::vector<uint8_t>& bytes = picture->bytes;
    // Compares the bytes with themselves shifted by one pixel. With 3 channels and 2 pixels, bytes
    // 3 to 5 are held against 0 to 2. If each pixel equals the next, all are equal, whatever the
    // colour. A picture of a single pixel has nothing to compare and counts as one colour.
    const bool eachPixelIsLikeTheNext =
        std::equal(bytes.begin() + picture->channels, bytes.end(), bytes.begin());
    if (eachPixelIsLikeTheNext)
        throw std::runtime_error("The picture is of one colour: " + path.string());
}

} // namespace

Credentials Credentials::FromEnvironment()
{
    // An unset variable gives an empty string and no failure here, so missing credentials show up
    // only once the sign-in is tried.
    return {Environment::Get("ZOLVAN_TEST_LOGIN").value_or(""),
            Environment::Get("ZOLVAN_TEST_PASSWORD").value_or("")};
}

void SmokeTest::Prepare()
{
    network = Objects::FindOnly<NetworkManager>();
    ui = Objects::FindOnly<NetworkConnectionUI>();
    // An unset port reads as 0 and leaves the port of `ui` as it was. The upper bound must be
    // tested before the cast, which would turn 65537 into 1.
    const int port = Environment::GetInt("ZOLVAN_SMOKE_PORT").value_or(0);
    if (setup.takesPort && port > 0 && port <= std::numeric_limits<uint16_t>::max())
        ui->port = uint16_t(port);
}

void SmokeTest::LogCircumstances() const
{
    if (ui && ui->Login() && ui->IsIdle())
        Log::Error("    not connected; the login panel says: {}", ui->Login()->Message());
}

bool SmokeTest::Silent()
{
    return TestAudioSilence::Active() && AudioListener::paused && AudioListener::volume == 0;
}

void SmokeTest::PressConnect()
{
    if (!PhoneMode())
        Press(mode == "host" ? "HostButton" : "ClientButton");
}

Task<Credentials> SmokeTest::TakeFixture(std::string file, std::string label, double seconds)
{
    const std::string path = Files::DataPath(file);
    // Waits for the login panel as well as the file, because taking the file uses it up: it should
    // go only when there is a panel to type into.
    co_await Until([&] { return Files::Exists(path) && ui->Login(); }, label, seconds);
    const auto credentials = RecordJson::Read<Credentials>(Files::Take(path).value_or(""));
    if (!credentials)
        throw std::runtime_error(file + " is not a fixture");
    co_return *credentials;
}

void SmokeTest::TypeCredentials(const Credentials& credentials)
{
    NamedBelow<UiInputField>(ui, "Login").SetValue(credentials.login);
    NamedBelow<UiInputField>(ui, "Password").SetValue(credentials.password);
}

void SmokeTest::SignIn(const Credentials& credentials)
{
    // The endpoints must be set before the button is pressed. Credentials without a backend leave
    // the present endpoints alone, including those from an earlier sign-in.
    if (!credentials.backend.empty())
        network->Require<BackendSettings>().SetDevelopmentEndpoints(credentials.backend,
                                                                    credentials.gameHost);
    TypeCredentials(credentials);
    Press("LoginButton");
}

Routine SmokeTest::JoinPublicGame(std::string fixtureFile)
{
    // The fixture file can be taken only once, so its contents are kept in `heldFixture` for later
    // joins by the same test. Off the phone nothing is held, and the environment is used.
    if (Device::IsPhone() && !heldFixture)
        heldFixture = co_await TakeFixture(fixtureFile, "ANDROID_FIXTURE", 30);
    SignIn(heldFixture.value_or(Credentials::FromEnvironment()));
    co_await EnterWorld("PUBLIC_JOIN", 150);
    co_await Until([this] { return Own<NetworkProgression>().EventNow() > 0; }, "SERVER_CLOCK", 30);
    co_await Seconds(2);
    hud->Close();
}

bool SmokeTest::WorldReady()
{
    // The streamer is looked up at each call and may be absent, which counts as not ready.
    const auto stream = WorldChunkStreamer::Active();
    return stream && stream->Ready() && stream->Owner();
}

Routine SmokeTest::EnterWorld(std::string label, double seconds)
{
    co_await Until(WorldReady, label, seconds);
    Bind(Stream().Owner());
}

Routine SmokeTest::EnterWorld()
{
    co_await Until(WorldReady);
    Bind(Stream().Owner());
}

Routine SmokeTest::AwaitPlayers(size_t count, std::string label, double seconds)
{
    co_await Until([&] { return Players().size() == count; }, label, seconds);
    // With a count of 0 there is no player to bind, and `player` and `hud` are not assigned anew.
    // They still refer to the former player until the next `Bind`.
    if (count > 0)
        Bind(OwnedPlayer());
}

void SmokeTest::Bind(Ref<NetworkPlayer> local)
{
    player = local;
    hud = player->Object().GetInChildren<CompactCityHud>(Inactive::Include);
}

Routine SmokeTest::CloseOnboarding()
{
    if (!hud || !hud->IdentityOpen())
        co_return;
    ButtonCaptioned(hud, "Позже / закрыть").Click();
    co_await NextFrame();
}

Routine SmokeTest::Leave(double pauseSeconds)
{
    // This is a plain function and no coroutine: the connection is cancelled at the call itself,
    // and the returned routine is only the wait that follows.
    ui->CancelAccountConnection();
    return AwaitDeparture(pauseSeconds);
}

Routine SmokeTest::PressDisconnect(double pauseSeconds)
{
    ui->disconnectButton->Click();
    return AwaitDeparture(pauseSeconds);
}

Routine SmokeTest::AwaitDeparture(double pauseSeconds)
{
    co_await AwaitPlayers(0);
    if (pauseSeconds > 0)
        co_await Seconds(pauseSeconds);
}

Routine SmokeTest::Reconnect(double pauseSeconds)
{
    co_await Leave(pauseSeconds);
    // The client's players may be gone before the connection screen is idle, so the new request
    // waits for both.
    co_await Until([this] { return ui->IsIdle(); });
    ui->RequestAccountConnection(false);
}

WorldChunkStreamer& SmokeTest::Stream()
{
    // Needs an active streamer. Code that may run without one has to ask
    // `WorldChunkStreamer::Active()` first, as `Walk` does.
    return *WorldChunkStreamer::Active();
}

std::vector<Ref<NetworkPlayer>> SmokeTest::Players() const
{
    return PlayersOf(network->Client().Objects());
}

std::vector<Ref<NetworkPlayer>> SmokeTest::ServerPlayers() const
{
    return PlayersOf(network->Server().Objects());
}

Ref<NetworkPlayer> SmokeTest::OwnedPlayer() const
{
    return Single(Where(Players(), [](const NetworkPlayer& known) { return known.IsOwner(); }));
}

Ref<NetworkPlayer> SmokeTest::RemotePlayer() const
{
    return Single(Where(Players(), [](const NetworkPlayer& known) { return !known.IsOwner(); }));
}

int64_t SmokeTest::Balance() const
{
    return Own<NetworkWallet>().BalanceKopeks();
}

bool SmokeTest::Settled()
{
    return Stream().Ready() && !Stream().TeleportPending();
}

Routine SmokeTest::Travel(Vec3 point, TravelStyle style, std::string name)
{
    if (style.closesHud)
        hud->Close();
    // The offset shifts only the place of the teleport, while arrival is measured from `point`
    // itself. A player left standing at an offset of 2 metres is 2 from the point, so
    // `arrivalRadius` must be larger than that.
    const bool accepted = Stream().DevelopmentTeleportTo(point + style.offset);
    // Without a request label a refused teleport does not end the step here, so the arrival label
    // is then what tells whether the player got there.
    if (!style.requestLabel.empty())
        Check(accepted, Fill(style.requestLabel, name));

    co_await Until(Settled, Fill(style.readyLabel, name), style.seconds);
    co_await Seconds(style.settleSeconds);

    if (!style.arrivalLabel.empty())
        Check(Distance(player->Position(), point) < style.arrivalRadius,
              Fill(style.arrivalLabel, name));
}

void SmokeTest::Place(Vec3 position, float yaw)
{
    // The controller is off while the pose is set, so it takes no part in the jump. It is enabled
    // afterwards whatever its state was before.
    player->characterController->SetEnabled(false);
    player->Object().SetPose(position, Quat::FromYaw(yaw));
    player->characterController->SetEnabled(true);
    player->cameraController->ResetView();
}

Routine SmokeTest::Warp(Vec3 position, float yaw, double settleSeconds)
{
    Place(position, yaw);
    co_await Seconds(settleSeconds);
}

Routine SmokeTest::Walk(std::vector<Vec3> goals, WalkStyle style)
{
    const double start = Clock::Real();
    for (const Vec3 goal : goals) {
        // The limit counts in real seconds. With three goals and 10 seconds, `secondsForAll` wants
        // the last goal reached 10 seconds after the start; otherwise each goal gets 10 of its
        // own.
        const double end = (style.secondsForAll ? start : Clock::Real()) + style.seconds;
        // The distance leaves out height, so a goal's y need not match the ground. Height is
        // watched separately by the two bounds below.
        while (FlatDistance(player->Position(), goal) > style.tolerance) {
            if (Clock::Real() > end)
                throw std::runtime_error(Fill(style.blockedFormat, player->Position(), goal));
            if (player->Position().y < style.lowestHeight ||
                player->Position().y > style.highestHeight)
                throw std::runtime_error(Fill(style.fallFormat, player->Position()));

            // This check reads the streamer, so a style with an `enabledLabel` needs one to be
            // active.
            if (!style.enabledLabel.empty())
                CheckQuietly(player->characterController->Enabled() && Stream().Ready(),
                             style.enabledLabel);

            // The player switches its motor back on whenever its state changes.
            player->motor->SetEnabled(false);
            // While the streamer is not ready the walker stands still, but the time limit runs on.
            // Where no streamer exists, it walks freely.
            if (!WorldChunkStreamer::Active() || Stream().Ready()) {
                // A long frame is cut short so that the walker does not leap. At speed 4 with
                // `longestFrame` 0.05, a frame of 0.5 seconds moves it 0.2 and not 2.
                const float seconds = std::min(Clock::Delta(), style.longestFrame);
                const Vec3 way = (goal - player->Position()).Flat();
                player->Object().SetRotation(Quat::LookRotation(way));
                // Clamping the way keeps the last step from overshooting the goal. The downward
                // pull is added after the clamp, so it takes nothing from the forward speed.
                player->characterController->Move(ClampLength(way, style.speed * seconds) +
                                                  Vec3::Down * (style.pullDown * seconds));
            }
            co_await NextFrame();
        }
    }
    player->motor->SetEnabled(true);
    // Sends the final pose at once, before the settling time begins.
    Own<NetworkTransform>().SendNow();
    if (style.settleSeconds > 0)
        co_await Seconds(style.settleSeconds);
}

Routine SmokeTest::Push(Vec3 velocity, double seconds)
{
    // Unlike `Walk`, this neither caps the frame time nor switches the motor off. A velocity of 2
    // for 1.5 seconds covers about 3, if nothing blocks the way.
    for (const double end = Clock::Real() + seconds; Clock::Real() < end;) {
        player->characterController->Move(velocity * Clock::Delta());
        co_await NextFrame();
    }
}

void SmokeTest::HoldJoystick(Vec2 offset, int pointer)
{
    const UiRect& area = player->joystick->Require<UiRect>();
    const Vec2 centre = area.LocalRect().Center();
    // The offset is added in the joystick's own units and only then converted to the screen. The
    // press at the centre has to come before the drag, and `ReleaseJoystick` needs the same
    // pointer.
    const PointerEvent drag{.pointerId = pointer, .position = area.ToScreen(centre + offset)};
    player->joystick->OnPointerDown({.pointerId = pointer, .position = area.ToScreen(centre)});
    player->joystick->OnDrag(drag);
}

void SmokeTest::ReleaseJoystick(int pointer)
{
    player->joystick->OnPointerUp({.pointerId = pointer});
}

Routine SmokeTest::DriveJoystick(Vec2 offset, double seconds, int pointer)
{
    HoldJoystick(offset, pointer);
    co_await Seconds(seconds);
    ReleaseJoystick(pointer);
}

void SmokeTest::RawRequest(const NetworkComponent& target)
{
    auto& request = TestAccess::RequestServerRpc(*player->interactor);
    request(target.NetObject());
}

Routine SmokeTest::RefusedRequest(Ref<NetworkComponent> target, double seconds, int times)
{
    const Ref<PlayerInteractor> interactor = player->interactor;
    // The counter must be read before anything is sent. From 3, with two requests, the wait ends
    // at 5. Away from the host the condition holds at once, and only the seconds given remain.
    const int before = interactor->ServerRejectedRequests();
    for (int sent = 0; sent < times; ++sent)
        RawRequest(*target);
    co_await AwaitRefusal(seconds, [&] {
        return !interactor->IsServer() || interactor->ServerRejectedRequests() >= before + times;
    });
}

Routine SmokeTest::AwaitSilentRefusal(double seconds)
{
    // The condition itself sends: it is tried again until the chat accepts the line. The end of
    // `ChatBusy` is then taken as the server's answer.
    co_await Until([this] { return player->TrySendChat("Проверка связи."); });
    co_await AwaitRefusal(seconds, [this] { return !player->ChatBusy(); });
}

void SmokeTest::Say(std::string_view line)
{
    CheckQuietly(player->TrySendChat(fmt::format("/g {}", line)), "CHAT_SENT");
}

Wait SmokeTest::Heard(std::string_view line)
{
    // The lambda keeps only a view of the line, so the caller's text must outlive the wait, as a
    // literal does. The body must match exactly, without the "/g " that `Say` puts in front.
    return Until([this, line] {
        return std::ranges::any_of(player->ChatLines(),
                                   [&](const CityChatLine& heard) { return heard.body == line; });
    });
}

Routine SmokeTest::WhenWorkIsFree(std::function<void()> request)
{
    co_await Until([this] { return !Own<NetworkBusiness>().WorkBusy(); });
    request();
}

Routine SmokeTest::RequestUntil(std::function<void()> request, Condition effect, std::string label,
                                double seconds)
{
    // Starting at 0 lets the first request go out as soon as the exchange is free.
    double nextRequest = 0;
    const auto askUntilShown = [&] {
        // The effect is tested first, so nothing is sent when it already shows. The request may be
        // sent several times, so it must bear repeating.
        if (effect())
            return true;
        if (Clock::Real() >= nextRequest && !Own<NetworkBusiness>().WorkBusy()) {
            // After a request at 10.0 the next goes no earlier than 11.0. If the exchange is busy
            // until 11.4, it goes then, and the second counts from there.
            nextRequest = Clock::Real() + RequestRepeatSeconds;
            request();
        }
        return false;
    };
    co_await Until(askUntilShown, label, seconds);
}

void SmokeTest::Daylight(float hour)
{
    WorldClimate::Active()->SetPreview(WorldSeason::Summer, WorldWeather::Sun, hour);
}

std::filesystem::path SmokeTest::PicturePath(const std::string& name, const ShotStyle& style) const
{
    // A phone's file name takes precedence over the other settings. An empty capture variable
    // counts as unset, and a `path` that is already absolute replaces the folder when joined to
    // it.
    if (!style.phoneFile.empty() && (PhoneMode() || Device::IsPhone()))
        return Files::DataPath(Fill(style.phoneFile, name));
    if (!style.inCaptureFolder)
        return std::filesystem::absolute(Fill(style.path, name));
    const std::string folder = Environment::Get("ZOLVAN_CAPTURE_DIR").value_or("");
    return std::filesystem::path(folder.empty() ? Files::DataFolder() : folder) /
           Fill(style.path, name);
}

Routine SmokeTest::Shot(std::string name, ShotStyle style)
{
    if (style.skippedInBatchMode && Application::IsBatchMode())
        co_return;
    if (style.leadSeconds > 0)
        co_await Seconds(style.leadSeconds);
    if (style.line == CaptureLine::Before)
        Mark("CAPTURE " + name);
    // A process that does not draw still logs the capture line and sleeps, so the runner sees the
    // same sequence.
    if (Graphics::Available()) {
        const std::filesystem::path path = PicturePath(name, style);
        // Removes the picture of an earlier run, which would otherwise pass `RequirePicture` even
        // if nothing new was written.
        std::filesystem::remove(path);
        if (style.offScreenSize)
            Graphics::SaveView(path, *player->localCamera, *style.offScreenSize);
        else
            Graphics::SavePicture(path);
        // The file may be read only once no picture is pending.
        co_await Until([] { return !Graphics::PicturesPending(); });
        RequirePicture(path);
    }
    co_await Seconds(style.settleSeconds);
    if (style.line == CaptureLine::After)
        Mark("CAPTURE " + name);
}

OnExit SmokeTest::Frame(Vec3 eye, Vec3 target)
{
    SceneObject& camera = player->localCamera->Object();
    std::vector<Ref<Component>> drivers = {camera.Get<ThirdPersonCamera>(),
                                           camera.Get<VehicleCameraController>()};
    // Keeps only the drivers that were enabled, so that the release does not switch on one that
    // was off before.
    drivers = Where(drivers, [](const Component& driver) { return driver.Enabled(); });
    for (const Ref<Component>& driver : drivers)
        driver->SetEnabled(false);
    camera.SetPosition(eye);
    camera.LookAt(target);
    // From afar, a walker's near plane leaves too little depth to keep the ground's layers apart.
    const Ref<Camera> view = player->localCamera;
    const float nearClip = view->nearClip;
    // The near plane only ever moves outwards. At a distance of 40 it becomes 0.6; at 10 the share
    // is 0.15, and a plane already at 0.3 stays.
    view->nearClip = std::max(nearClip, Distance(eye, target) * NearClipShare);
    // The references are copied because the result outlives this call, and each is tested because
    // the camera may be gone by then. The camera's position and rotation are not put back here.
    return OnExit([drivers, view, nearClip] {
        if (view)
            view->nearClip = nearClip;
        for (const Ref<Component>& driver : drivers)
            if (driver)
                driver->SetEnabled(true);
    });
}

Routine SmokeTest::FramedShot(std::string name, Vec3 eye, Vec3 target)
{
    // The named object lives in the coroutine until the shot is done. As a temporary it would give
    // the camera back before the picture was taken.
    const OnExit framed = Frame(eye, target);
    co_await Shot(name);
}

Routine SmokeTest::CheckLayout(Ref<SceneObject> view, std::string label)
{
    co_await NextFrame();
    // Only a text's first line goes into its label, so the log line stays whole. A text without a
    // line break is used entire, since `substr` then runs to the end.
    for (const Ref<UiText>& text : ShownTexts(view))
        Check(TextFits(*text),
              "TEXT_FITS_" + label + "_" + text->text.substr(0, text->text.find('\n')));
    Check(OnScreen(view), "PANEL_BOUNDS_" + label);
}

} // namespace Zolvan
