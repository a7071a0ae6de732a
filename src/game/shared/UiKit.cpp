/*
 * Builds interface elements with a shared look under a given parent. The widget builders start
 * from `Box`, which creates a child object with a placed rectangle, and add an image, a text or a
 * control to it; larger ones are put together from smaller ones, as `Button` is from `Fill` and
 * `Label`. They return a reference to the new component, so a caller can go on adjusting it. The
 * remaining helpers restyle, show, hide or scale elements that already exist.
 */
#include "game/shared/UiKit.h"

#include "engine/ui/UiMask.h"
#include "game/shared/Layers.h"

#include <algorithm>

namespace Zolvan::UiKit {
namespace {

constexpr UiPlate CardPlate{.cornerRadius = 20,
                            .borderWidth = 1.5f,
                            .borderColor = {0.45f, 0.8f, 0.8f, 0.16f},
                            .shadow = 14,
                            .sheen = 0.025f};
constexpr UiPlate ButtonPlate{.cornerRadius = 13,
                              .borderWidth = 1.5f,
                              .borderColor = {0.6f, 0.95f, 0.95f, 0.16f},
                              .sheen = 0.05f};
constexpr float InsetRadius = 12;
constexpr Vec2 CaptionMargin{6, 3};
constexpr float FieldPadding = 16;
constexpr float SmallestScale = 0.2f;
/// What the HUD's top row needs: its buttons, the clock and the health bar side by side.
constexpr float NarrowestScreen = 1800;

} // namespace

UiCanvas& Canvas(Node node, int sortingOrder)
{
    node.object.SetLayer(Layers::UI);
    UiRect::Of(node.object);
    // A second call on the same node reuses its canvas and only changes the settings.
    UiCanvas& canvas = node.object.GetOrAdd<UiCanvas>();
    canvas.overrideSorting = true;
    canvas.sortingOrder = sortingOrder;
    canvas.minimumWidth = NarrowestScreen;
    return canvas;
}

UiRect& Box(Node parent, std::string name, Vec2 position, Vec2 size, Vec2 anchor)
{
    UiRect& rect = parent.object.CreateChild(std::move(name)).Add<UiRect>();
    rect.Place(position, size, anchor);
    return rect;
}

UiRect& Cover(Node parent, std::string name)
{
    UiRect& rect = Box(parent, std::move(name), {}, {});
    rect.Stretch();
    return rect;
}

UiImage& Fill(Node node, Color color, float cornerRadius)
{
    UiImage& image = node.object.Add<UiImage>();
    image.color = color;
    image.plate.cornerRadius = cornerRadius;
    return image;
}

UiImage& Card(Node parent, std::string name, Vec2 position, Vec2 size, Vec2 anchor, Color color)
{
    UiImage& card = Fill(Box(parent, std::move(name), position, size, anchor), color);
    // Assigning the whole plate also replaces the corner radius that `Fill` has just set.
    card.plate = CardPlate;
    return card;
}

UiImage& Inset(Node parent, std::string name, Vec2 position, Vec2 size, Color color)
{
    return Fill(Box(parent, std::move(name), position, size), color, InsetRadius);
}

UiText& Label(Node parent, std::string text, Vec2 position, Vec2 size, float fontSize, Vec2 anchor)
{
    UiText& label = Box(parent, "Label", position, size, anchor).Object().Add<UiText>();
    label.text = std::move(text);
    label.style.fontSize = fontSize;
    label.style.alignment = TextAlignment::MiddleCenter;
    // Text lets hits through, so a caption does not catch those meant for the control beneath it.
    label.takesHits = false;
    return label;
}

UiText& LeftLabel(Node parent, std::string text, Vec2 position, Vec2 size, float fontSize,
                  Vec2 anchor)
{
    UiText& label = Label(parent, std::move(text), position, size, fontSize, anchor);
    label.style.alignment = TextAlignment::MiddleLeft;
    return label;
}

UiText& Title(Node parent, std::string text, Vec2 position, Vec2 size, float fontSize)
{
    UiText& title = Label(parent, std::move(text), position, size, fontSize);
    title.style.bold = true;
    title.color = UiTheme::Heading;
    return title;
}

UiText& Outlined(UiText& text)
{
    text.outlineColor = UiTheme::Outline;
    return text;
}

UiText& Backed(UiText& text)
{
    text.plateColor = UiTheme::Overlay.WithAlpha(0.74f);
    return text;
}

UiButton& Button(Node parent, std::string caption, Vec2 position, Vec2 size,
                 std::function<void()> action, Vec2 anchor, float fontSize)
{
    // The caption doubles as the object's name, so it is copied here and moved only into the label
    // below.
    UiRect& rect = Box(parent, caption, position, size, anchor);
    Fill(rect, UiTheme::Button).plate = ButtonPlate;
    UiRect& captionRect = Label(rect, std::move(caption), {}, {}, fontSize).Frame();
    captionRect.Stretch();
    // Opposite offsets inset the caption on all sides: 6 at left and right, 3 at top and bottom.
    captionRect.SetOffsets(CaptionMargin, -CaptionMargin);

    UiButton& button = rect.Object().Add<UiButton>();
    // An empty `std::function` throws when called, so it is not subscribed.
    if (action)
        button.Clicked.Subscribe(button, std::move(action));
    return button;
}

void Select(const UiButton& button, bool selected)
{
    button.Background().color = selected ? UiTheme::Selected : UiTheme::Button;
}

UiInputField& InputField(Node parent, std::string name, Vec2 position, Vec2 size, float fontSize,
                         int characterLimit, std::string placeholder, Vec2 anchor)
{
    UiRect& rect = Box(parent, std::move(name), position, size, anchor);
    Fill(rect, UiTheme::Field, InsetRadius).plate.borderWidth = 1.5f;
    // A field of 300 by 50 leaves 268 by 46 for its text.
    const Vec2 textSize{size.x - 2 * FieldPadding, size.y - 4};

    UiInputField& field = rect.Object().Add<UiInputField>();
    field.characterLimit = characterLimit;
    field.label = LeftLabel(rect, {}, {}, textSize, fontSize);
    // Without a text no placeholder object is made, so code that uses `field.placeholder` has to
    // allow for its absence.
    if (!placeholder.empty()) {
        field.placeholder = LeftLabel(rect, std::move(placeholder), {}, textSize, fontSize - 1);
        field.placeholder->color = UiTheme::Muted.WithAlpha(0.8f);
    }
    return field;
}

// Returns the fill and not the track, so the caller can set `fillAmount` directly; it starts
// empty. Moving or hiding the whole bar has to be done on the fill's parent.
UiImage& Bar(Node parent, std::string name, Vec2 position, Vec2 size, Vec2 anchor)
{
    UiRect& track = Box(parent, std::move(name), position, size, anchor);
    Fill(track, UiTheme::Track, UiPlate::Round).takesHits = false;
    UiImage& fill = Fill(Cover(track, "Fill"), UiTheme::Accent, UiPlate::Round);
    fill.takesHits = false;
    fill.fillAmount = 0;
    return fill;
}

UiScrollView& ScrollView(Node parent, std::string name, Vec2 position, Vec2 size)
{
    SceneObject& object = Inset(parent, std::move(name), position, size).Object();
    object.Add<UiMask>();
    UiScrollView& view = object.Add<UiScrollView>();
    // The content starts at the size of the view and does not grow by itself here. With anchor and
    // pivot both at the top, added height extends downwards.
    view.content = Box(object, "Content", {}, size, Anchor::Top);
    view.content->pivot = Anchor::Top;
    return view;
}

Ref<UiGroup> Group(const Ref<SceneObject>& object)
{
    // A missing object gives a null group, which `Show` accepts and ignores.
    return object ? Ref(object->GetOrAdd<UiGroup>()) : nullptr;
}

void Show(const Ref<UiGroup>& group, bool shown)
{
    if (group)
        group->Show(shown);
}

void SetActive(Node node, bool active)
{
    node.object.SetActive(active);
}

void FitToParent(UiRect& panel, float margin)
{
    // The panel needs a parent and a size other than zero. With a margin of 20, a parent of 840 by
    // 840 leaves room for 800 by 800; a panel of 1000 by 800 then has the ratios 0.8 and 1 and is
    // scaled by 0.8. It is never enlarged, and below a scale of 0.2 it is left to overflow.
    const Vec2 room = UiRect::Of(*panel.Object().Parent()).Extent() - Vec2::One * (2 * margin);
    const Vec2 ratio = room / panel.size;
    panel.scale = Vec2::One * std::clamp(std::min(ratio.x, ratio.y), SmallestScale, 1.0f);
}

} // namespace Zolvan::UiKit
