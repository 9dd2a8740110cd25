#include "client/people/CreateAllianceUI.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/StringFormatManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/WordFilter.h"
#include "client/startup/ClientConfigManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

constexpr float COIN = 46;

/// What it costs stands on the button itself.
Text& AddPrice(BasicButton& button) {
    button.label.rect.SetAnchors({0, 0}, {0.56F, 1});
    button.label.style.align = TextAlign::RIGHT;
    SceneObject& coin = AddRectangle(button.object, "Coin", {COIN, COIN});
    coin.Rect().SetAnchors({0.56F, 0.5F});
    coin.Rect().SetAnchoredPosition({COIN / 2 + 12, 3});
    coin.Add<Image>("items/coins").catchesPointer = false;
    Text& price = AddTitle(button.object, "", style::BUTTON_TEXT_SIZE);
    price.style.align = TextAlign::START;
    price.rect.SetAnchors({0.56F, 0}, {1, 1});
    price.rect.SetOffsetMin({COIN + 18, 9});
    price.rect.SetOffsetMax({-8, -4});
    return price;
}

std::ptrdiff_t CountLetters(const std::string& text) {
    return std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; });
}

}  // namespace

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
        dialog.createButton->SetClickCallback([&dialog] { dialog.OnCreateButtonClicked(); });
        dialog.costText = &AddPrice(*dialog.createButton);
    }};

void CreateAllianceUI::OnCreated() {
    costText->SetText(gameManager.stringFormatManager->FormatInt(Price()));
    allianceName.input->Changed.Add([this](const std::string&) { allianceName.ShowHint(); });
    for (const FormField* field : {&allianceName, &allianceDescription})
        field->input->Submitted.Add([this](const std::string&) { OnCreateButtonClicked(); });
}

int CreateAllianceUI::Price() const {
    return gameManager.configManager->gameConfig.alliancePrice;
}

void CreateAllianceUI::OnCreateButtonClicked() {
    if (gameManager.metagameManager->GetCurrencyBalance(MetaID::COINS) < Price()) {
        gameManager.dialogManager->ShowOneButton(Translate(object, "Social/CreateAllianceNotEnoughCoinsTitle"),
                                                 Translate(object, "Social/CreateAllianceNotEnoughCoinsContent"),
                                                 Translate(object, "Generic/OK"));
        return;
    }
    const WordFilter& filter = *People::Of(gameManager).wordFilter;
    const std::string name = filter.FilterText(allianceName.Written(), true, true, MOST_LETTERS, "");
    if (CountLetters(name) < FEWEST_LETTERS) return allianceName.ShowProblem(allianceName.hint);
    const std::string description =
        filter.FilterText(allianceDescription.Written(), true, false, MOST_LETTERS_OF_DESCRIPTION, "");
    Close();
    People::Of(gameManager).allianceManager->AllianceCreate(AllianceType::ALLIANCE, name, description);
}

}  // namespace zandrel
