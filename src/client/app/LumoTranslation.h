#pragma once

#include <string>

#include "engine/draw/Sprite.h"

namespace zandrel {

/// What stands under one id in the current language, or in English where that has nothing: a text or a picture.
struct LumoTranslation {
    std::string text;
    SpritePtr sprite;
};

}  // namespace zandrel
