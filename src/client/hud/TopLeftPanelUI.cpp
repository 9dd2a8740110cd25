#include "client/hud/TopLeftPanelUI.h"

#include "client/ui/OptionsTray.h"
#include "client/ui/ScreenLooks.h"
#include "engine/ui/Button.h"
#include "engine/ui/LineLayout.h"

namespace zandrel {

bool TopLeftPanelUI::IsShownIn(UIState state) const {
    return IsSpectator() || state == UIState::PLAYING || state == UIState::WAITING_AREA || state == UIState::DEATH;
}

void TopLeftPanelUI::OnCreated() {
    object.Add<RowLayout>(8);
    Button& button = AddIconButton(object, "icons/options");
    SceneObject& tray = object.Child("Options");
    tray.Add<OptionsTray>();
    tray.SetActive(false);
    button.Clicked.Add([&tray] { tray.SetActive(!tray.IsActive()); });
}

}  // namespace zandrel
