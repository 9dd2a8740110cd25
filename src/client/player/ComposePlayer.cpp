#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/controls/InputManager.h"
#include "client/player/PlayerNews.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void ComposePlayer(GameManager& hub) {
    hub.playerNews = hub.Make<PlayerNews>();
    hub.inputManager = &hub.object.Child("Input").Add<InputManager>();
}

}  // namespace zandrel
