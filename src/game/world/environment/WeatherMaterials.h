#pragma once

#include "engine/core/Ref.h"
#include "engine/render/Material.h"

#include <unordered_map>

namespace Zolvan {

class MeshRenderer;
class Scene;
class SceneObject;
class WorldClimate;

/// Gives the outdoor surfaces of the city's scenes, loaded now or later, copies of their materials
/// that take snow, rain and the seasons. The renderers get their own back when it ends.
class WeatherMaterials final : public Tracked {
public:
    explicit WeatherMaterials(const WorldClimate& climate);
    ~WeatherMaterials();

    int CopyCount() const { return int(copies.size()); }

private:
    struct Original {
        Ref<MeshRenderer> renderer;
        MaterialList materials;
    };

    void BindScene(Scene& scene);
    void BindBelow(SceneObject& object);
    void Bind(MeshRenderer& renderer);
    bool Eligible(const std::shared_ptr<Material>& material) const;
    const std::shared_ptr<Material>& CopyOf(const std::shared_ptr<Material>& source);
    void Prune(Scene& unloaded);

    /// It owns this.
    const WorldClimate& climate;
    std::unordered_map<std::shared_ptr<Material>, std::shared_ptr<Material>> copies;
    std::vector<Original> originals;
    /// The list that was bound last, and what it became: most renderers in a row share one.
    MaterialList lastList;
    MaterialList lastSwapped;
};

} // namespace Zolvan
