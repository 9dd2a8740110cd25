#pragma once

#include <memory>
#include <string>

#include "engine/scene/Vector2.h"

namespace zandrel {

class GameManager;
class Texture;

/// A map before anybody plays on it, as its file tells: a pixel for each cell. None when there is no such map.
std::shared_ptr<Texture> TakeMapThumbnail(GameManager& hub, const std::string& mapFilename);

/// The largest size within `room` that keeps the picture's shape.
Vector2 FitInto(Vector2 room, const Texture& picture);

}  // namespace zandrel
