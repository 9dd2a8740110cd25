#pragma once

#include <memory>
#include <vector>

#include "core/Arrivals.h"
#include "core/Clock.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/SoundOutput.h"

namespace zandrel {

class AudioSource;
class Scene;

/// All that sounds in a scene: `scene.System<Sound>()`. Sounds begin and end by the clock alone, with or without an
/// output; once a frame the output hears of it.
class Sound {
public:
    struct Playing {
        std::shared_ptr<const AudioClip> clip;
        float volume;   // as it is heard
        double endsAt;  // by the clock; infinite for a loop
    };

    explicit Sound(Scene& scene);
    ~Sound();
    Sound(const Sound&) = delete;
    Sound& operator=(const Sound&) = delete;

    /// Where it can be heard from now on; none at first.
    void SetOutput(std::unique_ptr<SoundOutput> newOutput);

    /// What plays right now, the earliest start first.
    std::vector<Playing> NowPlaying() const;

private:
    friend class AudioSource;

    struct Voice {
        const AudioSource* source;
        std::shared_ptr<const AudioClip> clip;
        float scale;
        bool oneShot;
        bool loops;  // in the output, until it is stopped there
        double startedAt;
        double endsAt;
        SoundOutput::Voice heard = 0;
        float heardVolume = 0;
    };

    // For the sources.
    void Start(Voice voice);
    void Stop(const AudioSource& source, bool oneShotsToo);
    void EndLoop(const AudioSource& source);
    bool IsPlaying(const AudioSource& source) const;

    void Update();
    /// What was started before there was somewhere to be heard.
    void StartLateVoices();

    const Clock& clock;
    std::unique_ptr<SoundOutput> output;
    std::vector<Voice> voices;
    Subscription polling;
};

}  // namespace zandrel
