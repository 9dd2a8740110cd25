#pragma once

#include <array>
#include <unordered_map>

#include "engine/audio/SoundOutput.h"

struct Mix_Chunk;
typedef struct _Mix_Music Mix_Music;

namespace zandrel {

class LoggerBase;

/// The loudspeakers. Without a sound card it swallows everything.
class SoundMixer final : public SoundOutput {
public:
    explicit SoundMixer(LoggerBase& log);
    ~SoundMixer() override;
    SoundMixer(const SoundMixer&) = delete;
    SoundMixer& operator=(const SoundMixer&) = delete;

    Voice Start(const std::shared_ptr<const AudioClip>& clip, float volume, bool loop) override;
    void SetVolume(Voice voice, float volume) override;
    void Stop(Voice voice) override;

private:
    static constexpr int NUM_CHANNELS = 64;
    static constexpr int STREAM = NUM_CHANNELS;  // the one place for a sound that is read while it plays

    struct Unpacked {
        std::weak_ptr<const AudioClip> clip;
        Mix_Chunk* samples;
    };

    bool StartStream(const AudioClip& clip, float volume, bool loop);
    int StartChannel(const std::shared_ptr<const AudioClip>& clip, float volume, bool loop);
    Mix_Chunk* Unpack(const std::shared_ptr<const AudioClip>& clip);
    void FreeUnusedSamples();
    int FindPlace(Voice voice) const;

    LoggerBase& logger;
    bool open = false;
    std::array<Voice, NUM_CHANNELS + 1> places{};  // who plays there, or played last
    Voice lastVoice = 0;
    std::unordered_map<const AudioClip*, Unpacked> unpacked;
    Mix_Music* stream = nullptr;
};

}  // namespace zandrel
