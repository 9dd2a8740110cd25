#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/ui/UIManager.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void ComposeUi(GameManager& hub) {
    hub.uiManager = &hub.object.Child("Interface").Add<UIManager>();
}

}  // namespace zandrel
