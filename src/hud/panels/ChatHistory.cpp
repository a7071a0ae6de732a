/*
 * Turns chat lines into text for the full history and for the short preview, both cut into pages
 * of three that are counted back from the newest line.
 */
#include "hud/panels/ChatHistory.h"

#include "engine/core/DateTime.h"
#include "game/session/chat/CityChatRules.h"
#include "hud/HudText.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zolvan::ChatHistory {
namespace {

constexpr int LinesPerPage = 3;
constexpr int LongestPreviewRow = 53;
constexpr int64_t MoscowOffsetSeconds = 3 * 3600;

std::span<const CityChatLine> LinesOf(std::span<const CityChatLine> lines, int page)
{
    // With 8 lines, page 0 ends at 8 and takes indices 5 to 7, while page 2 ends at 8 - 6 = 2 and
    // takes the first two. Past the oldest line the end is 0 and the page is empty.
    const int end = std::max(int(lines.size()) - LinesPerPage * page, 0);
    return lines.first(end).last(std::min(end, LinesPerPage));
}

} // namespace

int LastPage(std::span<const CityChatLine> lines)
{
    // 3 lines give (3 - 1) / 3 = 0 and 4 lines give 1. No lines give 0 as well.
    return std::max((int(lines.size()) - 1) / LinesPerPage, 0);
}

std::string Page(std::span<const CityChatLine> lines, int page)
{
    if (lines.empty())
        return "Поздоровайтесь с городом. Сообщения рядом видят игроки в радиусе 25 метров.";
    std::string text;
    for (const CityChatLine& line : LinesOf(lines, page))
        text += fmt::format("{} · {} · {}{}\n{}\n\n",
                            DateTime::FromUnix(line.utc + MoscowOffsetSeconds).TimeText(),
                            CityChatRules::Caption(line.channel), line.name,
                            line.sender >= 0 ? fmt::format(" #{}", line.sender) : "", line.body);
    return text;
}

std::string Preview(std::span<const CityChatLine> lines)
{
    std::string text;
    for (const CityChatLine& line : LinesOf(lines, 0))
        text += HudText::Shortened(line.name + ": " + line.body, LongestPreviewRow) + "\n";
    return text;
}

} // namespace Zolvan::ChatHistory
