#pragma once

#include <string_view>

#include "engine/scene/Vector2.h"
#include "engine/ui/Palette.h"

namespace zandrel {

class SceneObject;
class SpriteRenderer;

/// What the screen shows of the world, in its units.
inline constexpr Vector2 SCREEN_UNITS{20, 11.25F};
/// Units of the canvas for one of the world.
inline constexpr float UNIT = 64;
inline constexpr float BAR_HEIGHT = 64;

inline constexpr Color MEADOW = Color::Hex(0x7CB350);
inline constexpr Color NIGHT = Color::Hex(0x1A2436);

/// A backdrop, and on it the room for cards of that size, side by side.
SceneObject& AddCards(SceneObject& page, Vector2 size);
/// A panel with a title. What is added to the result fills the panel below it.
SceneObject& AddCard(SceneObject& cards, std::string_view title);
/// A piece of the world that fills a card. Its middle is (0, 0), and its lengths are world units.
SceneObject& AddStage(SceneObject& card, const Color& ground = MEADOW);

/// A picture that stands on a stage.
SpriteRenderer& AddSprite(SceneObject& stage, std::string_view picture, Vector2 position);

}  // namespace zandrel
