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
    /// A drawable and where it belongs in the order of all.
    struct Item {
        std::uint64_t key;
        std::size_t number;
        Drawable* drawable;
        Rectangle bounds;
    };
    void Collect();
    void SortCameras();

    LoggerBase& logger;
    std::vector<Item> items;
    std::vector<View> views;
};

}  // namespace zandrel
