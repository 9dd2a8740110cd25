/*
 * Shows a sign that leads from an item or a game mode to the quest that asks for it. SetMetaID and
 * SetGameMode each store a search in findQuests, the later call replacing the earlier one, and
 * Refresh runs it to decide whether the sign is seen. The same search runs again on a click, so
 * the panel opens at the first quest that is found then.
 */
#include "client/quests/QuestsButton.h"

#include <memory>

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/quests/QuestsController.h"
#include "client/ui/DialogManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

constexpr float SIZE = 40;

}  // namespace

QuestsButton::QuestsButton() {
    const auto addSheet = [this](Vector2 place) -> SceneObject& {
        return AddImage(object, "Sheet", "icons/quests", {0.5F, 0.5F}, place, {SIZE, SIZE}).object;
    };
    // Added before the front sheet so that it is drawn beneath it; Refresh shows it only when more
    // than one quest is found.
    multipleQuestsIcon = &addSheet({9, 5});  // behind the first
    addSheet({0, 0});
    object.Add<Button>().Clicked.Add([this] { OnButtonClicked(); });
    object.Add<ButtonSound>(*gameManager.audioManager);
}

void QuestsButton::OnCreated() {
    quests = gameManager.metagameManager->QuestsChanged.Subscribe([this] { Refresh(); });
    Refresh();
}

void QuestsButton::SetMetaID(MetaID item) {
    findQuests = [this, item] { return gameManager.metagameManager->FindActiveQuests(item); };
    Refresh();
}

void QuestsButton::SetGameMode(NetworkGameMode mode) {
    findQuests = [this, name = NameOf(mode)] { return gameManager.metagameManager->FindActiveQuests(name); };
    Refresh();
}

void QuestsButton::Refresh() {
    const auto* found = findQuests ? findQuests() : nullptr;
    // Before a search is set, found is null and the sign stays hidden, which is why
    // OnButtonClicked can call findQuests without testing it.
    object.SetActive(found && gameManager.lobbyUIManager->HasPanel(OverlayState::QUESTS));
    multipleQuestsIcon->SetActive(found && found->size() > 1);
}

void QuestsButton::OnButtonClicked() {
    const auto* found = findQuests();
    if (!found || gameManager.people->teamStart->WarnAboutReadyState()) return;
    // The model is made while found can still be read; after the dialog has closed, only the
    // locals hub and model are used.
    auto model = std::make_shared<QuestsDataModel>(found->front());
    // The dialog that this button stands in may end here.
    GameManager& hub = gameManager;
    if (hub.dialogManager->IsDialogShowing()) hub.dialogManager->OnScrimClicked();
    hub.lobbyUIManager->PopAllUI();
    hub.lobbyUIManager->PushUI(OverlayState::QUESTS, std::move(model));
}

QuestsButton& AddQuestsButton(SceneObject& owner, Vector2 place) {
    SceneObject& button = AddRectangle(owner, "Quests", {SIZE, SIZE});
    button.Rect().SetPlace({1, 1}, place);
    return button.Add<QuestsButton>();
}

}  // namespace zandrel
