/*
 * Plays voices on the channels of SDL_mixer. Short sounds are unpacked whole and kept for as long
 * as their clip lives; long ones are read while they play, by an effect that writes over a silent
 * chunk. The number of a voice is noted in the place of its channel, which is how later calls find
 * it. While no device is open, Start answers 0, and HasComeUp tries again once the devices look
 * different.
 */
#include "engine/audio/SoundMixer.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <system_error>
#include <utility>

#include "core/LoggerBase.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/SoundStream.h"

namespace zandrel {

namespace {

constexpr int RATE = 44'100;
constexpr int SAMPLES_AHEAD = 1024;  // 23 ms
// Two channels of 2 bytes each, so the silent chunk has 1024 * 4 = 4096 bytes.
constexpr int BYTES_PER_SAMPLE = 4;
constexpr double LONG_SECONDS = 15;  // from here on a sound is read while it plays

int ToMixer(float volume) {
    // MIX_MAX_VOLUME is 128, so a volume of 0.5 becomes 64.
    return static_cast<int>(std::lround(std::clamp(volume, 0.0F, 1.0F) * MIX_MAX_VOLUME));
}

/// Differs as soon as a sound card or a sound server has come or gone. Trying to open one instead would cost
/// milliseconds each time, and a dozen lines on the terminal.
std::string DescribeDevices() {
    const char* servers = std::getenv("XDG_RUNTIME_DIR");
    const std::filesystem::path folder = servers ? servers : "/run";
    std::string changes;
    for (const std::filesystem::path& place :
         {std::filesystem::path("/dev/snd"), folder / "pulse", folder / "pipewire-0"}) {
        // With an error code a missing place does not throw; it adds a "-", so that both coming
        // and going change the text.
        std::error_code isMissing;
        const auto time = std::filesystem::last_write_time(place, isMissing);
        changes += (isMissing ? "-" : std::to_string(time.time_since_epoch().count())) + ' ';
    }
    return changes;
}

}  // namespace

SoundMixer::SoundMixer(LoggerBase& log) : logger(log), silence(std::make_unique<Mix_Chunk>()) {
    // Static, because the chunk only points at these bytes. With allocated at 0, SDL_mixer does
    // not take them for its own.
    static std::array<Uint8, SAMPLES_AHEAD * BYTES_PER_SAMPLE> nothing{};
    *silence = {.allocated = 0, .abuf = nothing.data(), .alen = nothing.size(), .volume = MIX_MAX_VOLUME};
    Open();
}

void SoundMixer::Open() {
    // Noted before the attempt, so that a device which appears during it still counts as a change
    // at the next look.
    triedDevices = DescribeDevices();
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        open = Mix_OpenAudio(RATE, AUDIO_S16SYS, 2, SAMPLES_AHEAD) == 0;
        // Balances the SDL_InitSubSystem above, since the destructor quits only when the mixer is
        // open.
        if (!open) SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    if (open) {
        // SDL_mixer starts with 8 channels; there must be no more of them than there are places,
        // as the channel is the index.
        Mix_AllocateChannels(NUM_CHANNELS);
    } else {
        logger.Info("There is no sound: {0}", SDL_GetError());
    }
}

bool SoundMixer::HasComeUp() {
    constexpr auto BETWEEN_LOOKS = std::chrono::seconds(1);
    const auto now = std::chrono::steady_clock::now();
    // Once open, the answer is false again, so late voices are started only by the call that
    // opened the device.
    if (open || now < nextLook) return false;
    nextLook = now + BETWEEN_LOOKS;
    if (triedDevices != DescribeDevices()) Open();
    return open;
}

SoundMixer::~SoundMixer() {
    if (!open) return;
    // Comes first: halting ends the effects, which delete their streams, and no chunk is freed
    // while it plays.
    Mix_HaltChannel(-1);
    for (const auto& [clip, entry] : unpacked)
        Mix_FreeChunk(entry.samples);
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

SoundOutput::Voice SoundMixer::Start(const std::shared_ptr<const AudioClip>& clip, float volume, bool loop) {
    // Gives any free channel, or -1 when all are busy; the sound is then left out rather than
    // cutting off another.
    const int channel = open ? Mix_GroupAvailable(-1) : -1;
    if (channel < 0) return 0;
    Mix_Volume(channel, ToMixer(volume));  // it still has the volume of whatever played there before
    const bool streams = clip->seconds >= LONG_SECONDS;
    if (!(streams ? StartStream(channel, *clip, loop) : StartUnpacked(channel, clip, loop))) return 0;
    // Writing over the old number is what makes the voice that played here before impossible to
    // find. Numbers are counted up from 1, as 0 is none.
    return places[static_cast<std::size_t>(channel)] = ++lastVoice;
}

bool SoundMixer::StartStream(int channel, const AudioClip& clip, bool loop) {
    std::unique_ptr<SoundStream> stream;
    try {
        stream = std::make_unique<SoundStream>(clip, RATE, loop);
    } catch (const std::exception& error) {
        logger.Warn("SoundMixer cannot play {0}: {1}", clip.name, error.what());
        return false;
    }
    // SDL_mixer hands over the channel's bytes while it mixes, and the stream replaces the silence
    // in them.
    const auto read = [](int, void* bytes, int size, void* source) {
        static_cast<SoundStream*>(source)->Read(static_cast<std::uint8_t*>(bytes), size);
    };
    const auto end = [](int, void* source) { delete static_cast<SoundStream*>(source); };
    // Repeats come on top of the first pass, which makes up for the rounding down: 20 seconds are
    // 861.3 chunks, so 861 repeats give 862 chunks.
    const int repeats = loop ? -1 : static_cast<int>(clip.seconds * RATE / SAMPLES_AHEAD);
    if (Mix_PlayChannel(channel, silence.get(), repeats) < 0) return false;
    // If this fails, the stream still belongs to the pointer here and goes with it, and the
    // channel must not go on with bare silence.
    if (Mix_RegisterEffect(channel, read, end, stream.get()) == 0) {
        Mix_HaltChannel(channel);
        return false;
    }
    stream.release();  // `end` deletes it as soon as the channel falls silent
    return true;
}

bool SoundMixer::StartUnpacked(int channel, const std::shared_ptr<const AudioClip>& clip, bool loop) {
    Mix_Chunk* samples = Unpack(clip);
    return samples && Mix_PlayChannel(channel, samples, loop ? -1 : 0) >= 0;
}

Mix_Chunk* SoundMixer::Unpack(const std::shared_ptr<const AudioClip>& clip) {
    const auto entry = unpacked.find(clip.get());
    // The key is a bare address, which a new clip may get after an old one is gone. An expired
    // entry therefore belongs to another clip.
    if (entry != unpacked.end() && !entry->second.clip.expired()) return entry->second.samples;
    // Also removes an expired entry at this very address, whose chunk would be lost when the entry
    // is overwritten below.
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
    // Places not used yet hold 0, so a search for 0 would find one of them.
    return voice == 0 || place == places.end() ? -1 : static_cast<int>(place - places.begin());
}

void SoundMixer::SetVolume(Voice voice, float volume) {
    if (const int place = FindPlace(voice); place >= 0) Mix_Volume(place, ToMixer(volume));
}

void SoundMixer::Stop(Voice voice) {
    if (const int place = FindPlace(voice); place >= 0) Mix_HaltChannel(place);
}

}  // namespace zandrel
