/*
 * Shows the latest chat message alone, then fades it out. `OnMessage` sorts out what may be seen,
 * puts the rest into the one line and starts `FadeOutEventually` afresh, which shows the line,
 * waits, lowers the opacity of the group and hides it.
 */
#include "client/hud/InGameChatPanelController.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/hud/InGameChatMessageController.h"
#include "client/hud/WaitingAreaUI.h"
#include "client/people/ChatManager.h"
#include "client/people/InGameChatManager.h"
#include "client/people/MutedPlayers.h"
#include "client/people/People.h"
#include "client/ui/UIManager.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/LineLayout.h"

namespace zandrel {

bool InGameChatPanelController::IsShownIn(UIState state) const {
    return state == UIState::PLAYING || state == UIState::WAITING_AREA || state == UIState::DEATH;
}

void InGameChatPanelController::OnCreated() {
    auto& column = object.Add<ColumnLayout>();
    column.align = LayoutAlign::START;
    column.fitsWidth = column.fitsHeight = true;
    mainCanvasGroup = &object.Add<ElementGroup>();
    mainCanvasGroup->catchesPointer = false;
    singleChatMessageDisplay = &InGameChatMessageController::Add(object, false);
    Hide();
    messages = gameManager.people->inGameChatManager->MessageReceived.Subscribe(
        [this](const ChatMessage& message) { OnMessage(message); });
}

void InGameChatPanelController::OnMessage(const ChatMessage& message) {
    const People& people = *gameManager.people;
    if (people.mutedPlayers->Contains(message.senderId) || people.chatManager->IsChatDisabled()) return;
    // What arrives while the panel is away is dropped, not kept for later.
    if (!object.IsActiveInHierarchy()) return;
    singleChatMessageDisplay->Init(message);
    // Otherwise the earlier routine would go on lowering the same opacity and hide the new message
    // too soon.
    fading.Stop();
    Start(FadeOutEventually(), fading);
}

void InGameChatPanelController::Show() {
    // Who waits sees a card beside the buttons above, which may reach as far to the left as the words to the right.
    constexpr float BUTTONS = 56;
    const bool isBelowCard = gameManager.uiManager->uiState == UIState::WAITING_AREA;
    // A card 100 high pushes the words down by 44; one of 40 gives 0 rather than a negative
    // padding.
    object.Get<ColumnLayout>().padding.top = isBelowCard ? std::max(waitingArea.CardHeight() - BUTTONS, 0.0F) : 0;
    singleChatMessageDisplay->object.SetActive(true);
    mainCanvasGroup->alpha = 1;
}

void InGameChatPanelController::Hide() {
    singleChatMessageDisplay->object.SetActive(false);
    mainCanvasGroup->alpha = 0;
}

Routine InGameChatPanelController::FadeOutEventually() {
    Show();
    co_await Seconds(timeTillFade);
    while (mainCanvasGroup->alpha > 0) {
        // At 60 updates a second each step takes about 0.033, so the fade lasts about 30 updates
        // whatever the frame rate makes of their number.
        mainCanvasGroup->alpha -= scene.time.delta / fadeLength;
        co_await NextUpdate();
    }
    // The last step may have gone below 0; this sets it to exactly 0.
    Hide();
}

}  // namespace zandrel
