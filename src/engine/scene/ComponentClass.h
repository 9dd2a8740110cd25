#pragma once

#include <string_view>
#include <type_traits>

#include "core/Names.h"

namespace zandrel {

/// What a scene knows of a class of components, so that it calls only what the class has written itself.
struct ComponentClass {
    std::string_view name;
    int priority;
    bool starts;
    bool fixedSteps;
    bool frames;
    bool animates;
    bool lateFrames;
    bool draws;

    template <class T>
    static const ComponentClass& Of();
};

namespace component_class {

// A callback that the class has not written is still the one of `Component`. One that cannot be reached from here was
// written.
#define ZANDREL_HAS_OWN(callback) \
    (!requires { requires std::is_same_v<decltype(&T::callback), decltype(&Component::callback)>; })

template <class T, class Component>
inline constexpr ComponentClass TABLE{
    .name = CLASS_NAME<T>,
    .priority = T::PRIORITY,
    .starts = ZANDREL_HAS_OWN(OnStarted),
    .fixedSteps = ZANDREL_HAS_OWN(OnFixedStep),
    .frames = ZANDREL_HAS_OWN(OnFrame),
    .animates = ZANDREL_HAS_OWN(OnAnimate),
    .lateFrames = ZANDREL_HAS_OWN(OnLateFrame),
    .draws = T::DRAWS,
};

#undef ZANDREL_HAS_OWN

}  // namespace component_class

class Component;

template <class T>
const ComponentClass& ComponentClass::Of() {
    return component_class::TABLE<T, Component>;
}

}  // namespace zandrel
