#include "game/conflict/Staging.h"

#include "engine/audio/AudioSource.h"
#include "engine/render/Camera.h"
#include "game/session/player/NetworkPlayer.h"
#include "game/world/streaming/WorldChunkStreamer.h"

namespace Zolvan {

bool ViewerWithin(Vec3 point, float metres)
{
    const Ref<NetworkPlayer> viewer = WorldChunkStreamer::ActiveOwner();
    return viewer && Distance(viewer->Position(), point) < metres;
}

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
