#pragma once

#include <cstddef>
#include <cstdint>

#include "engine/scene/Component.h"

namespace zandrel {

/// Keeps the pictures of one thing together, such as a gem and the sign on it: whatever lies on one layer, at its
/// object or below, is sorted there as a single picture that stands where the object does. Among each other they keep
/// their usual order. Of groups within each other the outermost counts.
class SortingGroup final : public Component {
public:
    /// Among all others of the layer, as `Drawable::SetOrder`.
    int order = 0;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Painter;

    /// The same for all that belong together, while pictures are being sorted.
    std::size_t place = 0;
    std::uint64_t sorting = 0;  // the one for which `place` was chosen
};

}  // namespace zandrel
