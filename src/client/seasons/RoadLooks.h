#pragma once

#include <string_view>

#include "engine/draw/Color.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

class Text;

// What the columns of a road are built from.

struct Way {
    float length = 0;    // to the middle of the next column
    float share = 0;     // that the player has behind them
    float shareNow = 0;  // where they are now, when that is less: a thin bar within
    float place = 0;     // from the middle upwards
    Color color;
};
/// From the middle of a column to that of the next one.
void AddWay(SceneObject& column, const Way& way);
/// On the way, in the middle of its column. Gold when the player has been there.
SceneObject& AddMilestone(SceneObject& column, float place, float size, bool isReached);
void LightMilestone(SceneObject& milestone, bool isReached);
/// What a milestone stands for.
Text& AddMilestoneNumber(SceneObject& milestone, std::string_view number);

}  // namespace zandrel
