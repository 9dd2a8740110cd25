#include "engine/audio/AudioSource.h"

#include <algorithm>
#include <utility>

#include "engine/audio/Sound.h"

namespace zandrel {

AudioSource::AudioSource(Sound& soundToUse) : sound(soundToUse) {
    sound.sources.push_back(this);
}

AudioSource::~AudioSource() {
    sound.Stop(*this, true);
    std::erase(sound.sources, this);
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
    fade.reset();
    volume = std::clamp(newVolume, 0.0F, 1.0F);
}

void AudioSource::Play() {
    sound.Stop(*this, false);
    if (clip) sound.Start({.source = this, .clip = clip, .scale = 1, .oneShot = false, .loops = loops});
}

void AudioSource::PlayOneShot(std::shared_ptr<const AudioClip> once, float volumeScale) {
    if (!once) return;
    const float scale = std::clamp(volumeScale, 0.0F, 1.0F);
    sound.Start({.source = this, .clip = std::move(once), .scale = scale, .oneShot = true, .loops = false});
}

void AudioSource::Stop() {
    if (fade && fade->stops) volume = fade->from;
    fade.reset();
    sound.Stop(*this, true);
}

bool AudioSource::IsPlaying() const {
    return sound.IsPlaying(*this);
}

void AudioSource::Fade(float toVolume, double seconds, double delay) {
    StartFade(toVolume, seconds, delay, false);
}

void AudioSource::FadeOutAndStop(double seconds, double delay) {
    StartFade(0, seconds, delay, true);
}

void AudioSource::StartFade(float toVolume, double seconds, double delay, bool stops) {
    const double startsAt = sound.clock.Seconds() + std::max(delay, 0.0);
    fade = Course{volume, toVolume, startsAt, startsAt + std::max(seconds, 0.0), stops};
}

void AudioSource::UpdateFade(double now) {
    if (!fade || now < fade->startsAt) return;
    if (now < fade->endsAt) {
        const double share = (now - fade->startsAt) / (fade->endsAt - fade->startsAt);
        volume = fade->from + (fade->to - fade->from) * static_cast<float>(share);
        return;
    }
    volume = fade->to;
    if (fade->stops) {
        Stop();
    } else {
        fade.reset();
    }
}

}  // namespace zandrel
