#pragma once

#include "engine/core/Vec3.h"

#include <array>

/// Where the sites stand that are both built in a chunk and marked in the map scene.
namespace Zolvan::Landmarks {

/// A dam runs due north.
struct Dam {
    static constexpr float HalfWidth = 12;

    const char* id;
    const char* title;
    float x;
    float south;
    float north;
};

constexpr std::array<Dam, 4> Dams{{{"kirov", "Западная дамба", -1650, 510, 1230},
                                   {"kremlin", "Кремлёвская дамба", -400, 510, 1440},
                                   {"third", "Третья дамба", 3350, 720, 1230},
                                   {"east", "Восточная дамба", 4600, 720, 1230}}};

/// A visitor stands at `approach` and looks north at the facade.
struct Campus {
    const char* id;
    /// The university's id, which ends the id of its chunk.
    const char* university;
    const char* title;
    Vec3 approach;

    constexpr Vec3 Facade() const { return approach + Vec3{0, 0, 8}; }
};

constexpr std::array<Campus, 5> Campuses{{
    {"kfu", "kfu", "КФУ · главный корпус", {660, -14, -440}},
    {"kai", "kai", "КАИ · главный корпус", {700, -14, -60}},
    {"kgeuA", "kgeu", "КГЭУ · корпус А", {-900, -14, 2300}},
    {"kgeuD", "kgeu", "КГЭУ · корпус Д", {-800, -14, 2300}},
    {"kgeuV", "kgeu", "КГЭУ · корпус В", {-700, -14, 2300}},
}};

constexpr Vec3 TandemApproach{-130, -14, 2600};
constexpr Vec3 TandemFacade{-130, -14, 2610.2};

} // namespace Zolvan::Landmarks
