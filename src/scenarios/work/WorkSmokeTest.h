#pragma once

#include "scenarios/harness/SmokeTest.h"
#include "scenarios/work/WorkLookups.h"

namespace Zolvan {

class NetworkBusiness;
class NetworkProgression;

/// The opening and the steps that all scenarios of "-zolvan-work-smoke" share. Each scenario is a
/// class derived from this one; `WorkModes.cpp` says which mode word plays which, in what role.
class WorkSmokeTest : public SmokeTest {
public:
    enum class Role : uint8_t {
        Host,
        Client,
        Returning ///< A later process on the client's account.
    };

    Role role = Role::Client;

protected:
    using SmokeTest::Until;

    static constexpr double AnswerSeconds = 30;
    /// Inside the peace zone, far from every district that is streamed.
    static constexpr Vec3 KremlinPlaza{0, 0.2, -60};

    /// Starts with the player in the world and its work board loaded.
    virtual Routine Scenario() = 0;

    bool Hosts() const { return role == Role::Host; }
    NetworkBusiness& Business() const;
    NetworkProgression& Progress() const;

    /// A check that waits for the server's answer.
    Routine Until(Condition condition, std::string label)
    {
        return Until(std::move(condition), std::move(label), AnswerSeconds);
    }

    /// Logs "ZOLVAN_" and the marker, on which the runner starts the next process.
    static void Announce(std::string_view marker);
    /// On a host: the account service has every change of every character.
    Routine UntilSaved(std::string label, double seconds);

    /// Comes between a click and the check that it asked nothing of the server: whatever it did ask
    /// has its effect by then.
    Routine LetServerAct();

    /// Walks there, and counts the arrival as a check.
    Routine WalkTo(Vec3 goal);

    /// Takes a picture between two waits.
    Routine Picture(std::string name, double leadSeconds, double settleSeconds);
    Routine PresentationShot(std::string name, Vec3 eye, Vec3 target);

    /// One check for each text shown below the view.
    void CheckTexts(UiKit::Node view, const std::function<bool(const UiText&)>& fits,
                    const std::function<std::string(const UiText&)>& label);
    /// One check for each captioned button shown below the view.
    void CheckCaptionsFit(UiKit::Node view, std::string_view label);

private:
    Routine Script() final;
    std::string TimeoutDetail() const final;
};

} // namespace Zolvan
