#pragma once

#include <memory>

#include "engine/animation/Tween.h"
#include "engine/audio/AudioClip.h"
#include "engine/scene/Component.h"

namespace zandrel {

class Sound;

/// Gives an object its sounds: one clip, which may be looped, and any number of one-shots on top of it. They end when
/// the object is deactivated, and an inactive one plays nothing.
class AudioSource final : public Component {
public:
    AudioSource();
    ~AudioSource() override;

    const std::shared_ptr<const AudioClip>& Clip() const { return clip; }
    /// Stops the clip that was set before.
    void SetClip(std::shared_ptr<const AudioClip> newClip);

    bool Loops() const { return loops; }
    /// Switched on, it holds from the next `Play`; switched off, a clip that is playing plays to its end.
    void SetLoops(bool loop);

    /// From 0 to 1, for everything that this source plays.
    float Volume() const { return volume; }
    void SetVolume(float newVolume);

    /// Plays the clip from its beginning.
    void Play();
    void PlayOneShot(std::shared_ptr<const AudioClip> once, float volumeScale = 1);
    /// Stops the clip and the one-shots.
    void Stop();
    bool IsPlaying() const;

    void OnDisabled() override { Stop(); }

private:
    Sound& sound;
    std::shared_ptr<const AudioClip> clip;
    bool loops = false;
    float volume = 1;
};

/// Lets a source become louder or softer, such as
///
///     VolumeTo(source, 0, 2).SetDelay(1).OnComplete([&source] { source.Stop(); });
Tween VolumeTo(AudioSource& source, float volume, float seconds);

}  // namespace zandrel
