#pragma once

#include "engine/scene/Component.h"
#include "game/characters/appearance/CitizenFaceCatalog.h"

namespace Zolvan {

class MeshRenderer;
class SkinRenderer;
struct CharacterCustomizationCatalog;
struct CharacterProfile;

/// A figure's face, hair and eyes. While it is seen it blinks, smiles, speaks and glances about.
class CitizenFacePresentation final : public Component {
public:
    /// The visual's face, made at the first call. Empty for a robot, a visual without "HeadRig",
    /// and when there is no catalog.
    static Ref<CitizenFacePresentation> Ensure(SceneObject& visual);

    explicit CitizenFacePresentation(std::shared_ptr<const CitizenFaceCatalog> looks)
        : catalog(std::move(looks))
    {
    }

    void SetIdentity(int gender, int style);
    void SetCustomization(const CharacterProfile& profile,
                          const CharacterCustomizationCatalog& palette);

    /// What the garment shows where the body is bare.
    const std::shared_ptr<Material>& BodySkin() const { return bodySkin; }
    /// The index of the look in the catalog.
    int Appearance() const { return appearance; }
    /// How far the eyes are closed, 0..1.
    float Blink() const { return blink; }

private:
    template <class T>
    using Levels = std::array<Ref<T>, FigureDetail::LevelCount>;

    void OnLate() override;
    int LateOrder() const override;

    void Initialize(SceneObject& head);
    void SetBodySkin(std::shared_ptr<Material> skin);

    std::shared_ptr<const CitizenFaceCatalog> catalog;
    Levels<SkinRenderer> faces;
    Levels<MeshRenderer> hair;
    Levels<MeshRenderer> eyes;
    std::shared_ptr<Material> bodySkin;
    Vec3 gaze;
    float phase = 0; ///< Seconds; keeps neighbours from blinking together.
    float blink = 0;
    float expression = 0;
    int appearance = 0;
};

} // namespace Zolvan
