#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace Zolvan {

struct WeaponSpec {
    uint16_t Id; ///< Also its inventory item; 0 is bare hands.
    std::string_view Name;
    int Damage;
    int Magazine;
    float Range;    ///< Metres.
    float Interval; ///< Seconds between attacks.
    float Reload;   ///< Seconds.
    int64_t Price;  ///< Kopeks.

    constexpr bool Firearm() const { return Magazine > 0; }
    constexpr bool Blade() const { return Id >= 7 && Id <= 9; }
};

namespace WeaponCatalog {

/// The only weapon that heats up, and the one issued to the police and the army.
inline constexpr uint16_t PersonalPistol = 3;
/// Fires for as long as the control is held.
inline constexpr uint16_t Automatic = 5;
inline constexpr uint16_t Gloves = 10;

inline constexpr WeaponSpec BareHands{0, "Без оружия", 12, 0, 1.65f, 0.45f, 0, 0};

inline constexpr std::array<WeaponSpec, 8> All{{
    {3, "Пистолет «Контур»", 24, 12, 65, 0.3f, 1.8f, 150'000},
    {4, "Пистолет «Искра»", 22, 10, 42, 0.32f, 1.6f, 120'000},
    {5, "ПП «Поток»", 13, 24, 32, 0.14f, 2.2f, 240'000},
    {6, "Карабин «Грань»", 32, 16, 85, 0.45f, 2.6f, 320'000},
    {7, "Катана «Течение»", 28, 0, 2.35f, 0.7f, 0, 140'000},
    {8, "Меч «Рубеж»", 36, 0, 2.55f, 1.05f, 0, 160'000},
    {9, "Короткий меч «Штрих»", 21, 0, 1.95f, 0.48f, 0, 90'000},
    {10, "Боксёрские перчатки", 15, 0, 1.65f, 0.42f, 0, 25'000},
}};

constexpr bool Valid(int id)
{
    return id >= All.front().Id && id <= All.back().Id;
}

/// Bare hands for an id that is no weapon.
constexpr const WeaponSpec& Get(int id)
{
    return Valid(id) ? All[static_cast<size_t>(id - All.front().Id)] : BareHands;
}

} // namespace WeaponCatalog

} // namespace Zolvan
