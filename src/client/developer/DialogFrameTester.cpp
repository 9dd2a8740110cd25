/*
 * Clears trial content out of a dialog's frame and has the frame fit itself to what it holds, as
 * two separate calls.
 */
#include "client/developer/DialogFrameTester.h"

#include <algorithm>

#include "client/ui/DialogFrame.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void DialogFrameTester::OnEnabled() {
    // Stays null when the object has no DialogFrame, and ResizeToContents then does nothing.
    dialogFrame = object.Find<DialogFrame>();
}

void DialogFrameTester::RemoveTestContent() const {
    // Runs backwards because DestroyNow shortens the list at once; going forwards would skip the
    // child after each one removed.
    for (std::size_t place = contentTransform->NumChildren(); place-- > 0;) {
        SceneObject& child = contentTransform->ChildAt(place);
        if (std::ranges::find(fixedContentTransforms, &child) == fixedContentTransforms.end()) child.DestroyNow();
    }
}

void DialogFrameTester::ResizeToContents() const {
    if (dialogFrame) dialogFrame->ResizeToContents();
}

}  // namespace zandrel
