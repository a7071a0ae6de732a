#pragma once

#include "engine/scene/Component.h"
#include "game/characters/appearance/GarmentCatalog.h"

namespace Zolvan {

class SkinRenderer;

/// Dresses a humanoid rig: hides its plain pieces and puts a skinned garment in their place.
class GarmentPresentation final : public Component {
public:
    /// The model's garments, put on at the first call. Empty for a robot, a model without the
    /// rig's names, and when there is no catalog.
    static Ref<GarmentPresentation> Ensure(SceneObject& model);

    /// Gives the model the garment and the face of a gender and a face style.
    static void Identity(SceneObject& model, int gender, int appearance);

    /// The parent's child of that name, created at that position if there is none.
    static SceneObject& Joint(SceneObject& parent, const std::string& name, Vec3 localPosition);

    explicit GarmentPresentation(std::shared_ptr<const GarmentCatalog> looks)
        : catalog(std::move(looks))
    {
    }

    /// Out in the cold, a look that covers arms and legs takes the place of one that does not, and
    /// anywhere else a coat is taken off. Players wear what they chose.
    bool dressesForWeather = false;

    /// `style` is clamped to the catalog; gender 1 is a woman. A `cloth` recolours the garment.
    void SetLook(int style, int gender, const std::shared_ptr<Material>& cloth = nullptr);
    void SetSkin(const std::shared_ptr<Material>& skin);

    int Style() const { return style; }
    const std::string& Title() const;
    bool FullBody() const { return catalog->fullBody; }

    Ref<SceneObject> Chest() const { return chest; }
    Ref<SceneObject> LeftWrist() const { return leftWrist; }
    Ref<SceneObject> RightWrist() const { return rightWrist; }

private:
    struct Choice {
        int style = 0;
        int gender = 0;
        std::shared_ptr<Material> cloth;
    };

    void OnFrame() override;

    void Initialize();
    std::vector<Ref<SceneObject>> BuildSkeleton();
    void DressAsAuthored(std::span<const Ref<Renderer>> plainPieces);
    bool AuthoredAsWoman() const;
    int StyleForWeather() const;
    std::shared_ptr<Material> WearerSkin() const;

    std::shared_ptr<const GarmentCatalog> catalog;
    std::array<Ref<SkinRenderer>, FigureDetail::LevelCount> garments;
    Ref<Renderer> oldHand; ///< Hidden; it tells the skin and the gender.
    std::vector<Ref<Renderer>> trousers;
    Ref<SceneObject> chest;
    Ref<SceneObject> leftWrist;
    Ref<SceneObject> rightWrist;
    Choice chosen;
    int style = 0; ///< What is worn.
};

} // namespace Zolvan
