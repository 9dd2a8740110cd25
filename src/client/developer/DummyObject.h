#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Template.h"

namespace zandrel {

/// Goes to and fro by the same step in each frame, so that one sees how even they are.
class DummyObject final : public Component {
public:
    static const Template LOOK;

    void OnFrame() override;

private:
    float currentXGoal = 3;
    float currentVelocity = 0.03F;
};

}  // namespace zandrel
