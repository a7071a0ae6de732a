#pragma once

#include "engine/render/Bitmap.h"

/// The tiling pictures of the shared materials. They are near white, to be tinted by vertex colour.
namespace Zolvan::SurfacePictures {

Bitmap Plaster();
Bitmap Ashlar();
Bitmap Limestone();
Bitmap Planks();
Bitmap Tiles();
Bitmap Seams();
Bitmap Paving();
Bitmap Asphalt();
Bitmap Grass();
Bitmap Leaves();
/// Fine grit, to be laid over another picture.
Bitmap Grain();

/// In these three, alpha is 1 on the glass and 0 on frame and wall.
Bitmap Window();
Bitmap Glazing();
Bitmap PanelWall();

} // namespace Zolvan::SurfacePictures
