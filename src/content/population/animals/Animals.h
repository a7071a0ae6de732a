#pragma once

namespace Zolvan {

class SceneObject;

/// The catalog of models, and the templates "ZooLineUp" and "PetLineUp" for pictures.
void RegisterAnimals();

/// The animals that live in that chunk, if any do.
void AddAnimals(SceneObject& chunk);

} // namespace Zolvan
