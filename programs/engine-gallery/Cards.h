#pragma once

#include <string_view>

#include "engine/scene/Vector2.h"

namespace zandrel {

class SceneObject;

/// What the screen shows of the world, in its units.
inline constexpr Vector2 SCREEN_UNITS{20, 11.25F};
/// Units of the canvas for one of the world.
inline constexpr float UNIT = 64;
inline constexpr float BAR_HEIGHT = 64;

/// A backdrop, and on it the room for cards of that size, side by side.
SceneObject& AddCards(SceneObject& page, Vector2 size = {400, 290});
/// A panel with a title. What is added to the result fills the panel below it.
SceneObject& AddCard(SceneObject& cards, std::string_view title);
/// A piece of the world in the middle of a card, where lengths are world units.
SceneObject& AddStage(SceneObject& card);

}  // namespace zandrel
