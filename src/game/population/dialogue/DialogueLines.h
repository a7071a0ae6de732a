#pragma once

#include "game/population/dialogue/Speaker.h"

#include <string_view>

/// The fixed lines of the city's speakers. Nothing said here changes the game.
namespace Zolvan::DialogueLines {

/// The questions of the conversation card, in its order.
constexpr int TopicChoice = 0;
constexpr int DirectionsChoice = 1;
constexpr int PastimeChoice = 2;

/// Which of three wordings a speaker uses. It follows from where the speaker was placed, so every
/// client hears the same one.
int Variant(float x, float z);

/// The caption of the player's first question.
std::string_view Topic(const Speaker& speaker);
std::string_view Greeting(const Speaker& speaker);
std::string_view Reply(const Speaker& speaker, int choice);

} // namespace Zolvan::DialogueLines
