#pragma once

#include <memory>
#include <string_view>

namespace zandrel {

class FontFamily;
class Scene;
class SceneObject;
class Text;

/// Letters that are all of one width, for what developers read.
std::shared_ptr<const FontFamily> CodeFont(Scene& scene);

/// A line in these letters that fills its rectangle, cut at its end. For plain texts alone.
Text& AddCode(SceneObject& parent, std::string_view text, float size);

}  // namespace zandrel
