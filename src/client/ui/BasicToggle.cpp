/*
 * Makes toggles heard: AddBasicToggle builds the usual one and hands it to LetBeHeard, which
 * reaches the audio manager through the toggle's scene.
 */
#include "client/ui/BasicToggle.h"

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Toggle.h"

namespace zandrel {

Toggle& AddBasicToggle(SceneObject& parent, std::string_view label) {
    Toggle& toggle = AddToggle(parent, label);
    LetBeHeard(toggle);
    return toggle;
}

void LetBeHeard(Toggle& toggle) {
    toggle.object.Add<ToggleSound>(*GameManager::Of(toggle.scene).audioManager);
}

}  // namespace zandrel
