#pragma once

namespace zandrel {

class IOComponent;
class ZandrelObject;

/// Gives the object the component that a definition's oneof case names: the one it already has, or a new one. None for
/// a case without a class.
IOComponent* AddComponentForCase(ZandrelObject& object, int componentCase);

}  // namespace zandrel
