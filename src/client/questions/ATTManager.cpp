/*
 * Decides when the tracking question is due and prepares it as an eventual that runs later.
 * ShowATTPromptDialog stores that step in ATTPromptDialogEventual, where the lobby finds it, or
 * executes it at once after the age question. Once the dialog is open, the member goes back to the
 * null eventual, so the question is not offered again.
 */
#include "client/questions/ATTManager.h"

#include "accounts/ABConfigManager.h"
#include "accounts/CustomMetricsManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/ui/DialogManager.h"
#include "core/Names.h"

namespace zandrel {

ATTManager::PromptTime ATTManager::GetPromptTime() const {
    // A configured name that matches no PromptTime counts as APP_OPEN.
    return FromName<PromptTime>(gameManager.abConfigManager->GetString("att_prompt_timing", "APP_OPEN"))
        .value_or(PromptTime::APP_OPEN);
}

void ATTManager::ShowATTPromptDialog(PromptTime currentTime) {
    gameManager.playerPrefsManager->SetPrefInt(PlayerPrefKey::ATT_PROMPT_ENABLED, 0);
    ATTPromptDialogEventual =
        std::make_shared<Eventual>([this](const IEventual::Completed& completed) { ShowDialog(completed); });
    // The temporary copy keeps the eventual alive while it runs, because ShowDialog replaces the
    // member in the middle of the call.
    if (currentTime == PromptTime::AFTER_AGE) EventualPointer(ATTPromptDialogEventual)->Execute({});
}

void ATTManager::ShowDialog(const IEventual::Completed& completed) {
    gameManager.customMetricsManager->LogEvent("att_prompt/show");
    const SceneObject& texts = gameManager.object;
    const auto closed = [completed, step = ATTPromptDialogEventual] { completed(); };  // it lasts that long
    gameManager.dialogManager->ShowOneButton(Translate(texts, "Lobby/Dialog/ATTPromptTitle"),
                                             Translate(texts, "Lobby/Dialog/ATTPromptMessage"),
                                             Translate(texts, "Generic/OK"), closed, closed, false);
    ATTPromptDialogEventual = NullEventual::Instance();  // the next one is made anew
}

}  // namespace zandrel
