#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

/// Makes the citizen of its object one who sways on the spot, and only at night.
class UnsteadyVisitor final : public Component {
private:
    void OnLate() override;
};

} // namespace Zolvan
