#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/animation/Playback.h"

namespace zandrel {

class LoggerBase;

/// All tweens and sequences of a scene.
class TweenList {
public:
    explicit TweenList(LoggerBase& log) : logger(log) {}

    /// It begins in the frame after the given one, so that its maker can still change it.
    void Add(std::shared_ptr<Playback> playback, std::uint64_t frame) { added.push_back({std::move(playback), frame}); }
    /// In the order of their making.
    void Update(double seconds, std::uint64_t frame);
    /// Ends all that aim at this object or component.
    void EndFor(const Referable& target, bool complete);

private:
    LoggerBase& logger;
    std::vector<std::shared_ptr<Playback>> playing;
    struct Added {
        std::shared_ptr<Playback> playback;
        std::uint64_t frame;
    };
    std::vector<Added> added;
};

}  // namespace zandrel
