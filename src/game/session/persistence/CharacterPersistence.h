#pragma once

#include "engine/net/NetworkTypes.h"
#include "engine/scene/Component.h"

#include <memory>
#include <string>
#include <vector>

namespace Zolvan {

struct BackendResult;
struct CharacterSnapshot;
struct IdentityReply;

/// The server's keeper of characters. It holds each one from its ticket until its last change is
/// stored at the backend or refused for good, however long after the player has left that is.
class CharacterPersistence final : public Component {
public:
    static constexpr size_t MaximumRecords = 32;

    CharacterPersistence();
    ~CharacterPersistence() override;

    /// The character is already held here, or there is no room for another.
    bool IsClaimed(const std::string& characterId) const;
    /// Ask `IsClaimed` first.
    void Reserve(const ConnectionPtr& connection, const IdentityReply& identity);
    /// False, keeping nothing, when the snapshot is invalid or of another character.
    [[nodiscard]] bool Load(const ConnectionPtr& connection, CharacterSnapshot snapshot);
    /// Does nothing once the character has been given to a player.
    void ReleaseReservation(const ConnectionPtr& connection);

    /// Hands the components of a player that is not yet spawned their saved parts.
    [[nodiscard]] bool Prepare(const ConnectionPtr& connection, SceneObject& player);
    /// Starts saving the player's changes. It follows the spawn, so that starting raises no save.
    void Bind(const ConnectionPtr& connection);

    /// Characters with changes that the backend does not have yet.
    int PendingCount() const;

private:
    struct Record;

    void OnStarted() override;
    void OnFrame() override;

    Record* Find(const ConnectionPtr& connection) const;
    void Capture(Record& record);
    Routine Save(Record* record);
    void OnSaved(Record& record, int64_t version);
    void OnSaveFailed(Record& record, const BackendResult& result);
    void Detach(const ConnectionPtr& connection);
    void DropFinishedRecords();
    void OnQuitRequested(bool& refused);
    Routine Drain();

    std::vector<std::unique_ptr<Record>> records;
    bool quitting = false;
    bool quitAllowed = false;
    /// Of what the process was to save before it quits.
    bool lostProgress = false;
};

} // namespace Zolvan
