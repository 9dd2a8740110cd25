#pragma once

#include <array>
#include <chrono>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/audio/SoundOutput.h"

struct Mix_Chunk;

namespace zandrel {

class LoggerBase;

/// The loudspeakers. Without a sound card it swallows everything, until one is plugged in.
class SoundMixer final : public SoundOutput {
public:
    explicit SoundMixer(LoggerBase& log);
    ~SoundMixer() override;
    SoundMixer(const SoundMixer&) = delete;
    SoundMixer& operator=(const SoundMixer&) = delete;

    Voice Start(const std::shared_ptr<const AudioClip>& clip, float volume, bool loop) override;
    void SetVolume(Voice voice, float volume) override;
    void Stop(Voice voice) override;
    bool HasComeUp() override;

private:
    static constexpr int NUM_CHANNELS = 64;

    struct Unpacked {
        std::weak_ptr<const AudioClip> clip;
        Mix_Chunk* samples;
    };

    void Open();
    /// Music, of which there are two while one fades into the other: nobody waits until it is unpacked.
    bool StartStream(int channel, const AudioClip& clip, bool loop);
    bool StartUnpacked(int channel, const std::shared_ptr<const AudioClip>& clip, bool loop);
    Mix_Chunk* Unpack(const std::shared_ptr<const AudioClip>& clip);
    void FreeUnusedSamples();
    int FindPlace(Voice voice) const;

    LoggerBase& logger;
    bool open = false;
    std::string triedDevices;  // what there was when it was last opened in vain
    std::chrono::steady_clock::time_point nextLook;
    std::array<Voice, NUM_CHANNELS> places{};  // who plays there, or played last
    Voice lastVoice = 0;
    std::unordered_map<const AudioClip*, Unpacked> unpacked;
    std::unique_ptr<Mix_Chunk> silence;  // what a channel plays into which a stream is read
};

}  // namespace zandrel
