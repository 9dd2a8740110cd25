/*
 * Raises Closed once for a close, even if a listener calls Close meanwhile.
 */
#include "client/ui/Closeable.h"

namespace zandrel {

void Closeable::Close(bool isCancel) {
    if (closing || (isCancel && !canCancel)) return;
    closing = true;
    Closed.Raise(*this, isCancel);
    Closed.Clear();
    closing = false;
}

}  // namespace zandrel
