#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Sprite.h"

namespace zandrel {

class SceneObject;

/// One movement of a figure or an element: pictures that follow each other, or any change of the object, or both.
struct AnimationClip {
    std::string name;
    std::vector<SpritePtr> frames;
    float framesPerSecond = 12;
    bool loops = true;
    /// Moves the object to where it is after so many seconds, such as a button that swells.
    std::function<void(SceneObject& object, float seconds)> pose;
    /// Of a clip without frames.
    float seconds = 1;
    /// Until its first pass is over, only heavier ones may take its place (`Animator::TryPlay`). What weighs nothing
    /// can be left at any time.
    int weight = 0;

    float Length() const { return frames.empty() ? seconds : static_cast<float>(frames.size()) / framesPerSecond; }
};

/// All that one kind of figure can do, by name. Figures share it.
struct AnimationSet {
    std::string name;
    /// The first one plays when an object gets the set.
    std::vector<AnimationClip> clips;

    const AnimationClip* Find(std::string_view clip) const;
};

}  // namespace zandrel
