#pragma once

#include <cstdint>
#include <memory>
#include <string>

namespace Zolvan {

class Texture;

enum class ItemType : uint8_t { Medical, Quest, Weapon };

/// One kind of item.
struct ItemDefinition {
    uint16_t id = 1;
    std::string technicalName = "medkit"; ///< Unique without regard to case.
    std::string displayName = "Аптечка";
    std::shared_ptr<Texture> icon;
    int maximumStack = 5;
    ItemType type = ItemType::Medical;
    int healing = 40; ///< Health points that a medical item restores.

    bool IsValid() const;
};

} // namespace Zolvan
