#pragma once

#include <functional>
#include <string>

#include "client/app/SoundType.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

/// What was gained, as small pictures that fly from where it came out to where it is counted.
struct Doobers {
    std::string picture;
    int count = 0;
    SceneObject& source;
    SceneObject& destination;
    /// Where they gather for a moment; none: at the share `gatheredAt` of the way.
    SceneObject* gathering = nullptr;
    float gatheredAt = 1;
    /// In an arc, instead of straight to where they gather.
    bool rises = true;
    /// They fly no longer than `destination` is shown.
    bool endsWithDestination = false;
    SoundType sound = SoundType::NONE;
    /// For each picture, with how much of `count` it stands for.
    std::function<void(float amount)> arrived = {};
};

/// However much it is, so many fly at most.
inline constexpr int MOST_DOOBERS = 50;

/// Whoever destroys the answered object stops them all; it goes by itself when the last has arrived. None when there is
/// nothing to fly.
SceneObject* ShowDoobers(const Doobers& doobers);

}  // namespace zandrel
