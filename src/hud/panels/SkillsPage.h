#pragma once

#include "game/shared/UiKit.h"

#include <array>

namespace Zolvan {

class NetworkProgression;

/// The six skills with their levels, effects and sources, and the button that starts a practice.
class SkillsPage {
public:
    SkillsPage(SceneObject& page, NetworkProgression& progression);

    SceneObject& Page() const { return *page; }
    void Refresh();

private:
    struct Row {
        Ref<UiText> label;
        Ref<UiImage> bar;
    };

    void RefreshBaseSkills();
    void RefreshTechniques();
    void RefreshPractice();

    Ref<SceneObject> page;
    Ref<NetworkProgression> progression;
    std::array<Row, 6> rows;
    Ref<UiButton> practice;
};

} // namespace Zolvan
