#pragma once

#include "client/app/SoundType.h"
#include "core/Signal.h"
#include "engine/scene/Component.h"

namespace zandrel {

class AudioManager;

/// Lets the button on its object be heard.
class ButtonSound final : public Component {
public:
    explicit ButtonSound(AudioManager& audioManager, SoundType click = SoundType::CLICK)
        : clickSoundType(click), audio(audioManager) {}
    void OnCreated() override;

    SoundType clickSoundType;

private:
    AudioManager& audio;
    Subscription clicks;
};

/// The same for a toggle, which may sound one way only.
class ToggleSound final : public Component {
public:
    explicit ToggleSound(AudioManager& audioManager, SoundType on = SoundType::CLICK, SoundType off = SoundType::NONE)
        : audio(audioManager), onSoundType(on), offSoundType(off) {}
    void OnCreated() override;

private:
    AudioManager& audio;
    SoundType onSoundType;
    SoundType offSoundType;
    Subscription changes;
};

}  // namespace zandrel
