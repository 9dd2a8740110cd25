#pragma once

#include <string_view>

#include "engine/scene/Component.h"
#include "schema/Types.h"

namespace zandrel {

class Image;
class Text;

/// The picture of something that players gather and spend; empty for any other statistic.
std::string_view GetSpriteForResourceType(StatisticType resource);

/// A resource and how much there is of it.
class ResourceUI final : public Component {
public:
    /// Below `parent`, `height` high and as wide as it needs in a layout.
    static ResourceUI& Add(SceneObject& parent, StatisticType resource, float height);

    void Show(StatisticType resource);
    void SetValue(int amount);

    Image* resourceImage = nullptr;
    Text* amountText = nullptr;

private:
    int shownAmount = -1;
};

}  // namespace zandrel
