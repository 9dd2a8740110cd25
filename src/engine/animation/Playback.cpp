/*
 * Ties a playback to the object or component it aims at, and ends it when asked to for that
 * target.
 */
#include "engine/animation/Playback.h"

#include <utility>

#include "engine/scene/SceneObject.h"

namespace zandrel {

void Playback::Aim(SceneObject& target) {
    object = &target;
    aimsAtObject = true;
}

void Playback::Aim(Component& target) {
    Aim(target.object);
    component = &target;
    aimsAtComponent = true;
}

void Playback::EndFor(const Referable& target, bool complete) {
    const bool aimed = static_cast<const Referable*>(object.Get()) == &target ||
                       static_cast<const Referable*>(component.Get()) == &target;
    if (!aimed || !IsPlaying()) return;
    complete ? Complete() : Kill();
}

void Playback::End() {
    // Set before the call, so that the callback already finds it ended. Taking the callback out
    // keeps a second End from calling it again.
    ended = true;
    if (const auto called = std::exchange(onComplete, nullptr)) called();
}

}  // namespace zandrel
