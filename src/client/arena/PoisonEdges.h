#pragma once

#include <array>

#include "engine/scene/Component.h"
#include "engine/scene/Rectangle.h"

namespace zandrel {

class Particles;

/// Smoke along the borders of the poison. While they move they burn.
class PoisonEdges final : public Component {
public:
    /// Each frame; only borders that can be seen smoke.
    void Follow(const Rectangle& safeArea, const Rectangle& seen, bool burns);
    /// What is in the air goes by itself.
    void Close();

    void OnCreated() override;

private:
    struct Edge {
        Particles* smoke = nullptr;
        Particles* fire = nullptr;
    };
    Particles& Add(const char* picture);

    std::array<Edge, 4> edges;  // top, right, bottom, left
};

}  // namespace zandrel
