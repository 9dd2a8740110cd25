/*
 * Passes what an object wants to hear on to the scene's Sound, which keeps the list of what plays.
 * A source holds only its clip, loop flag and volume, and each voice it starts points back at it.
 */
#include "engine/audio/AudioSource.h"

#include <algorithm>
#include <utility>

#include "engine/audio/Sound.h"
#include "engine/scene/Scene.h"

namespace zandrel {

AudioSource::AudioSource() : sound(scene.System<Sound>()) {}

// Voices hold a bare pointer to their source, so none may outlive it.
AudioSource::~AudioSource() {
    Stop();
}

void AudioSource::SetClip(std::shared_ptr<const AudioClip> newClip) {
    if (clip == newClip) return;
    sound.Stop(*this, false);
    clip = std::move(newClip);
}

void AudioSource::SetLoops(bool loop) {
    if (!loop) sound.EndLoop(*this);
    loops = loop;
}

void AudioSource::SetVolume(float newVolume) {
    volume = std::clamp(newVolume, 0.0F, 1.0F);
}

void AudioSource::Play() {
    // The old pass ends even when nothing new can start; one-shots go on.
    sound.Stop(*this, false);
    if (clip && IsActive()) sound.Start({.source = this, .clip = clip, .scale = 1, .oneShot = false, .loops = loops});
}

void AudioSource::PlayOneShot(std::shared_ptr<const AudioClip> once, float volumeScale) {
    if (!once || !IsActive()) return;
    const float scale = std::clamp(volumeScale, 0.0F, 1.0F);
    sound.Start({.source = this, .clip = std::move(once), .scale = scale, .oneShot = true, .loops = false});
}

void AudioSource::Stop() {
    sound.Stop(*this, true);
}

bool AudioSource::IsPlaying() const {
    return sound.IsPlaying(*this);
}

Tween VolumeTo(AudioSource& source, float volume, float seconds) {
    // Each step goes through SetVolume, so the volume stays between 0 and 1 whatever the target
    // is.
    Tween tween(
        source.scene, [&source] { return Tween::Values{source.Volume()}; },
        [&source](const Tween::Values& now) { source.SetVolume(now[0]); }, {volume}, seconds);
    return tween.SetEase(Ease::LINEAR).SetTarget(source);
}

}  // namespace zandrel
