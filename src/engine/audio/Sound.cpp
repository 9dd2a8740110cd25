/*
 * Keeps the list of a scene's voices and works out by the clock when each one is over. The output,
 * if there is one, is only told what to start, stop or change. Sources add and remove voices, and
 * Update, which is polled, drops those whose time is past and passes on new volumes.
 */
#include "engine/audio/Sound.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/audio/AudioSource.h"
#include "engine/scene/Scene.h"

namespace zandrel {

Sound::Sound(Scene& scene) : clock(scene.clock), polling(scene.arrivals.Poll("Sound", [this] { Update(); })) {}

Sound::~Sound() = default;

void Sound::SetOutput(std::unique_ptr<SoundOutput> newOutput) {
    output = std::move(newOutput);
    StartLateVoices();
}

void Sound::StartLateVoices() {
    for (Voice& voice : voices) {
        voice.heardVolume = voice.source->Volume() * voice.scale;
        const bool goesOn = output && std::isinf(voice.endsAt);  // all others are over soon
        // A number from an earlier output means nothing to this one, so each voice gets a new
        // number or 0.
        voice.heard = goesOn ? output->Start(voice.clip, voice.heardVolume, true) : 0;
    }
}

std::vector<Sound::Playing> Sound::NowPlaying() const {
    std::vector<Playing> playing;
    for (const Voice& voice : voices) {
        // A voice that is over stays in the list until the next Update, so its end is checked here
        // too.
        if (voice.endsAt > clock.Seconds()) {
            playing.push_back({voice.clip, voice.source->Volume() * voice.scale, voice.endsAt});
        }
    }
    return playing;
}

void Sound::Start(Voice voice) {
    voice.startedAt = clock.Seconds();
    voice.endsAt = voice.loops ? std::numeric_limits<double>::infinity() : voice.startedAt + voice.clip->seconds;
    voice.heardVolume = voice.source->Volume() * voice.scale;
    // A one-shot from far away stays unheard; it takes no place from the others.
    if (output && voice.scale > 0) voice.heard = output->Start(voice.clip, voice.heardVolume, voice.loops);
    voices.push_back(std::move(voice));
}

void Sound::Stop(const AudioSource& source, bool oneShotsToo) {
    std::erase_if(voices, [&](const Voice& voice) {
        if (voice.source != &source || (voice.oneShot && !oneShotsToo)) return false;
        if (output) output->Stop(voice.heard);
        return true;
    });
}

void Sound::EndLoop(const AudioSource& source) {
    for (Voice& voice : voices) {
        if (voice.source != &source || !std::isinf(voice.endsAt)) continue;
        // Rounds up to the end of the pass under way: a clip of 2 seconds, 5 seconds after its
        // start, gets 3 passes and ends at 6. At the very start the quotient is 0, hence at least
        // one pass.
        const double passes = std::ceil((clock.Seconds() - voice.startedAt) / voice.clip->seconds);
        voice.endsAt = voice.startedAt + std::max(passes, 1.0) * voice.clip->seconds;
    }
}

bool Sound::IsPlaying(const AudioSource& source) const {
    const double now = clock.Seconds();
    return std::any_of(voices.begin(), voices.end(),
                       [&](const Voice& voice) { return voice.source == &source && voice.endsAt > now; });
}

void Sound::Update() {
    const double now = clock.Seconds();
    std::erase_if(voices, [&](const Voice& voice) {
        if (voice.endsAt > now) return false;
        // What was started as a loop repeats in the output even after EndLoop has given it an end,
        // while any other voice runs out there by itself.
        if (output && voice.loops) output->Stop(voice.heard);
        return true;
    });
    if (!output) return;
    if (output->HasComeUp()) StartLateVoices();
    for (Voice& voice : voices) {
        const float volume = voice.source->Volume() * voice.scale;
        // Keeps the new volume and compares the old one, so the output hears only of changes.
        if (std::exchange(voice.heardVolume, volume) != volume) output->SetVolume(voice.heard, volume);
    }
}

}  // namespace zandrel
