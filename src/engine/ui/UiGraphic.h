#pragma once

#include "engine/ui/UiElement.h"
#include "engine/ui/UiMesh.h"

#include <memory>

namespace Zolvan {

class Texture;

/// Something the interface draws. Derive from it and fill `BuildMesh` for a custom shape.
class UiGraphic : public UiElement {
public:
    Color color{1, 1, 1, 1};
    /// Whether pointers hit its rectangle. A fully transparent graphic is hit all the same.
    bool takesHits = true;

    /// Has the mesh rebuilt before it is next drawn. Changes of size and `color` need no call.
    void Invalidate() { stale = true; }

    /// Empty for plain colour.
    virtual std::shared_ptr<Texture> MainTexture() const { return nullptr; }

    /// Rebuilt only when something that shapes it has changed.
    const UiMesh& MeshFor(const UiPlacement& placement);
    /// Differs between any two builds, of this graphic or another.
    uint64_t MeshRevision() const { return revision; }

protected:
    /// Fills an empty mesh for the local rectangle `rect`.
    virtual void BuildMesh(UiMesh& mesh, const Rect& rect) = 0;
    /// Asked before every draw: true when a field that shapes the mesh changed since last time.
    virtual bool NoteChanges() { return false; }

private:
    UiMesh built;
    Rect builtRect;
    Color builtColor;
    uint64_t revision = 0;
    bool stale = true;
};

} // namespace Zolvan
