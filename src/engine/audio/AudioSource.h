#pragma once

#include <memory>
#include <optional>

#include "engine/audio/AudioClip.h"

namespace zandrel {

class Sound;

/// Something that sounds: one clip that can be looped, and any number of one-shots on top of it. Its sounds end with
/// it.
class AudioSource {
public:
    explicit AudioSource(Sound& sound);
    ~AudioSource();
    AudioSource(const AudioSource&) = delete;
    AudioSource& operator=(const AudioSource&) = delete;

    const std::shared_ptr<const AudioClip>& Clip() const { return clip; }
    /// Stops the clip that was set before.
    void SetClip(std::shared_ptr<const AudioClip> newClip);

    bool Loops() const { return loops; }
    /// Switched on, it holds from the next `Play`; switched off, a clip that is playing plays to its end.
    void SetLoops(bool loop);

    /// From 0 to 1, for everything that this source plays. Ends a fade.
    float Volume() const { return volume; }
    void SetVolume(float newVolume);

    /// Plays the clip from its beginning.
    void Play();
    void PlayOneShot(std::shared_ptr<const AudioClip> once, float volumeScale = 1);
    /// Stops the clip, the one-shots and a fade.
    void Stop();
    bool IsPlaying() const;

    void Fade(float toVolume, double seconds, double delay = 0);
    /// Afterwards the source has its volume again, for the next sound.
    void FadeOutAndStop(double seconds, double delay = 0);

private:
    friend class Sound;

    struct Course {
        float from;
        float to;
        double startsAt;
        double endsAt;
        bool stops;
    };

    void StartFade(float toVolume, double seconds, double delay, bool stops);
    void UpdateFade(double now);

    Sound& sound;
    std::shared_ptr<const AudioClip> clip;
    bool loops = false;
    float volume = 1;
    std::optional<Course> fade;
};

}  // namespace zandrel
