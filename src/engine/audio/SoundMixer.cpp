#include "engine/audio/SoundMixer.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <algorithm>
#include <cmath>
#include <utility>

#include "core/LoggerBase.h"
#include "engine/audio/AudioClip.h"

namespace zandrel {

namespace {

constexpr int RATE = 44'100;
constexpr int SAMPLES_AHEAD = 1024;  // 23 ms
constexpr double LONG_SECONDS = 15;  // from here on a sound is read while it plays

int ToMixer(float volume) {
    return static_cast<int>(std::lround(std::clamp(volume, 0.0F, 1.0F) * MIX_MAX_VOLUME));
}

}  // namespace

SoundMixer::SoundMixer(LoggerBase& log) : logger(log) {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        open = Mix_OpenAudio(RATE, AUDIO_S16SYS, 2, SAMPLES_AHEAD) == 0;
        if (!open) SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    if (open) {
        Mix_AllocateChannels(NUM_CHANNELS);
    } else {
        logger.Info("There is no sound: {0}", SDL_GetError());
    }
}

SoundMixer::~SoundMixer() {
    if (!open) return;
    Mix_HaltChannel(-1);
    Mix_FreeMusic(stream);
    for (const auto& [clip, entry] : unpacked)
        Mix_FreeChunk(entry.samples);
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

SoundOutput::Voice SoundMixer::Start(const std::shared_ptr<const AudioClip>& clip, float volume, bool loop) {
    if (!open) return 0;
    const bool streams = clip->seconds >= LONG_SECONDS && !Mix_PlayingMusic() && StartStream(*clip, volume, loop);
    const int place = streams ? STREAM : StartChannel(clip, volume, loop);
    if (place < 0) return 0;
    return places[static_cast<std::size_t>(place)] = ++lastVoice;
}

bool SoundMixer::StartStream(const AudioClip& clip, float volume, bool loop) {
    Mix_FreeMusic(std::exchange(stream, Mix_LoadMUS(clip.path.c_str())));
    Mix_VolumeMusic(ToMixer(volume));
    if (stream && Mix_PlayMusic(stream, loop ? -1 : 1) == 0) return true;
    logger.Warn("SoundMixer cannot play {0}: {1}", clip.name, Mix_GetError());
    return false;
}

int SoundMixer::StartChannel(const std::shared_ptr<const AudioClip>& clip, float volume, bool loop) {
    const int channel = Mix_GroupAvailable(-1);
    Mix_Chunk* samples = channel < 0 ? nullptr : Unpack(clip);
    if (!samples) return -1;
    Mix_Volume(channel, ToMixer(volume));  // it still has the volume of whatever played there before
    return Mix_PlayChannel(channel, samples, loop ? -1 : 0);
}

Mix_Chunk* SoundMixer::Unpack(const std::shared_ptr<const AudioClip>& clip) {
    const auto entry = unpacked.find(clip.get());
    if (entry != unpacked.end() && !entry->second.clip.expired()) return entry->second.samples;
    FreeUnusedSamples();
    Mix_Chunk* samples = Mix_LoadWAV(clip->path.c_str());
    if (samples) {
        unpacked[clip.get()] = {clip, samples};
    } else {
        logger.Warn("SoundMixer cannot play {0}: {1}", clip->name, Mix_GetError());
    }
    return samples;
}

void SoundMixer::FreeUnusedSamples() {
    std::erase_if(unpacked, [](const auto& entry) {
        if (!entry.second.clip.expired()) return false;
        Mix_FreeChunk(entry.second.samples);
        return true;
    });
}

int SoundMixer::FindPlace(Voice voice) const {
    const auto place = std::find(places.begin(), places.end(), voice);
    return voice == 0 || place == places.end() ? -1 : static_cast<int>(place - places.begin());
}

void SoundMixer::SetVolume(Voice voice, float volume) {
    const int place = FindPlace(voice);
    if (place == STREAM) {
        Mix_VolumeMusic(ToMixer(volume));
    } else if (place >= 0) {
        Mix_Volume(place, ToMixer(volume));
    }
}

void SoundMixer::Stop(Voice voice) {
    const int place = FindPlace(voice);
    if (place == STREAM) {
        Mix_HaltMusic();
    } else if (place >= 0) {
        Mix_HaltChannel(place);
    }
}

}  // namespace zandrel
