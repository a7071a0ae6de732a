/*
 * Lists the kinds of animal, describes them for reflection and tells the large from the small.
 */
#pragma once

#include <boost/describe.hpp>
#include <cstdint>

namespace Zolvan {

enum class CityAnimalKind : uint8_t {
    Cat,
    Dog,
    Duck,
    Pigeon,
    Elephant,
    Giraffe,
    Tiger,
    Zebra,
    Lion,
    Hippo,
    Bear,
    Deer
};
BOOST_DESCRIBE_ENUM(CityAnimalKind, Cat, Dog, Duck, Pigeon, Elephant, Giraffe, Tiger, Zebra, Lion,
                    Hippo, Bear, Deer)

/// The zoo's animals.
constexpr bool IsLarge(CityAnimalKind kind)
{
    // Depends on the enum's order: a new small kind must stand before Pigeon.
    return kind > CityAnimalKind::Pigeon;
}

} // namespace Zolvan
