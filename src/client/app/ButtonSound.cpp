#include "client/app/ButtonSound.h"

#include "client/app/AudioManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Toggle.h"

namespace zandrel {

void ButtonSound::OnCreated() {
    clicks = object.Get<Button>().Clicked.Subscribe([this] { audio.PlaySound(clickSoundType); });
}

void ToggleSound::OnCreated() {
    constexpr int AFTER_OTHERS = 1;  // who switches the sound on is to hear it
    changes = object.Get<Toggle>().Changed.Subscribe(
        [this](bool isOn) { audio.PlaySound(isOn ? onSoundType : offSoundType); }, AFTER_OTHERS);
}

}  // namespace zandrel
