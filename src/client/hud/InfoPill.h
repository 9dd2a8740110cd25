#pragma once

#include <string_view>

#include "engine/draw/Color.h"
#include "engine/scene/Component.h"

namespace zandrel {

class Image;
class Text;

/// What goes on, and the time until it changes, on a round ground. What is empty takes no room.
class InfoPill final : public Component {
public:
    static InfoPill& Add(SceneObject& parent, const char* picture, const Color& ground);

    void Show(std::string_view newWords, std::string_view newTime = {});
    void Hide();

    Text* words = nullptr;
    Text* time = nullptr;
};

}  // namespace zandrel
