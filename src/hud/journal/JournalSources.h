#pragma once

#include "hud/journal/JournalEntry.h"

#include <vector>

namespace Zolvan {

class NetworkPlayer;

/// Objects that stand where an entry without an object of its own leads.
struct JournalMarkers {
    SceneObject& army;
    SceneObject& prison;
    SceneObject& contract;
};

/// The id of the work contract's entry.
constexpr const char* WorkEntryId = "work";

void PlaceJournalMarkers(const NetworkPlayer& player, JournalMarkers markers);

/// Everything the player can do or follow now, the work contract first.
std::vector<JournalEntry> GatherJournalEntries(const NetworkPlayer& player, JournalMarkers markers);

} // namespace Zolvan
