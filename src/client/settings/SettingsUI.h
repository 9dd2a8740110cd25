#pragma once

#include "client/ui/DialogContent.h"

namespace zandrel {

class Tabs;

enum class SettingsUIState { Help, Controls, Audio, Account, Language };

/// The settings, one page for each kind. Everything is heard and seen at once, and kept when the dialog closes.
class SettingsUI final : public DialogContent {
public:
    static const Template LOOK;

    void Show(SettingsUIState initialState);
    void OnClose(bool isCancel) override;

    Tabs* tabs = nullptr;
};

/// Opens them on one page.
void ShowSettingsDialog(GameManager& hub, SettingsUIState initialState = SettingsUIState::Help);

}  // namespace zandrel
