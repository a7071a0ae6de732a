#pragma once

#include "engine/ui/UiButton.h"
#include "engine/ui/UiCanvas.h"
#include "engine/ui/UiGroup.h"
#include "engine/ui/UiImage.h"
#include "engine/ui/UiInputField.h"
#include "engine/ui/UiScrollView.h"
#include "engine/ui/UiText.h"
#include "game/shared/UiTheme.h"

#include <fmt/format.h>

#include <functional>

/// The blocks that every screen is built from. Positions are those of a block's centre, from the
/// `anchor` point of its parent, in canvas units with y up.
namespace Zolvan::UiKit {

/// An interface object, given as itself or as any of its components.
struct Node {
    Node(SceneObject& object) : object(object) {}
    Node(const Component& component) : object(component.Object()) {}
    template <class T>
    Node(const Ref<T>& reference) : Node(*reference)
    {
    }

    SceneObject& object;
};

/// Makes the object a canvas. Inside another canvas it keeps its rectangle and gets its own order.
UiCanvas& Canvas(Node node, int sortingOrder);

/// An empty rectangle.
UiRect& Box(Node parent, std::string name, Vec2 position, Vec2 size, Vec2 anchor = Anchor::Center);
/// An empty rectangle over the whole parent.
UiRect& Cover(Node parent, std::string name);

/// Gives a rectangle a plain colour, which takes pointer hits.
UiImage& Fill(Node node, Color color, float cornerRadius = 0);
/// A rounded plate with a rim and a shadow: the body of a panel or a floating card.
UiImage& Card(Node parent, std::string name, Vec2 position, Vec2 size, Vec2 anchor = Anchor::Center,
              Color color = UiTheme::Panel);
/// A flat rounded plate that sets a row apart inside a card.
UiImage& Inset(Node parent, std::string name, Vec2 position, Vec2 size,
               Color color = UiTheme::Inset);

/// White, centred, wrapping text on an object named "Label". It takes no hits.
UiText& Label(Node parent, std::string text, Vec2 position, Vec2 size, float fontSize,
              Vec2 anchor = Anchor::Center);
/// A label aligned to the left.
UiText& LeftLabel(Node parent, std::string text, Vec2 position, Vec2 size, float fontSize,
                  Vec2 anchor = Anchor::Center);
/// A bold label in the heading colour.
UiText& Title(Node parent, std::string text, Vec2 position, Vec2 size, float fontSize);
/// Outlines a text that stands directly over the world.
UiText& Outlined(UiText& text);
/// Puts a dark plate behind a text, on which it reads whatever the world shows there.
UiText& Backed(UiText& text);

/// Its object is named after the caption. The action may be empty; it is dropped with the button,
/// so whatever it captures must live as long. The caption follows the button's size.
UiButton& Button(Node parent, std::string caption, Vec2 position, Vec2 size,
                 std::function<void()> action = {}, Vec2 anchor = Anchor::Center,
                 float fontSize = 23);
/// Colours a button as the chosen one of its row, or as an ordinary one.
void Select(const UiButton& button, bool selected);

UiInputField& InputField(Node parent, std::string name, Vec2 position, Vec2 size, float fontSize,
                         int characterLimit, std::string placeholder = {},
                         Vec2 anchor = Anchor::Center);

/// A rounded track with a child "Fill", which is returned: set its `fillAmount`. It takes no hits.
UiImage& Bar(Node parent, std::string name, Vec2 position, Vec2 size, Vec2 anchor = Anchor::Center);

/// A masked view with an empty child "Content" as wide as itself; set `content->size.y`.
UiScrollView& ScrollView(Node parent, std::string name, Vec2 position, Vec2 size);

/// The object's group, added when it has none. Empty for an empty object.
Ref<UiGroup> Group(const Ref<SceneObject>& object);
/// Hides or shows without deactivating. An empty group is ignored.
void Show(const Ref<UiGroup>& group, bool shown);
void SetActive(Node node, bool active);

/// Formats into the text's own memory, so a steady frame allocates nothing.
template <class... Args>
void Print(UiText& label, fmt::format_string<Args...> format, Args&&... args)
{
    label.text.clear();
    fmt::format_to(std::back_inserter(label.text), format, std::forward<Args>(args)...);
}

/// Shrinks a centred panel as far as needed to keep `margin` units free around it in its parent.
void FitToParent(UiRect& panel, float margin = 16);

} // namespace Zolvan::UiKit
