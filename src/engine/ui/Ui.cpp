/*
 * Ties the interface to the frame loop through one static object. In the Input phase it advances
 * the input script, begins the input frame and routes the events; in the Layout phase it brings
 * the overlay up to date. Hit tests collect a draw list of their own, by the same walk as drawing,
 * so they see the scene as it stands at the call.
 */
#include "engine/ui/Ui.h"

#include "engine/core/Application.h"
#include "engine/core/Environment.h"
#include "engine/input/Input.h"
#include "engine/input/InputScript.h"
#include "engine/os/SdlInput.h"
#include "engine/os/Window.h"
#include "engine/scene/FrameLoop.h"
#include "engine/ui/UiBatcher.h"
#include "engine/ui/UiEventRouter.h"
#include "engine/ui/UiGraphic.h"
#include "engine/ui/UiInputField.h"

namespace Zolvan::Ui {
namespace {

bool fieldTookKeys = false;

class System : public Tracked {
public:
    System()
    {
        Window::SetEventHandler(SdlInput::Translate);
        if (const auto path = Environment::Get("ZOLVAN_INPUT_FILE");
            path && Application::IsDevelopmentBuild())
            InputScript::Shared().Follow(*path);
        FrameLoop::On(FramePhase::Input).Subscribe(*this, &System::ReadInput);
        FrameLoop::On(FramePhase::Layout).Subscribe(*this, &System::Draw);
    }

private:
    void ReadInput()
    {
        InputScript::Shared().Advance(Clock::Real());
        Input::BeginFrame();
        // Noted before routing, since an Escape or Enter routed below blurs the field at once.
        fieldTookKeys = bool(UiInputField::Focused());
        router.Route(Input::Events());
    }

    void Draw()
    {
        if (!Window::IsOpen())
            return;
        SdlInput::SetPointerCaptured(Input::PointerCaptured());
        batcher.Update();
    }

    UiEventRouter router;
    UiBatcher batcher;
};

} // namespace

void Install()
{
    // Built by the first call only, so calling again subscribes nothing twice.
    static System system;
}

std::vector<Ref<SceneObject>> HitsAt(Vec2 screenPoint)
{
    static UiDrawList list;
    const auto& items = list.Collect();
    std::vector<Ref<SceneObject>> hits;
    // Items come bottom first, so walking backwards puts the topmost hit at the front.
    for (auto item = items.rbegin(); item != items.rend(); ++item)
        if (item->takesHits && item->placement.Contains(screenPoint) &&
            (!item->clip || item->clip->Contains(screenPoint)))
            hits.emplace_back(item->graphic->Object());
    return hits;
}

bool IsTyping()
{
    return fieldTookKeys || UiInputField::Focused();
}

} // namespace Zolvan::Ui
