#pragma once

#include "client/app/ClientManager.h"
#include "core/Ref.h"
#include "core/Signal.h"

namespace zandrel {

class DialogUI;

/// What the Escape key does, in the lobby and in a match: it cancels what is open, and otherwise asks whether to leave.
class ExitGamePanelManager final : public ClientManagerBehaviour {
public:
    bool IsQuitDialogVisible() const { return static_cast<bool>(quitDialog); }
    void ShowQuitDialogIfPossible();
    /// For screens that tell how the match went, and offer the ways out themselves.
    void HideQuitDialogIfPossible();

    void OnLobbyButtonHit();
    void OnQuitButtonHit();

    void OnCreated() override;
    void OnFrame() override;
    void OnDestroyed() override;

private:
    /// The large map, or a sheet in the corner. True when something was open.
    bool CloseWhatLiesOverMatch() const;
    const char* WhatLeavingCosts() const;
    Routine QuitSoon();

    Ref<DialogUI> quitDialog;
    Subscription gameStates;
};

}  // namespace zandrel
