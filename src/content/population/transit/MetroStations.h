#pragma once

#include "content/kit/MeshBuilder.h"

namespace Zolvan {

class SceneObject;
struct MetroStation;

namespace MetroStations {

/// Of a hall, in the platform's frame.
constexpr float HalfWidth = 9.4f;
constexpr float HalfLength = 50;
constexpr float TrackBed = -1.3f;

/// Both tracks, along z.
void DrawRails(MeshBuilder& mesh, float length);

/// Adds the station's hall, its floor and its street pavilion, and names them in the record.
void Build(SceneObject& line, MetroStation& station, Color accent);

/// Walls up the tunnel mouths at a terminus: -1 those behind it, 1 those ahead.
void CloseEnd(const MetroStation& station, float end);

} // namespace MetroStations

} // namespace Zolvan
