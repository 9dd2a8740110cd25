#pragma once

#include <string>

namespace zandrel {

class Scene;
class Text;

/// A line for each text on the screen that nobody can read well: larger than its room, tiny, partly outside of the
/// screen, or upon another text.
std::string FindTextFaults(const Scene& scene);
/// On the screen, and below nothing else.
bool IsSeen(const Text& text);

}  // namespace zandrel
