#pragma once

#include "client/ui/DialogContent.h"
#include "client/ui/FormField.h"

namespace zandrel {

class BasicButton;

/// Asks what a new alliance shall be called, and what it is like.
class CreateAllianceUI final : public DialogContent {
public:
    static const Template LOOK;
    static constexpr int FEWEST_LETTERS = 3;
    static constexpr int MOST_LETTERS = 20;
    static constexpr int MOST_LETTERS_OF_DESCRIPTION = 100;

    void OnCreated() override;

    /// Stays open until there is a name that can be asked for, and enough coins.
    void OnCreateButtonClicked();

    // Laid out by the template.

    FormField allianceName;
    FormField allianceDescription;
    BasicButton* createButton = nullptr;
};

}  // namespace zandrel
