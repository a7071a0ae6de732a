#pragma once

#include "engine/ui/UiGraphic.h"

namespace Zolvan {

/// The Kremlin at dusk, seen across the river. It fills the screen while there is no world to see.
class LoginBackdrop final : public UiGraphic {
public:
    LoginBackdrop() { takesHits = false; }

private:
    void BuildMesh(UiMesh& mesh, const Rect& rect) override;
    bool NoteChanges() override;

    bool shown = true;
};

} // namespace Zolvan
