#pragma once

#include "client/ui/UIState.h"
#include "core/Ref.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

class Template;
class UIController;

/// A panel of the lobby: `{OverlayState::SHOP, ShopController::LOOK}`.
struct UIPrefabInfo {
    OverlayState overlayState;
    const Template& panelTemplate;
    /// It is made anew each time it is opened.
    bool destroyOnPop = false;
    /// It is made with the lobby, for others who ask its controller before it was ever opened.
    bool initOnLobbyInit = false;

    // While it is there.
    Ref<SceneObject> instance = {};
    UIController* uiController = nullptr;
};

}  // namespace zandrel
