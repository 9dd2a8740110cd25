#pragma once

#include <string>

#include "client/ui/DialogContent.h"

namespace zandrel {

class ChoiceButtons;
class DataWrapper;
class TextField;

/// Tells whoever runs the backend what another player has done. Nobody else learns of it.
class ReportPlayerUI final : public DialogContent {
public:
    static const Template LOOK;

    /// Whom it is about; they can no longer be changed.
    void LockPlayerName(const std::string& playerName);
    void Submit();

    // Laid out by the template.

    TextField* nameInput = nullptr;
    TextField* reportInput = nullptr;
    ChoiceButtons* categories = nullptr;

private:
    void OnReportSubmissionComplete(const DataWrapper& reply);
};

/// Without a name the player writes one.
void ShowReportDialog(GameManager& hub, const std::string& playerName = {});

}  // namespace zandrel
