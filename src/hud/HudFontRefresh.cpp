/*
 * Periodically binds unbound interface texts to one shared display, and unbinds them when the
 * component is destroyed.
 */
#include "hud/HudFontRefresh.h"

#include "engine/scene/Objects.h"
#include "engine/ui/UiInputField.h"
#include "engine/ui/UiText.h"
#include "game/shared/DedicatedServer.h"
#include "game/shared/LateStage.h"

namespace Zolvan {
namespace {

constexpr double ScanSeconds = 0.5;

} // namespace

void HudFontRefresh::OnLate()
{
    // A dedicated server draws nothing, so the component switches itself off.
    if (IsDedicatedServer())
        return SetEnabled(false);
    if (!displayFont || !nextScan.TryStart(ScanSeconds))
        return;
    // The pair with the full stop comes first, so "5 ₽." becomes "5 руб." without a doubled stop.
    if (!display)
        display = std::make_shared<UiTextDisplay>(
            UiTextDisplay{displayFont, {{"₽.", "руб."}, {"₽", "руб."}}});

    for (UiText& text : Objects::Each<UiText>(Inactive::Include)) {
        // Skipping bound texts keeps repeated scans from counting them again.
        if (text.display || text.Object().GetInParents<UiInputField>())
            continue;
        text.font = interfaceFont;
        text.display = display;
        ++refreshCount;
    }
}

int HudFontRefresh::LateOrder() const
{
    return LateStage::Hud + 1;
}

void HudFontRefresh::OnDestroyed()
{
    for (UiText& text : Objects::Each<UiText>(Inactive::Include))
        if (text.display == display)
            text.display = nullptr;
}

} // namespace Zolvan
