#pragma once

#include "engine/core/Bounds.h"
#include "engine/render/Material.h"
#include "game/population/animals/CityAnimalKind.h"

#include <array>

namespace Zolvan {

class Mesh;
class ObjectTemplate;

/// The order of a model's joints. Each leg has an upper joint, a lower joint and a foot.
namespace AnimalJoint {
constexpr int Root = 0;
constexpr int Head = 1;
constexpr int Tail = 2;
constexpr int FirstLeg = 3;
constexpr int PerLeg = 3;
constexpr int FirstOfTrunk = 15;
/// The share of its length to which a standing leg is stretched.
constexpr float StandingReach = 0.96f;
} // namespace AnimalJoint

struct NaturalAnimalModel {
    /// A model that brings `AnimalClips` of its own. Without it the skeleton below is posed by
    /// code.
    std::shared_ptr<ObjectTemplate> modelTemplate;
    Bounds bounds;
    CityAnimalKind kind = CityAnimalKind::Cat;
    std::array<std::shared_ptr<Mesh>, 3> lods;
    MaterialList materials;
    std::vector<Vec3> pivots; ///< In the model's frame.
    std::vector<int> parents; ///< Negative for a joint that hangs from the model itself.
    float legHeight = 0;
    int legCount = 0;
};

struct NaturalAnimalCatalog {
    static constexpr const char* Path = "NaturalAnimals";

    std::vector<NaturalAnimalModel> models;
};

} // namespace Zolvan
