#pragma once

#include "engine/scene/Component.h"

namespace zandrel {

/// On a dialog beside which the player wants to see what happens: it darkens the rest only a little.
class LightScrim final : public Component {
public:
    static constexpr float DARKNESS = 0.15F;
};

}  // namespace zandrel
