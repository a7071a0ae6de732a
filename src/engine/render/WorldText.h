#pragma once

#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace Zolvan {

class Font;

/// Draws text in its object's xy plane, to be read from the -z side. It needs no material, but
/// may be given one on "Zolvan/WorldSign" or "Zolvan/TextOverlay".
class WorldText final : public Renderer {
public:
    /// Lines are separated by '\n'.
    std::string text;
    /// The default font when null.
    std::shared_ptr<Font> font;
    Color color{1, 1, 1, 1};
    /// One em is `fontSize` x `characterSize` / 10 metres.
    float fontSize = 48;
    float characterSize = 0.05f;
    /// The point of the text's box that sits at the object: (0, 0) bottom left, (1, 1) top right.
    /// Its x also aligns the lines.
    Vec2 pivot{0.5f, 0.5f};
    bool bold = false;

    Font& ActiveFont() const;
    float EmSize() const { return fontSize * characterSize / 10; }
    void SetEmSize(float metres) { characterSize = metres * 10 / fontSize; }

    /// The box of all lines, in metres of the object's frame.
    Vec2 Size() const;
    Bounds WorldBounds() const override;

private:
    /// The laid-out text and its mesh, with what they were made from.
    struct Shaped;

    void OnCreated() override;
    const std::shared_ptr<Mesh>& MeshFor(const CameraView& view) override;
    Shaped& Shape() const;

    mutable std::shared_ptr<Shaped> shaped;
};

} // namespace Zolvan
