#pragma once

#include "engine/scene/Objects.h"
#include "game/shared/UiKit.h"

#include <ranges>
#include <stdexcept>

/// How smoke tests find things. Where one result is wanted, none or several throw.
namespace Zolvan {

class Renderer;

/// The items for which the predicate, which takes the component itself, holds.
template <class T>
std::vector<Ref<T>> Where(std::vector<Ref<T>> items, const auto& accepts)
{
    std::erase_if(items, [&](const Ref<T>& item) { return !item || !accepts(*item); });
    return items;
}

/// Whether it holds for all of them, as it does for none.
template <class T>
bool Every(const std::vector<Ref<T>>& items, const auto& accepts)
{
    return std::ranges::all_of(items, [&](const Ref<T>& item) { return bool(accepts(*item)); });
}

template <class T>
Ref<T> Single(const std::vector<Ref<T>>& items, std::string_view what = __builtin_FUNCTION())
{
    if (items.size() != 1)
        throw std::runtime_error(fmt::format("{} matches instead of one: {}", items.size(), what));
    return items.front();
}

/// Throws when there is none.
template <class T>
Ref<T> Nearest(const std::vector<Ref<T>>& items, Vec3 point)
{
    if (items.empty())
        throw std::runtime_error("nothing to choose the nearest of");
    return std::ranges::min(
        items, {}, [point](const Ref<T>& item) { return Distance(item->Position(), point); });
}

/// These two look through the active objects of all scenes, by object name.
template <class T>
Ref<T> OnlyNamed(std::string_view name)
{
    return Single(
        Where(Objects::FindAll<T>(), [name](const T& found) { return found.Name() == name; }),
        name);
}

template <class T>
std::vector<Ref<T>> AllBeginning(std::string_view prefix)
{
    return Where(Objects::FindAll<T>(),
                 [prefix](const T& found) { return found.Name().starts_with(prefix); });
}

/// Inactive objects count in all of these.
template <class T>
std::vector<Ref<T>> AllBelow(UiKit::Node root)
{
    return root.object.GetAllInChildren<T>(Inactive::Include);
}

template <class T>
T& NamedBelow(UiKit::Node root, std::string_view name)
{
    return *Single(
        Where(AllBelow<T>(root), [name](const T& found) { return found.Name() == name; }), name);
}

/// Clicks the button with that object name, shown or not.
void Click(UiKit::Node root, std::string_view name);
/// The buttons on active objects below the root, and the one of them with that object name.
std::vector<Ref<UiButton>> ShownButtons(UiKit::Node root);
UiButton& ShownButton(UiKit::Node root, std::string_view name);
void ClickShown(UiKit::Node root, std::string_view name);
UiButton& ButtonCaptioned(UiKit::Node root, std::string_view caption);

/// The texts on active objects below the root.
std::vector<Ref<UiText>> ShownTexts(UiKit::Node root);
bool ShowsText(UiKit::Node root, std::string_view part);
bool TextFits(const UiText& text, float tolerance = 1);
Rect ScreenRect(UiKit::Node node);
bool OnScreen(UiKit::Node node, float tolerance = 0.01f);

/// Whether the node or something below it is the first thing a pointer would hit at its centre.
bool TopmostAtItsCentre(UiKit::Node node);

/// "X Y" of the node's centre in whole pixels, y from the top: how the runner is asked for a tap.
std::string TapPoint(UiKit::Node node);

/// No slot is empty, and the device can draw each material.
bool MaterialsSupported(const Renderer& renderer);

inline bool NearZero(Vec2 value)
{
    return value.LengthSquared() < 1e-10f;
}

/// The enabled components of a class on active objects.
template <class T>
int CountEnabled()
{
    return int(Where(Objects::FindAll<T>(), [](const T& found) { return found.Enabled(); }).size());
}

} // namespace Zolvan
