#pragma once

#include "engine/ui/UiGraphic.h"

namespace Zolvan {

/// How an image is cut and finished, in canvas units. A picture gets no border and no shadow.
struct UiPlate {
    /// Corners never exceed half the shorter side, so this radius makes a circle or a pill.
    static constexpr float Round = 1e6f;

    float cornerRadius = 0;
    float borderWidth = 0;
    Color borderColor{1, 1, 1, 0.12f};
    float shadow = 0; ///< How far a soft shadow reaches.
    float sheen = 0;  ///< How much lighter the top is than the bottom, 0 to 1.

    bool operator==(const UiPlate&) const = default;
};

/// A coloured plate, or with a `texture` a picture multiplied by `color`.
class UiImage final : public UiGraphic {
public:
    UiPlate plate;
    std::shared_ptr<Texture> texture;
    Rect uv{0, 0, 1, 1};
    /// The share that is drawn, from the left: less than 1 makes a progress bar.
    float fillAmount = 1;

    std::shared_ptr<Texture> MainTexture() const override { return texture; }

private:
    struct Look {
        UiPlate plate;
        const Texture* texture = nullptr;
        Rect uv;
        float fillAmount = 1;

        bool operator==(const Look&) const = default;
    };

    void BuildMesh(UiMesh& mesh, const Rect& rect) override;
    bool NoteChanges() override;

    Look noted;
};

} // namespace Zolvan
