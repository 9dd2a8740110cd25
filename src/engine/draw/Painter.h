#pragma once

#include <cstdint>
#include <vector>

#include "engine/draw/View.h"
#include "engine/scene/CallList.h"

namespace zandrel {

class Camera;
class Drawable;
class LoggerBase;

/// Turns what the cameras of a scene see into lists of quads.
class Painter {
public:
    explicit Painter(LoggerBase& log) : logger(log) {}

    const std::vector<View>& Paint();

    CallList drawables;
    std::vector<Camera*> cameras;  // active ones

private:
    /// A drawable and where it belongs in the order of all, or where its group does and it within that.
    struct Item {
        std::uint64_t key;
        std::size_t number;
        std::uint64_t keyInGroup;
        std::size_t numberInGroup;
        Drawable* drawable;
        Rectangle bounds;
    };
    void Collect();
    Item ItemOf(Drawable& drawable, const Rectangle& bounds) const;
    void SortCameras();

    LoggerBase& logger;
    std::vector<Item> items;
    std::uint64_t sorting = 0;  // counts
    std::vector<View> views;
};

}  // namespace zandrel
