/*
 * Links a content to its frame: Close goes to the frame's Closeable, whose signal comes back as
 * OnClose.
 */
#include "client/ui/DialogContent.h"

#include "client/ui/Closeable.h"

namespace zandrel {

void DialogContent::SetDialogFrame(DialogFrame& frame) {
    dialogFrame = &frame;
    frame.closeable->Closed.Add([this](Closeable&, bool isCancel) { OnClose(isCancel); });
}

void DialogContent::Close(bool isCancel) {
    if (dialogFrame) dialogFrame->closeable->Close(isCancel);
}

}  // namespace zandrel
