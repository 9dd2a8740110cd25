/*
 * Shows a stored setting on a toggle when the component is created, then writes each change of the
 * toggle back as 1 or 0.
 */
#include "client/app/PlayerPrefsUIToggle.h"

#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Toggle.h"

namespace zandrel {

PlayerPrefsUIToggle::PlayerPrefsUIToggle(PlayerPrefs settings, std::string key, bool reverse)
    : prefs(settings), playerPrefsKey(std::move(key)), reverseBool(reverse) {}

void PlayerPrefsUIToggle::OnCreated() {
    auto& toggle = object.Get<Toggle>();
    // Set before subscribing, so that showing the setting does not store it. With reverseBool a
    // stored 0 shows as on.
    toggle.SetOn((prefs.GetInt(playerPrefsKey) != 0) != reverseBool);
    changes =
        toggle.Changed.Subscribe([this](bool isOn) { prefs.SetInt(playerPrefsKey, isOn != reverseBool ? 1 : 0); });
}

}  // namespace zandrel
