#pragma once

#include "engine/core/Vec3.h"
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

/// Whether a task that the player has taken on goes on at that place.
bool TaskLeadsTo(const NetworkPlayer& player, Vec3 place);

/// Everything the player can do or follow now, the work contract first.
std::vector<JournalEntry> GatherJournalEntries(const NetworkPlayer& player, JournalMarkers markers);

} // namespace Zolvan
