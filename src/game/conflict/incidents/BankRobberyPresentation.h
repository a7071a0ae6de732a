#pragma once

#include "engine/scene/Component.h"

namespace Zolvan {

class AudioSource;
class CityIncident;
class Renderer;

/// The bank's alarm lamps and bell.
class BankRobberyPresentation final : public Component {
public:
    Ref<CityIncident> incident;
    std::vector<Ref<Renderer>> alarmLamps;
    Ref<AudioSource> alarmSound;

private:
    void OnFrame() override;
    void OnDisabled() override;
};

} // namespace Zolvan
