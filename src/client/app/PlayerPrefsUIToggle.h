#pragma once

#include <string>

#include "client/app/PlayerPrefs.h"
#include "core/Signal.h"
#include "engine/scene/Component.h"

namespace zandrel {

class Toggle;

/// Ties the toggle on its object to one setting, which holds 1 for on; with `reverse`, for off. It knows no usual
/// values: the settings of the player get theirs by `AddSwitch` in `settings/ControlsPage.cpp`.
class PlayerPrefsUIToggle final : public Component {
public:
    PlayerPrefsUIToggle(PlayerPrefs settings, std::string key, bool reverse = false);

    void OnCreated() override;

private:
    PlayerPrefs prefs;
    std::string playerPrefsKey;
    bool reverseBool;
    Subscription changes;
};

}  // namespace zandrel
