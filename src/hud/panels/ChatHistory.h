#pragma once

#include "game/session/chat/CityChatLine.h"

#include <span>
#include <string>

/// The chat's history as text. Lines come oldest first; page 0 holds the newest.
namespace Zolvan::ChatHistory {

int LastPage(std::span<const CityChatLine> lines);
std::string Page(std::span<const CityChatLine> lines, int page);
/// The newest page, a short row for each line.
std::string Preview(std::span<const CityChatLine> lines);

} // namespace Zolvan::ChatHistory
