#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

/// The interior of a mall. It gives all its signs one material.
class MallInteriorSite final : public Component {
public:
    int venueIndex = 0;
    int floors = 1;

private:
    void OnCreated() override;
};

} // namespace Zolvan
