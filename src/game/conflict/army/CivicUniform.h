#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

class Material;

/// Dresses a citizen who guards or staffs the prison or a base.
class CivicUniform final : public Component {
public:
    std::shared_ptr<Material> cloth;
    int style = 5; ///< A look of the garment catalog.

private:
    void OnLate() override;

    bool ready = false;
};

} // namespace Zolvan
