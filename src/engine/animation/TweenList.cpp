/*
 * Moves the playbacks of a scene on. Add only queues them; Update takes over those of earlier
 * frames, drops what has ended or joined a sequence, and advances the rest by their own `elapsed`.
 */
#include "engine/animation/TweenList.h"

#include <algorithm>

#include "core/LoggerBase.h"

namespace zandrel {

void TweenList::Update(double seconds, std::uint64_t frame) {
    std::erase_if(playing, [](const auto& each) { return !each->IsPlaying() || each->inSequence; });
    // Stopping at the first later entry relies on Add being called with rising frames.
    const auto later =
        std::find_if(added.begin(), added.end(), [frame](const Added& each) { return each.frame >= frame; });
    for (auto each = added.begin(); each != later; ++each) {
        if (!each->playback->inSequence) playing.push_back(std::move(each->playback));
    }
    added.erase(added.begin(), later);

    for (const auto& each : playing) {
        // An earlier callback in this same loop may have ended it.
        if (!each->IsPlaying()) continue;
        each->elapsed += seconds;
        if (!Guard(logger, "Tween", [&] { each->MoveTo(each->elapsed); })) each->Kill();
    }
}

void TweenList::EndFor(const Referable& target, bool complete) {
    for (const auto& each : playing)
        each->EndFor(target, complete);
    // By number: callbacks may add more.
    for (std::size_t place = 0; place < added.size(); ++place) {
        // Held by a copy, since a callback may let `added` grow and move its entries.
        const std::shared_ptr<Playback> each = added[place].playback;
        if (!each->inSequence) each->EndFor(target, complete);
    }
}

}  // namespace zandrel
