/*
 * Builds a cover over the screen with one text and one button, and rewrites that text on each
 * Show.
 */
#include "game/world/streaming/LoadingCurtain.h"

#include "game/shared/UiKit.h"

#include <fmt/format.h>

namespace Zolvan {
namespace {

constexpr int SortingOrder = 900;
constexpr std::string_view Loading = "Загрузка территории…";

} // namespace

LoadingCurtain& LoadingCurtain::Build(SceneObject& parent, std::function<void()> cancel)
{
    UiCanvas& canvas = UiKit::Canvas(parent.CreateChild("WorldLoading"), SortingOrder);
    UiRect& cover = UiKit::Cover(canvas, "LoadingCurtain");
    UiKit::Fill(cover, {0.025f, 0.05f, 0.075f, 1});

    UiText& status =
        UiKit::Label(cover, fmt::format("Zolvan\n{}", Loading), {0, 0}, {1400, 260}, 30);
    status.Object().SetName("Status");

    // The callback is moved into the button, so the curtain itself keeps no copy.
    UiButton& button = UiKit::Button(cover, "Отменить подключение", {0, -200}, {420, 80},
                                     std::move(cancel), Anchor::Center, 26);
    button.Object().SetName("Cancel");
    button.Require<UiImage>().color = {0.12f, 0.28f, 0.34f, 1};

    // The component sits on the cover's own object, so Show and Hide switch the text and the
    // button along with it.
    auto& curtain = cover.Object().Add<LoadingCurtain>();
    curtain.message = status;
    return curtain;
}

void LoadingCurtain::Show(std::string_view notice, std::string_view status)
{
    Object().SetActive(true);
    // The status takes the third line, below the notice or the default loading text.
    message->text = fmt::format("Zolvan\n{}\n{}", notice.empty() ? Loading : notice, status);
}

} // namespace Zolvan
