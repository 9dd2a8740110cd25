#pragma once

#include <vector>

#include "client/ui/DialogContent.h"
#include "core/Signal.h"

namespace zandrel {

class Tabs;

/// Its pages. Not all of them are there at any time.
enum class SettingsUIState {
    Uninitialized = 0,
    Account = 1,
    Audio = 2,
    Controls = 3,
    Help = 4,
    Social = 5,
    Feedback = 6,
    Report = 7,
};

/// The settings, one page for each kind. Everything is heard and seen at once, and kept when the dialog closes.
class SettingsUI final : public DialogContent {
public:
    static const Template LOOK;

    /// The first page when there is no such one now; help in place of the account, which nobody can change in a match.
    void Show(SettingsUIState initialState);
    void OnClose(bool isCancel) override;

    // Laid out by the template.

    Tabs* tabs = nullptr;
    std::vector<SettingsUIState> pages;  // in the order of the tabs
};

/// Opens them on one page.
void ShowSettingsDialog(GameManager& hub, SettingsUIState initialState = SettingsUIState::Uninitialized);

}  // namespace zandrel
