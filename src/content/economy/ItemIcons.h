#pragma once

#include <memory>

namespace Zolvan {

class Texture;

/// The backpack's picture of an item, 1 to 10. It is painted when it is first shown.
std::shared_ptr<Texture> ItemIcon(int itemId);

} // namespace Zolvan
