/*
 * Switches a room's lamps on only while the main camera is inside, tested in the object's local
 * space at intervals.
 */
#include "game/economy/lifestyle/InteriorLamps.h"

#include "engine/render/Camera.h"

namespace Zolvan {

void InteriorLamps::OnFrame()
{
    constexpr double EvaluationSeconds = 0.2;
    if (!evaluation.TryStart(EvaluationSeconds))
        return;
    const Ref<Camera> camera = Camera::Main();
    lamps->SetActive(camera && room.Contains(Object().PointToLocal(camera->Position())));
}

} // namespace Zolvan
