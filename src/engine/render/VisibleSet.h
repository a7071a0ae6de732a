#pragma once

#include "engine/core/Bounds.h"

#include <functional>
#include <memory>
#include <vector>

namespace Zolvan {

class DetailGroup;
class Mesh;
class Renderer;
struct CameraView;

/// Culls the enabled renderers for one camera. It needs no graphics device.
class VisibleSet {
public:
    struct Entry {
        Renderer* renderer;
        Bounds bounds;
        /// False for one that is not seen itself, and may still cast a shadow into the view.
        bool inView;
        bool castsShadow = false;
    };

    /// Asked for a mesh whose bounds are not known yet; false leaves its renderer out for now.
    using Builder = std::function<bool(const std::shared_ptr<Mesh>&)>;

    static void Enlist(Renderer& renderer);
    static void Dismiss(Renderer& renderer);

    /// Collects what lies in range at its level of detail, and marks what is in view as visible.
    void Gather(const CameraView& view, const Builder& build);

    /// Valid until a renderer is destroyed.
    const std::vector<Entry>& Entries() const { return entries; }

private:
    /// What a renderer's level of detail lets it do in a view.
    struct Role {
        bool shows = false;
        bool casts = false;
    };

    static bool Measurable(const Renderer& renderer, const Builder& build);
    static Role RoleOf(const Renderer& renderer, const CameraView& view, const Builder& build);

    std::vector<Entry> entries;
};

} // namespace Zolvan
