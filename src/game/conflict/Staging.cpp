/*
 * Small helpers that suit being called every frame, since repeating a call with the same arguments
 * changes nothing. Without a main camera a label keeps its rotation.
 */
#include "game/conflict/Staging.h"

#include "engine/audio/AudioSource.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"

namespace Zolvan {

void Bend(SceneObject& joint, float x, float y, float z)
{
    joint.SetLocalRotation(Quat::Euler(x, y, z));
}

void FaceScreen(SceneObject& label)
{
    if (const Ref<Camera> camera = Camera::Main())
        label.SetRotation(camera->Rotation());
}

void KeepPlaying(AudioSource& loop, bool on)
{
    if (!on)
        loop.Stop();
    else if (!loop.IsPlaying())
        loop.Play();
}

} // namespace Zolvan
