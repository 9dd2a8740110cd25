#pragma once

#include <string>

namespace zandrel {

class Scene;

/// A line for each button and the like that a thumb cannot use well: smaller than a fingertip, upon another or close to
/// it, partly below something else, below a camera of the phone or outside. What fills the screen or scrolls may reach
/// beyond its edges.
std::string FindControlFaults(Scene& scene);

}  // namespace zandrel
