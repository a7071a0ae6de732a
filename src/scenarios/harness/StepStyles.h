#pragma once

#include "engine/core/Vec3.h"

#include <boost/describe.hpp>

#include <optional>
#include <string>

namespace Zolvan {

/// The content of a fixture file. The two endpoints are optional.
struct Credentials {
    std::string login;
    std::string password;
    std::string backend;
    std::string gameHost;

    /// ZOLVAN_TEST_LOGIN and ZOLVAN_TEST_PASSWORD.
    static Credentials FromEnvironment();
};
BOOST_DESCRIBE_STRUCT(Credentials, (), (login, password, backend, gameHost))

/// An empty label leaves its check out.
struct TravelStyle {
    std::string requestLabel = "TRAVEL";
    std::string readyLabel = "STREAM_READY";
    double seconds = 30;
    double settleSeconds = 0.7;
    std::string arrivalLabel;
    float arrivalRadius = 2;
    Vec3 offset; ///< Added to the target, but not to the point that arrival is measured from.
    bool closesHud = false;
};

struct WalkStyle {
    float speed = 8;
    float tolerance = 0.25f;
    double seconds = 40; ///< For each goal, or for all of them together.
    bool secondsForAll = false;
    float longestFrame = 0.05f;
    float pullDown = 4; ///< Metres a second.
    double settleSeconds = 0;
    float lowestHeight = -Math::Infinity;
    float highestHeight = Math::Infinity;
    std::string blockedFormat = "Walk blocked at {}"; ///< The position, then the goal.
    std::string fallFormat = "Ground fall";
    /// When set, the quiet check in every frame that the walker is on and the streamer ready.
    std::string enabledLabel;
};

enum class EntryBy : uint8_t {
    Key,       ///< The interactor's own request, once the prompt offers the seat.
    Button,    ///< The prompt's button, likewise.
    RawRequest ///< At once, whatever the prompt shows.
};

/// An empty label leaves its check out, and its wait to the deadline.
struct EntryStyle {
    EntryBy by = EntryBy::Key;
    std::string promptLabel = "DOOR_PROMPT";
    double promptSeconds = 5;
    std::string seatedLabel = "SEATED";
    double seconds = 10;
};

struct DriveStyle {
    float radius = 4;
    float kph = 18;
    float approachKph = 9;
    float approachMetres = 15;
    float throttle = 0.38f;
    float brake = 0.5f;
    double seconds = 65;
    std::string blockedFormat = "Driving blocked at {}";
};

enum class CaptureLine : uint8_t { After, Before, None };

struct ShotStyle {
    /// Below the working folder; "{}" is the picture's name.
    std::string path = "{}.png";
    /// On a phone run, in the data folder. Empty to use `path` there too.
    std::string phoneFile;
    /// ZOLVAN_CAPTURE_DIR, or else the data folder, stands in for the working folder.
    bool inCaptureFolder = false;
    double leadSeconds = 0.3;
    double settleSeconds = 0;
    CaptureLine line = CaptureLine::After;
    /// Without graphics the step does nothing at all: no wait and no line.
    bool skippedInBatchMode = false;
    /// When set, the picture is the owner's camera alone, without the interface, at that size.
    std::optional<Vec2> offScreenSize;

    /// Taken at once, in the capture folder, without a line; and not at all without graphics.
    static ShotStyle Silent(const std::string& file, double settleSeconds = 0)
    {
        return {.path = file,
                .phoneFile = file,
                .inCaptureFolder = true,
                .leadSeconds = 0,
                .settleSeconds = settleSeconds,
                .line = CaptureLine::None,
                .skippedInBatchMode = true};
    }
};

} // namespace Zolvan
