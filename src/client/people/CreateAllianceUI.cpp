/*
 * Builds the dialog for founding an alliance and handles its submission. LOOK makes the fields and
 * the button, OnCreated connects the keyboard, and both ways of submitting end in
 * OnCreateButtonClicked. There the coins are checked first, then the filtered name, and the dialog
 * closes when both are good enough.
 */
#include "client/people/CreateAllianceUI.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/AllianceLooks.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/WordFilter.h"
#include "client/startup/ClientConfigManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/text/Utf16.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/TextField.h"

namespace zandrel {

const Template CreateAllianceUI::LOOK{
    "CreateAlliance", [](SceneObject& content) {
        AddDialogColumn(content, style::FORM_WIDTH).spacing = 10;
        auto& dialog = content.Add<CreateAllianceUI>();
        dialog.allianceName = AddFormField(content, Translate(content, "Social/AllianceName"),
                                           Translate(content, "Social/AllianceNameHint"));
        dialog.allianceName.input->limit = MOST_LETTERS;
        dialog.allianceDescription = AddFormField(content, Translate(content, "Social/AllianceDescription"),
                                                  Translate(content, "Social/AllianceDescriptionHint"));
        dialog.allianceDescription.input->limit = MOST_LETTERS_OF_DESCRIPTION;
        dialog.createButton =
            AddDialogButtons(content, {{Translate(content, "Social/CreateAllianceButton"), style::MAIN_BUTTON}})[0];
        // The reference stays good because the dialog is a component of the same content as the
        // button.
        dialog.createButton->SetClickCallback([&dialog] { dialog.OnCreateButtonClicked(); });
        AddAlliancePrice(*dialog.createButton);
    }};

void CreateAllianceUI::OnCreated() {
    allianceName.input->Changed.Add([this](const std::string&) { allianceName.ShowHint(); });
    // Submitting from either field does the same as the button, so the checks belong in the
    // handler and not in the button.
    for (const FormField* field : {&allianceName, &allianceDescription})
        field->input->Submitted.Add([this](const std::string&) { OnCreateButtonClicked(); });
    GiveKeyboardTo(*allianceName.input);
}

void CreateAllianceUI::OnCreateButtonClicked() {
    // A balance equal to the price is enough: with a price of 100, 99 coins are refused and 100
    // pass. The dialog stays open, so nothing written is lost.
    if (gameManager.metagameManager->GetCurrencyBalance(MetaID::COINS) <
        gameManager.configManager->gameConfig.alliancePrice) {
        return gameManager.dialogManager->Tell("Social/CreateAllianceNotEnoughCoinsTitle",
                                               "Social/CreateAllianceNotEnoughCoinsContent");
    }
    const WordFilter& filter = *gameManager.people->wordFilter;
    const std::string name = filter.FilterText(allianceName.Written(), true, true, MOST_LETTERS, "");
    // Counts what the filter has left, in UTF-16 units, so one emoji beyond the basic plane counts
    // as two. A name that is too short keeps the dialog open with the hint shown as a problem.
    if (ToUtf16(name).size() < FEWEST_LETTERS) return allianceName.ShowProblem(allianceName.hint);
    const std::string description =
        filter.FilterText(allianceDescription.Written(), true, false, MOST_LETTERS_OF_DESCRIPTION, "");
    // Name and description are already copied into local strings, so the call below no longer
    // needs the fields.
    Close();
    gameManager.people->allianceManager->AllianceCreate(AllianceType::ALLIANCE, name, description);
}

}  // namespace zandrel
