/*
 * Fits the rectangle when enabled, then again whenever the screen manager reports another safe
 * area.
 */
#include "client/app/SafeArea.h"

#include "client/app/ScreenManager.h"

namespace zandrel {

void SafeArea::OnEnabled() {
    screen.ApplySafeArea(rect);
    changes = screen.SafeAreaChangedEvent.Subscribe([this] { screen.ApplySafeArea(rect); });
}

}  // namespace zandrel
