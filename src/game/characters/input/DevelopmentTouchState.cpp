/*
 * Keeps a fixed table of touch contacts, written by the input controls while tracking is on and
 * readable by slot.
 */
#include "game/characters/input/DevelopmentTouchState.h"

#include <algorithm>
#include <array>

namespace Zolvan::DevelopmentTouchState {
namespace {

std::array<Contact, Capacity> contacts;
bool tracking = false;

} // namespace

bool Enabled()
{
    return tracking;
}

void SetEnabled(bool enabled)
{
    tracking = enabled;
    Clear();
}

void Record(int id, Vec2 position, Purpose role, const Component* source)
{
    if (!tracking)
        return;
    // An active contact keeps its slot as it moves. The Active test matters because an empty slot
    // has Id 0, which could also be a real pointer id.
    auto slot = std::ranges::find_if(
        contacts, [id](const Contact& contact) { return contact.Active && contact.Id == id; });
    if (slot == contacts.end())
        slot = std::ranges::find(contacts, false, &Contact::Active);
    if (slot != contacts.end())
        *slot = {true, id, source, position, role};
}

void Release(int id, const Component* source)
{
    // Both must match: if another control has since recorded the same id, a late release by the
    // former one leaves that contact alone.
    for (Contact& contact : contacts)
        if (contact.Id == id && contact.Source == source)
            contact = {};
}

void ReleaseSource(const Component* source)
{
    for (Contact& contact : contacts)
        if (contact.Source == source)
            contact = {};
}

void Clear()
{
    contacts.fill({});
}

const Contact& Get(int slot)
{
    return contacts.at(slot);
}

int Count()
{
    return int(std::ranges::count(contacts, true, &Contact::Active));
}

} // namespace Zolvan::DevelopmentTouchState
