#pragma once

#include <string>

namespace zandrel {

class Scene;
class Text;
struct PicturePixels;

/// A line for each text on the screen that nobody can read well: larger than its room, cut within a word, tiny, partly
/// outside of what can be seen of the screen, or upon another text.
std::string FindTextFaults(const Scene& scene, float smallestPixels);
/// A line for each text without an outline that hardly differs from what is behind it in that picture of the screen.
std::string FindFaintTexts(const Scene& scene, const PicturePixels& picture);
/// On the screen, and below nothing else.
bool IsSeen(const Text& text);

}  // namespace zandrel
