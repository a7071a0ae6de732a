/*
 * Finds UI elements below a node and tells how they appear on the screen. The lookups gather
 * components of one kind, filter them with Where and, if one result is wanted, pass the rest to
 * Single, so a missing or doubled element throws instead of being picked by chance.
 */
#include "scenarios/harness/Lookups.h"

#include "engine/os/Window.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Ui.h"

namespace Zolvan {

void Click(UiKit::Node root, std::string_view name)
{
    NamedBelow<UiButton>(root, name).Click();
}

std::vector<Ref<UiButton>> ShownButtons(UiKit::Node root)
{
    return Where(AllBelow<UiButton>(root),
                 [](const UiButton& button) { return button.Object().ActiveInHierarchy(); });
}

UiButton& ShownButton(UiKit::Node root, std::string_view name)
{
    // Hidden buttons of the same name are dropped before Single counts, so they do not make the
    // name ambiguous.
    const auto named = [name](const UiButton& button) { return button.Name() == name; };
    return *Single(Where(ShownButtons(root), named), name);
}

void ClickShown(UiKit::Node root, std::string_view name)
{
    ShownButton(root, name).Click();
}

UiButton& ButtonCaptioned(UiKit::Node root, std::string_view caption)
{
    const auto captioned = [caption](const UiButton& button) {
        // One text of the button is compared, even an inactive one, and it must equal the caption
        // in full.
        const auto label = button.Object().GetInChildren<UiText>(Inactive::Include);
        return label && label->text == caption;
    };
    return *Single(Where(AllBelow<UiButton>(root), captioned), caption);
}

std::vector<Ref<UiText>> ShownTexts(UiKit::Node root)
{
    return Where(AllBelow<UiText>(root),
                 [](const UiText& text) { return text.Object().ActiveInHierarchy(); });
}

bool ShowsText(UiKit::Node root, std::string_view part)
{
    return std::ranges::any_of(ShownTexts(root), [part](const Ref<UiText>& shown) {
        return shown->text.find(part) != std::string::npos;
    });
}

bool TextFits(const UiText& text, float tolerance)
{
    // With an extent of 40 and a tolerance of 1, text that wants 41 fits and text that wants 42
    // does not.
    return text.PreferredHeight() <= text.Require<UiRect>().Extent().y + tolerance;
}

Rect ScreenRect(UiKit::Node node)
{
    const auto corners = node.object.Require<UiRect>().ScreenCorners();
    return Rect::Between(corners[0], corners[2]);
}

bool OnScreen(UiKit::Node node, float tolerance)
{
    const Rect screen = Rect::Between(Vec2::Zero, Window::Size()).Grown(tolerance);
    return std::ranges::all_of(node.object.Require<UiRect>().ScreenCorners(),
                               [&screen](Vec2 corner) { return screen.Contains(corner); });
}

bool TopmostAtItsCentre(UiKit::Node node)
{
    const auto hits = Ui::HitsAt(node.object.Require<UiRect>().ScreenCenter());
    return !hits.empty() && hits.front()->IsUnder(node.object);
}

std::string TapPoint(UiKit::Node node)
{
    const Vec2 centre = node.object.Require<UiRect>().ScreenCenter();
    // In a window 1080 high, a centre at y 200.4 from the bottom is 879.6 from the top and is
    // written as 880.
    return fmt::format("{} {}", Math::RoundToInt(centre.x),
                       Math::RoundToInt(Window::Size().y - centre.y));
}

bool MaterialsSupported(const Renderer& renderer)
{
    // An empty slot fails before its shader is asked for; a renderer without slots passes.
    return std::ranges::all_of(renderer.materials, [](const auto& material) {
        return material && material->GetShader().Supported();
    });
}

} // namespace Zolvan
