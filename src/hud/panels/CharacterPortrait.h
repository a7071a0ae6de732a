#pragma once

#include "engine/core/Ref.h"

#include <memory>

namespace Zolvan {

class Camera;
class SceneObject;
class Texture;
struct CharacterLookCatalog;
struct CharacterProfile;

/// A figure far below the city, with a camera and a light of its own that draw it into a texture.
class CharacterPortrait {
public:
    static constexpr int Width = 390;
    static constexpr int Height = 640;

    /// Builds the rig under `root`, hidden.
    CharacterPortrait(SceneObject& root, std::shared_ptr<const CharacterLookCatalog> catalog);

    const std::shared_ptr<Texture>& Picture() const;
    void SetShown(bool shown);
    void Dress(const CharacterProfile& profile);

private:
    std::shared_ptr<const CharacterLookCatalog> catalog;
    Ref<SceneObject> root;
    Ref<SceneObject> model;
    Ref<Camera> camera;
};

} // namespace Zolvan
