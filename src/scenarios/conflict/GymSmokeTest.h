#pragma once

#include "game/session/progression/NetworkProgression.h"
#include "scenarios/conflict/ConflictSmokeTest.h"

namespace Zolvan {

/// A test of one of the gym's lessons. It hosts, except on a phone.
class GymSmokeTest : public ConflictSmokeTest {
protected:
    static constexpr int LessonPoints = 25;

    /// `lesson` names the fixture file and the pictures.
    Routine Join(std::string lesson)
    {
        UseVenueStyles(lesson);
        co_await Connect("HostButton", lesson + "-fixture.json");
        co_await EnterWorld("AUTH", 110);
        co_await Seconds(2);
    }

    Routine UntilLessonEnds(std::string label, double seconds)
    {
        return Until([this] { return !Progress().Training(); }, std::move(label), seconds);
    }

    Routine ShowSkillsAndLeave()
    {
        co_await PanelShot("skill", [this] { hud->OpenDevelopment(); });
        co_await LeaveVenue("GYM_EXIT");
    }

    bool Attack(CombatAction action) { return Combat().TryAttackOnServer(action, Vec3::Forward); }
    NetworkProgression& Progress() const { return Own<NetworkProgression>(); }
};

} // namespace Zolvan
