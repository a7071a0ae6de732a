#pragma once

#include "engine/net/NetworkManager.h"
#include "hostile/CallKinds.h"

namespace Zolvan::Hostile {

/// A dedicated server on the city map, on a clock that moves only when it is told to. Loading the
/// city takes seconds, so all attacks share one; each brings characters of its own.
class Arena : public Tracked {
public:
    static constexpr double FrameSeconds = 1.0 / 30;

    Arena();
    ~Arena();

    NetworkServer& Server() const { return network->Server(); }
    const CallKinds& Calls() const { return *calls; }
    const std::vector<Vec3>& Landmarks() const { return landmarks; }

    /// Sets the calendar, on which the city's events depend, to noon of that day.
    static void SetDay(int day);
    void Step(double seconds = FrameSeconds);

    /// Takes the honest road from connecting to the spawn. Being turned away is a fault.
    ConnectionPtr Join(const std::string& ticket);
    /// Disconnects everyone, and waits until their characters are saved.
    void Empty();
    /// It is a fault, of that description, when the condition does not come true soon.
    void StepUntil(const std::function<bool()>& condition, std::string_view what);

private:
    Ref<NetworkManager> network;
    std::optional<CallKinds> calls;
    std::vector<Vec3> landmarks;
};

} // namespace Zolvan::Hostile
