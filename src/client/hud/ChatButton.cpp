/*
 * Sends its fixed phrase on a click, then tells whoever set a callback.
 */
#include "client/hud/ChatButton.h"

#include "client/app/GameManager.h"
#include "client/people/InGameChatManager.h"
#include "client/people/People.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"

namespace zandrel {

ChatButton::ChatButton(ChatType phrase) : message(phrase) {
    // A Button must already be on the object.
    object.Get<Button>().Clicked.Add([this] {
        gameManager.people->inGameChatManager->SendPhrase(message);
        if (clickCallback) clickCallback();
    });
}

}  // namespace zandrel
