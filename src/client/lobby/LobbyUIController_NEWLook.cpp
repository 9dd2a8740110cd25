#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/lobby/LobbyUIController_NEW.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/CodePanel.h"
#include "client/people/PlayReadyButton.h"
#include "client/people/TeammateSlots.h"
#include "client/ui/BasicButton.h"
#include "client/ui/OptionsTray.h"
#include "client/ui/ScreenLooks.h"
#include "client/ui/UIManager.h"
#include "engine/animation/Animator.h"
#include "engine/figures/FigureImage.h"
#include "engine/figures/FigureMoves.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float MARGIN = 24;

/// In a corner or at an edge, so far from it.
SceneObject& AddAt(SceneObject& parent, const char* name, Vector2 anchor, Vector2 inwards, Vector2 size) {
    SceneObject& made = AddRectangle(parent, name, size);
    made.Rect().SetAnchors(anchor);
    made.Rect().SetPivot(anchor);
    made.Rect().SetAnchoredPosition(inwards);
    return made;
}

}  // namespace

void LobbyUIController_NEW::Build() {
    object.Rect().Stretch();
    BuildScenery();
    BuildPlayerCard();
    BuildGuardianCard();
    BuildPlay();
    BuildFriends();
    AddAt(object, "Code", {0.5F, 1}, {0, -20}, {}).Add<CodePanel>();

    SceneObject& options = AddAt(object, "Options", {1, 1}, {-MARGIN, -20}, {216, 48});
    options.Add<OptionsTray>();
    options.Get<RowLayout>().spread = LayoutAlign::END;
}

void LobbyUIController_NEW::BuildScenery() {
    constexpr Vector2 STAGE{640, 524};
    scenery = &AddBackdrop(gameManager.uiManager->Layer(ScreenLayer::BACKDROP), "scenes/court");
    SceneObject& figure = AddAt(*scenery, "Guardian", {0, 1}, {STAGE.x, -STAGE.y}, {290, 290});
    figure.Rect().SetPivot({0.5F, 0});
    guardian = &figure.Add<FigureImage>();
    figure.Add<Animator>(FigureMoves(Fighting::SLASH));
    SceneObject& team = scenery->Child("Team");
    team.Rect().Stretch();
    team.Add<TeammateSlots>();
}

void LobbyUIController_NEW::BuildPlayerCard() {
    SceneObject& card = AddAt(object, "Player", {0, 1}, {MARGIN, -20}, {268, 56});
    card.Add<Image>("interface/panel");
    playerName = &AddLabel(card, "", 22);
    playerName->style.smallestSize = 14;
    playerName->rect.Stretch(16, 4, 16, 4);
}

/// Below the stage: who stands there, and the others left and right.
void LobbyUIController_NEW::BuildGuardianCard() {
    constexpr float ARROW = 64;
    SceneObject& row = AddAt(object, "Guardians", {0.5F, 0}, {0, MARGIN}, {468, 72});
    const auto addArrow = [&](int step) {
        BasicButton& button = AddBasicButton(row, "");
        button.object.name = step < 0 ? "Previous" : "Next";
        button.object.Rect().SetSize({ARROW, 72});
        button.object.Rect().SetAnchors({step < 0 ? 0.0F : 1.0F, 0.5F});
        button.object.Rect().SetPivot({step < 0 ? 0.0F : 1.0F, 0.5F});
        button.object.Rect().SetAnchoredPosition({0, 0});
        AddArrow(button, step < 0);
        button.SetClickCallback([this, step] { gameManager.lobbyUIManager->StepCharacter(step); });
    };
    addArrow(-1);
    SceneObject& card = AddRectangle(row, "Guardian", {316, 72});
    card.Add<Image>("interface/panel");
    guardianName = &AddTitle(card, "", 25);
    guardianName->style.smallestSize = 15;
    guardianName->rect.Stretch(12, 30, 12, 6);
    guardianRole = &AddLabel(card, "", style::SMALL_SIZE);
    guardianRole->color = style::FAINT_TEXT;
    guardianRole->style.smallestSize = 11;
    guardianRole->rect.Stretch(12, 8, 12, 40);
    addArrow(1);
}

void LobbyUIController_NEW::BuildFriends() {
    BasicButton& button = AddBasicButton(object, "");
    button.object.Rect().SetAnchors({0, 0});
    button.object.Rect().SetPivot({0, 0});
    button.object.Rect().SetSize({252, 74});
    button.object.Rect().SetAnchoredPosition({MARGIN, MARGIN});
    AddAt(button.object, "Icon", {0, 0.5F}, {12, 2}, {46, 46}).Add<Image>("icons/friends");
    friendsText = &button.label;
    friendsText->style.size = 20;
    friendsText->style.smallestSize = 13;
    friendsText->rect.Stretch(64, 10, 14, 4);
    button.SetClickCallback([this] { OnFriendsButtonHit(); });
}

void LobbyUIController_NEW::BuildPlay() {
    constexpr float WIDTH = 314;
    SceneObject& mode = AddAt(object, "Mode", {1, 0}, {-28, 136}, {WIDTH, 62});
    mode.Add<Image>("interface/panel");
    mode.Add<Button>().Clicked.Add([this] { gameManager.lobbyUIManager->ShowModeSelectionDialog(); });
    SceneObject& icon = AddAt(mode, "Icon", {0, 0.5F}, {10, 0}, {46, 46});
    modeIcon = &icon.Add<Image>();
    modeText = &AddLabel(mode, "", 20);
    modeText->style.align = TextAlign::START;
    modeText->style.smallestSize = 14;
    modeText->rect.Stretch(66, 4, 50, 4);
    AddAt(mode, "Arrow", {1, 0.5F}, {-8, 0}, {40, 40}).Add<Image>("interface/arrow");

    BasicButton& play = AddBasicButton(object, "", style::MAIN_BUTTON);
    play.object.Rect().SetAnchors({1, 0});
    play.object.Rect().SetPivot({1, 0});
    play.object.Rect().SetSize({WIDTH, 104});
    play.object.Rect().SetAnchoredPosition({-28, MARGIN});
    play.label.style.size = 54;
    play.label.style.smallestSize = 24;
    play.object.Add<PlayReadyButton>();
}

}  // namespace zandrel
