#pragma once

#include "engine/input/Key.h"

namespace zandrel {

class Control;
class Interface;

// Where keys move the focus: to controls that the player could also reach with the mouse, if need be by scrolling. None
// when there is no such control.

/// Not covered by something else, such as a dialog. What was scrolled out of sight counts as its list does.
bool IsReachable(const Interface& interface, const Control& control);
/// By Tab: at first the first one in the order of the hierarchy, and from the last one on to that again.
Control* NextControl(const Interface& interface, bool backwards);
/// By an arrow: the nearest one in its direction.
Control* NeighbourOf(const Interface& interface, Key arrow);

}  // namespace zandrel
