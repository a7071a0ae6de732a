#pragma once

namespace Zolvan {

/// The one friend through which tests reach private members. Each accessor takes `auto&`, so that
/// this header needs no other:
///
///     static auto& Heat(auto& combat) { return combat.heat; }
struct TestAccess {
    /// The engine's notifications, delivered to chosen components only.
    static void Focus(bool focused, auto&... components)
    {
        (components.OnFocusChanged(focused), ...);
    }
    static void Pause(bool paused, auto&... components)
    {
        (components.OnPauseChanged(paused), ...);
    }

    // Session
    static auto& RequestServerRpc(auto& interactor) { return interactor.RequestServerRpc; }
    static auto& ImplantServerRpc(auto& progression)
    {
        return progression.clinic->ImplantServerRpc;
    }
    static auto& PracticeOrigin(auto& progression) { return progression.training->practiceOrigin; }
    static auto& LocalChatReady(auto& player) { return player.chat->localChatReady; }
    static auto& LocalCityChatReady(auto& player) { return player.chat->localCityChatReady; }

    // Economy
    static auto& UseServerRpc(auto& inventory) { return inventory.UseServerRpc; }
    static auto& SelectedEntry(auto& journal) { return journal.selected; }

    // Conflict
    static auto& Recovery(auto& health) { return health.recovery; }
    static auto& DevelopmentRecoveryServerRpc(auto& health)
    {
        return health.DevelopmentRecoveryServerRpc;
    }
    static auto& ReloadServerRpc(auto& combat) { return combat.ReloadServerRpc; }
    static auto& RespawnAt(auto& incident) { return incident.respawnAt; }
    /// Needs `BankLoot.h`.
    static auto& EscapeUntil(auto& role) { return role.loot->escapeUntil; }
    /// Needs `CriminalCase.h`.
    static auto& WantedUntil(auto& role) { return role.justice->kept.wantedUntil; }
    static auto& NoticeUntil(auto& role) { return role.noticeUntil; }
};

} // namespace Zolvan
