#pragma once

#include "game/session/player/CharacterProfile.h"

#include <string>

/// The edits that the character creator makes to a profile before it is sent.
namespace Zolvan::CharacterDraft {

constexpr int LookCount = 8;
constexpr int StatCount = 4;

CharacterProfile New();
/// A stored profile, brought up to the current customization version.
CharacterProfile From(CharacterProfile stored);

/// Steps one look option to its next value, round and round.
void CycleLook(CharacterProfile& draft, int look);
std::string LookCaption(const CharacterProfile& draft, int look);

/// Changes nothing when the stat would leave 0..3 or more points would be spent than there are.
void AdjustStat(CharacterProfile& draft, int stat, int amount);
std::string StatCaption(const CharacterProfile& draft, int stat);
int PointsLeft(const CharacterProfile& draft);

} // namespace Zolvan::CharacterDraft
