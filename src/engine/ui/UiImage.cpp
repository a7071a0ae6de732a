/*
 * Builds a plate back to front: shadow, body, then border, or a picture laid over the body.
 */
#include "engine/ui/UiImage.h"

#include <algorithm>
#include <utility>

namespace Zolvan {
namespace {

constexpr float ShadowOpacity = 0.4f;

} // namespace

void UiImage::BuildMesh(UiMesh& mesh, const Rect& rect)
{
    const float share = std::clamp(fillAmount, 0.0f, 1.0f);
    const Rect filled{rect.x, rect.y, rect.width * share, rect.height};
    if (filled.width <= 0 || filled.height <= 0 || color.a <= 0)
        return;

    if (plate.shadow > 0 && !texture) {
        // A shadow of 8 shifts the dark shape by 2 and adds 4 to its corner radius.
        const Rect dropped{filled.x, filled.y - plate.shadow / 4, filled.width, filled.height};
        mesh.AddRoundedRect(dropped, plate.cornerRadius + plate.shadow / 2,
                            Color{0, 0, 0, ShadowOpacity * color.a}, plate.shadow * 2);
    }
    if (plate.cornerRadius > 0 || plate.sheen > 0) {
        const Color top = Lerp(color, Color{1, 1, 1, color.a}, plate.sheen);
        mesh.AddRoundedRect(filled, plate.cornerRadius, color, top, 0);
    } else {
        mesh.AddRect(filled, color);
    }
    // Given the whole rectangle, not the filled part, so a bar at 0.5 shows the picture's left
    // half instead of squeezing all of it in.
    if (texture)
        mesh.ProjectTexture(rect, uv);
    else if (plate.borderWidth > 0)
        mesh.AddRoundedBorder(filled, plate.cornerRadius, plate.borderWidth, plate.borderColor);
}

bool UiImage::NoteChanges()
{
    const Look look{plate, texture.get(), uv, fillAmount};
    // Stores the new look and compares the one it replaces.
    return std::exchange(noted, look) != look;
}

} // namespace Zolvan
