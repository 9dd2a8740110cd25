/*
 * Adds the tutorial manager to a child object named "Tutorial" and publishes it on the hub.
 */
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/tutorial/TutorialManager.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void ComposeTutorial(GameManager& hub) {
    hub.tutorialManager = &hub.object.Child("Tutorial").Add<TutorialManager>();
}

}  // namespace zandrel
