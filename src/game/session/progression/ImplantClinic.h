#pragma once

#include "engine/net/NetworkComponent.h"
#include "game/session/progression/CyberwareState.h"
#include "game/shared/Cooldown.h"

namespace Zolvan {

/// The part of `NetworkProgression` that keeps the implants, and changes them at the clinic.
class ImplantClinic final : public NetworkComponent {
public:
    /// The slot, whether to upgrade it, and the level and mask that the player saw.
    ServerCall<int, bool, int, int> ImplantServerRpc{*this, &ImplantClinic::HandleImplant};
    ServerCall<> RecoveryCareServerRpc{*this, &ImplantClinic::HandleCare};

    static std::string_view ImplantName(int slot);
    static int64_t Price(int slot, int level);

    const CyberwareState& State() const { return cyberware.Value(); }
    void Restore(const CyberwareState& stored) { cyberware.Set(stored); }
    std::string_view Notice() const { return notice.Value(); }
    float Effect(int slot) const;
    bool Near() const;
    bool CanUse() const;

    bool TryImplant(int slot, bool upgrade, int expectedLevel, int expectedMask);
    bool TryCare();

private:
    void OnStateChanged();
    void HandleImplant(int slot, bool upgrade, int expectedLevel, int expectedMask);
    void HandleCare();

    bool AtTerminal() const;
    bool TryUpgrade(int slot);
    bool TrySwitch(int slot);
    bool Refuse(const char* reason);

    Replicated<CyberwareState> cyberware{*this, &ImplantClinic::OnStateChanged};
    Replicated<std::string> notice{*this, {.readers = Readers::Owner, .interval = 0.1f}};
    Cooldown requests;
};

} // namespace Zolvan
