#pragma once

#include <memory>

namespace zandrel {

struct AudioClip;

/// Where sound ends up. What plays, how loud and until when is decided before it.
class SoundOutput {
public:
    /// One started sound; 0 is none.
    using Voice = int;

    virtual ~SoundOutput() = default;

    /// Volumes run from 0 to 1. Answers none when the sound cannot be heard.
    virtual Voice Start(const std::shared_ptr<const AudioClip>& clip, float volume, bool loop) = 0;
    // Nothing happens to a voice that has ended.
    virtual void SetVolume(Voice voice, float volume) = 0;
    virtual void Stop(Voice voice) = 0;
    /// Asked once a frame. True when nothing could be heard until now and everything can from now on.
    virtual bool HasComeUp() { return false; }
};

}  // namespace zandrel
