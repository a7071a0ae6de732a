#pragma once

namespace Zolvan {

class AudioSource;
class SceneObject;

// What the presentations of fights, roles and incidents share.

/// Sets a joint's local rotation from Euler angles in degrees.
void Bend(SceneObject& joint, float x, float y = 0, float z = 0);

/// Turns a floating label square to the screen.
void FaceScreen(SceneObject& label);

/// Starts a loop unless it is playing already, or stops it.
void KeepPlaying(AudioSource& loop, bool on);

} // namespace Zolvan
