/*
 * Creates the player's controls under the hub: news and buttons through Make, the others as parts
 * of named child objects.
 */
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/controls/AbilityButtonUIManager.h"
#include "client/controls/AbilityPreviewManager.h"
#include "client/controls/ClientPreviewBuildBehavior.h"
#include "client/controls/InputManager.h"
#include "client/controls/JoystickInputIndicator.h"
#include "client/player/PlayerNews.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void ComposePlayer(GameManager& hub) {
    hub.playerNews = hub.Make<PlayerNews>();
    hub.abilityButtonUIManager = hub.Make<AbilityButtonUIManager>(hub);
    hub.abilityPreviewManager = &hub.object.Child("Aim").Add<AbilityPreviewManager>();
    // This one and the next live as parts of their child objects; no hub pointer to them is set
    // here.
    hub.object.Child("Building").Add<ClientPreviewBuildBehavior>();
    hub.object.Child("Direction").Add<JoystickInputIndicator>();
    hub.inputManager = &hub.object.Child("Input").Add<InputManager>();
}

}  // namespace zandrel
