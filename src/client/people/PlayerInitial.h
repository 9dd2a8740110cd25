#pragma once

#include <string_view>

#include "engine/scene/Component.h"

namespace zandrel {

class Image;
class SceneObject;
class Text;

/// Stands for somebody whose guardian is not known: a letter on a colour of the name's own.
class PlayerInitial final : public Component {
public:
    PlayerInitial();

    void SetName(std::string_view name);

private:
    Image& ground;
    Text& letter;
};

PlayerInitial& AddPlayerInitial(SceneObject& parent, float size);

}  // namespace zandrel
