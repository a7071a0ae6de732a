#pragma once

#include "engine/ui/UiDrawList.h"

#include <memory>

namespace Zolvan {

class Texture;
class UiMesh;
struct OverlayMesh;

/// Turns the interface into the overlay's few batches, and leaves them be while nothing changes.
class UiBatcher {
public:
    /// True when the overlay had to be rebuilt.
    bool Update();

private:
    struct Drawn {
        UiDrawItem item;
        const UiMesh* mesh = nullptr;
        uint64_t revision = 0;
        std::shared_ptr<Texture> texture;

        bool operator==(const Drawn&) const = default;
    };

    static void Append(const Drawn& drawn, OverlayMesh& overlay);

    UiDrawList list;
    std::vector<Drawn> current;
    std::vector<Drawn> previous; ///< Only compared: what it points to may be gone.
};

} // namespace Zolvan
