#pragma once

#include <functional>

namespace Zolvan {

class SceneObject;
class Tracked;
struct CharacterSnapshot;
struct IdentityReply;
struct WorkMutation;

/// Which component of a player keeps which part of the saved character. The wallet and the
/// inventory must be there; any other component may be missing.
namespace PersistentParts {

/// Before the player is spawned. False when the inventory refuses the saved items.
[[nodiscard]] bool HandOver(SceneObject& player, const IdentityReply& identity,
                            const CharacterSnapshot& state);

/// Calls `changed` after every change of any part, for as long as `subscriber` lives.
void Watch(SceneObject& player, const Tracked& subscriber, const std::function<void()>& changed);

void ReadBack(const SceneObject& player, CharacterSnapshot& state);

/// Tells the business that its work-exchange operation has been stored.
void ConfirmWork(SceneObject& player, const WorkMutation& work);

} // namespace PersistentParts
} // namespace Zolvan
