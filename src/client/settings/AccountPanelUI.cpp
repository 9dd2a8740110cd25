#include "client/settings/AccountPanelUI.h"

#include "accounts/DrovanBackendService.h"
#include "accounts/FirebaseManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/settings/LoginRegisterUI.h"
#include "client/settings/SettingsPages.h"
#include "client/ui/DialogManager.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void AccountPanelUI::OnCreated() {
    DrovanBackendService& backend = *gameManager.backendService;
    authChanges = backend.onAuthStateChanged.Subscribe([this] { Build(); });
    nameChanges = backend.onUserNameChanged.Subscribe([this](const std::string&) { Build(); });
    Build();
}

void AccountPanelUI::Build() {
    if (content) content->Destroy();
    content = &object.Child("Content");
    content->Rect().Stretch();
    ColumnLayout& column = AddColumn(*content);
    column.spacing = style::DIALOG_GAP;
    column.padding = {28, 20, 28, 20};
    column.align = LayoutAlign::START;
    if (!gameManager.backendService->IsAuthenticatedForMeta()) {
        AddLabel(column.object, scene.System<LumoLocalization>().GetTranslationText("Settings/Account/NoBackend"));
    } else if (gameManager.backendService->IsAuthenticatedWithRegisteredAccount()) {
        BuildMember(column.object);
    } else {
        BuildGuest(column.object);
    }
}

void AccountPanelUI::BuildGuest(SceneObject& column) {
    auto& localization = scene.System<LumoLocalization>();
    AddTitle(column, localization.GetTranslationText("Settings/Account/Keep"), style::BUTTON_TEXT_SIZE);
    AddLabel(column, localization.GetTranslationText("Settings/Account/KeepExplanation")).color = style::FAINT_TEXT;
    AddButton(column, localization.GetTranslationText("Settings/Account/New"), style::MAIN_BUTTON).Clicked.Add([this] {
        ShowRegisterDialog(gameManager);
    });
    AddButton(column, localization.GetTranslationText("Settings/Account/SignIn")).Clicked.Add([this] {
        ShowSignInDialog(gameManager);
    });
}

void AccountPanelUI::BuildMember(SceneObject& column) {
    auto& localization = scene.System<LumoLocalization>();
    // What a player wrote: in plain letters.
    AddLabel(column, gameManager.backendService->GetUserName(), style::TITLE_SIZE);
    AddLabel(column, gameManager.firebaseManager->LoggedInUser()->email).color = style::FAINT_TEXT;
    AddButton(column, localization.GetTranslationText("Settings/Account/SignOut")).Clicked.Add([this] {
        gameManager.backendService->LogOut();
    });
    AddButton(column, localization.GetTranslationText("Settings/Account/Delete"), style::DANGER).Clicked.Add([this] {
        AskBeforeDeleting();
    });
}

void AccountPanelUI::AskBeforeDeleting() {
    auto& localization = scene.System<LumoLocalization>();
    gameManager.dialogManager->ShowTwoButton(localization.GetTranslationText("Settings/Account/DeleteTitle"),
                                             localization.GetTranslationText("Settings/Account/DeleteQuestion"),
                                             localization.GetTranslationText("Settings/Account/Delete"),
                                             [&hub = gameManager] { hub.firebaseManager->DeleteUser({}); },
                                             localization.GetTranslationText("Generic/Cancel"), {});
}

void BuildAccountPage(SceneObject& page) {
    page.Add<AccountPanelUI>();
}

}  // namespace zandrel
