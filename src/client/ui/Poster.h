#pragma once

namespace zandrel {

class SceneObject;
struct Color;

/// A picture with rays in a column, for guardians to stand in front of.
SceneObject& AddPoster(SceneObject& column, const Color& ground, float height);
/// `x` from the middle. The later ones stand in front.
void AddToPoster(SceneObject& poster, const char* drawing, float x, float size, bool facesLeft);

}  // namespace zandrel
