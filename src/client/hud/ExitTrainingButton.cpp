/*
 * Provides a button by which the player leaves a practice match, and AddWayOut, which gives such
 * buttons a common look. The panel and the button within it are sized separately, so both must be
 * set whenever the size changes.
 */
#include "client/hud/ExitTrainingButton.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/tutorial/TutorialManager.h"
#include "client/ui/BasicButton.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Text.h"

namespace zandrel {

BasicButton& AddWayOut(SceneObject& panel, const char* textID) {
    constexpr Vector2 SIZE{186, 68};
    BasicButton& button = AddBasicButton(panel, "");
    panel.Rect().SetSize(SIZE);
    button.object.Rect().SetSize(SIZE);
    // The words stay in one line and may become smaller down to this size, so that a long
    // translation still finds room.
    button.label.style.smallestSize = style::TEXT_SIZE;
    button.label.style.wraps = false;
    button.label.object.Add<LumoLocalizedText>(textID);
    return button;
}

bool ExitTrainingButton::IsShownIn(UIState state) const {
    const bool isThere = state == UIState::PLAYING || state == UIState::DEATH || state == UIState::WAITING_AREA;
    return isThere && gameManager.IsPractice() && !gameManager.tutorialManager->IsTutorialActive();
}

void ExitTrainingButton::OnCreated() {
    constexpr Vector2 BESIDE_WAITING_AREA{150, 68};  // on the narrowest phone
    BasicButton& leave = AddWayOut(object, "InGame/Menu/Leave");
    leave.SetClickCallback([this] { gameManager.LeaveGame(); });
    // Must follow AddWayOut, which has just set both to 186 by 68.
    object.Rect().SetSize(BESIDE_WAITING_AREA);
    leave.object.Rect().SetSize(BESIDE_WAITING_AREA);
}

}  // namespace zandrel
