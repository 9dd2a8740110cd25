/*
 * Offers the known languages as buttons and restarts the client in the chosen one once the player
 * agrees. A click leads through AskForRestart to a dialog; until that is confirmed, nothing is
 * stored. The list of names and the buttons share their order, so a button's number finds its name
 * and the other way round.
 */
#include "client/settings/LanguageSelectUI.h"

#include <algorithm>

#include "client/app/Client.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/ui/ChoiceButtons.h"
#include "client/ui/DialogManager.h"
#include "client/ui/DialogUI.h"
#include "engine/scene/Scene.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Style.h"

namespace zandrel {

void LanguageSelectUI::OnCreated() {
    object.Add<RowLayout>(style::GAP).align = LayoutAlign::FILL;
    choices = &object.Add<ChoiceButtons>();
    for (const LumoLanguage* language : gameManager.lumoLocalization.Languages()) {
        // Must grow together with the choices: the number that Changed reports is used as an index
        // into names.
        names.emplace_back(language->name);
        choices->AddChoice(object, Translate(object, "Language/" + names.back()));
    }
    choices->Changed.Add([this](std::size_t number) { AskForRestart(names[number]); });
    ShowCurrent();
}

void LanguageSelectUI::ShowCurrent() const {
    const auto current = std::ranges::find(names, gameManager.lumoLocalization.CurrentLanguage());
    choices->Choose(static_cast<std::size_t>(current - names.begin()));
}

void LanguageSelectUI::AskForRestart(const std::string& language) {
    // Holds its own copy of the language and a reference to the hub, so it needs nothing of this
    // page. The preference is stored before the restart, which comes last.
    const auto answered = [&hub = gameManager, language](const DialogUI& dialog) {
        if (!dialog.button1Pressed) return;
        hub.playerPrefsManager->SetPrefString(PlayerPrefKey::LANGUAGE, language);
        hub.lumoLocalization.SetCurrentLanguage(language);
        RestartClient(hub);
    };
    gameManager.dialogManager->ShowThreeButton(Translate(object, "LanguageSelect/RestartNeededDialog/Title"),
                                               Translate(object, "LanguageSelect/RestartNeededDialog/Message"),
                                               Translate(object, "Generic/OK"), Translate(object, "Generic/Cancel"),
                                               std::nullopt, true, answered,
                                               WhileOpen([this](const DialogUI&) { ShowCurrent(); }));
}

}  // namespace zandrel
