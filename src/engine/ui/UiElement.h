#pragma once

#include "engine/ui/UiRect.h"

namespace Zolvan {

/// A component that lives on an interface rectangle.
class UiElement : public Component {
public:
    UiRect& Frame() const { return UiRect::Of(Object()); }
};

} // namespace Zolvan
