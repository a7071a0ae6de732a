/*
 * Poses a train's cars, doors and destination displays from the line's timetable, keeping only the
 * destination between calls. A hidden train is left as it was, and catches up in the first call
 * that shows it.
 */
#include "game/population/transit/MetroTrainVisual.h"

#include "engine/core/Text.h"
#include "engine/render/WorldText.h"
#include "game/population/transit/MetroLine.h"

namespace Zolvan {
namespace {

constexpr float DoorSlide = 0.66f;

} // namespace

void MetroTrainVisual::Present(const MetroLine& line, double time, int number, bool visible)
{
    Object().SetActive(visible);
    if (!visible)
        return;

    for (int car = 0; car < std::ssize(cars); ++car) {
        // Each car asks for its own place on the track, so the train bends through curves.
        const MetroPose pose = line.Evaluate(time, number, CarOffset(car));
        cars[car]->SetPose(pose.position, pose.rotation);
    }

    const MetroPose pose = line.Evaluate(time, number);
    for (size_t leaf = 0; leaf < doors.size(); ++leaf) {
        const float slide = leaf % 2 == 0 ? -DoorSlide : DoorSlide;
        doors[leaf]->SetLocalPosition(doorClosed.at(leaf) + Vec3::Forward * (slide * pose.doors));
    }

    // At an end station the next stop already lies the other way, so the displays turn over on
    // arrival.
    const MetroStation& terminus =
        pose.station < pose.next ? line.stations.back() : line.stations.front();
    // The displays are written only when the destination changes.
    if (destination == terminus.title)
        return;
    destination = terminus.title;
    for (const Ref<WorldText>& display : displays)
        display->text = Text::Upper(destination);
}

} // namespace Zolvan
