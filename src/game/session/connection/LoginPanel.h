#pragma once

#include "engine/core/Ref.h"

namespace Zolvan {

class SceneObject;
class UiButton;
class UiInputField;
class UiText;

/// The controls of the account panel. `AccountLoginUI` gives them their meaning.
struct LoginPanel {
    static constexpr int LongestLogin = 24;
    static constexpr int LongestPassword = 128;

    Ref<SceneObject> root;
    Ref<UiInputField> login;
    Ref<UiInputField> password;
    Ref<UiText> status;
    Ref<UiButton> signIn;
    Ref<UiButton> cancel;
    Ref<UiButton> logout;

    static LoginPanel Build(SceneObject& safeArea);

    /// Shrinks the panel to fit the safe area.
    void Fit() const;
    /// Locks everything but the cancel button.
    void SetLocked(bool locked) const;
};

} // namespace Zolvan
