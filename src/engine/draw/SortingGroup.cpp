/*
 * Tells the object which group sorts its pictures, for as long as the group is enabled.
 */
#include "engine/draw/SortingGroup.h"

#include "engine/scene/SceneObject.h"

namespace zandrel {

void SortingGroup::OnEnabled() {
    object.SetSortingGroup(this);
}

void SortingGroup::OnDisabled() {
    object.SetSortingGroup(nullptr);
}

}  // namespace zandrel
