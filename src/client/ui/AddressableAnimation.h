#pragma once

#include "client/ui/AddressableContent.h"
#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

/// Gives the `Animator` on its object a set of movements by its address.
class AddressableAnimation final : public AddressableContent<AnimationSet> {
public:
    using Callback = std::function<void()>;

    /// One of the two is called; after a set that is damaged, `onCompleted`, and nothing has changed.
    void SetAnimatorController(const std::string& address, Callback onCompleted = {}, Callback doesntExist = {}) {
        const auto call = [](const Callback& callback) {
            if (callback) callback();
        };
        Load(
            address,
            [this, onCompleted, call](const std::shared_ptr<const AnimationSet>& loaded) {
                if (loaded) object.Get<Animator>().SetSet(loaded);
                call(onCompleted);
            },
            [doesntExist, call] { call(doesntExist); });
    }
    void ClearAsset() {
        Release();
        object.Get<Animator>().SetSet(nullptr);
    }
    void SetAnimationSpeed(float speed) { object.Get<Animator>().speed = speed; }
};

}  // namespace zandrel
