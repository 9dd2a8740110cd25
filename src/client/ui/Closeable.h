#pragma once

#include "core/Signal.h"
#include "engine/scene/Component.h"

namespace zandrel {

/// Closes the dialog on its object: for the dialog's own buttons, for the player who cancels it, and for whoever has
/// opened it.
class Closeable final : public Component {
public:
    bool canCancel = true;
    /// The player cancels it by a touch beside it, too.
    bool canScrimCancel = true;
    /// Otherwise it is kept for the next time.
    bool destroyOnClose = true;
    /// How much of it has opened: dialogs grow.
    float opened = 1;

    /// Raised with whether the player has cancelled. Each listener hears of one close: first the content, then who
    /// opened it, then the `DialogManager`.
    Signal<Closeable&, bool> Closed;

    void Close(bool isCancel = false);

private:
    bool closing = false;
};

}  // namespace zandrel
