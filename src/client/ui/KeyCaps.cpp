/*
 * Adds pictures of keys and of a mouse to a row, sized through LayoutSize so that the row can
 * place them. Both follow the player's own settings at the moment of the call and do not change
 * afterwards.
 */
#include "client/ui/KeyCaps.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/controls/KeyBindings.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void AddKeyCaps(SceneObject& row, const KeyBindings& bindings, const std::vector<PlayerPrefKey>& inputs) {
    constexpr Color CAP = Color::Hex(0xFFF4E0);
    for (const PlayerPrefKey input : inputs) {
        SceneObject& cap = row.Child("Key");
        cap.Add<Image>("interface/button").color = CAP;
        Text& label = AddLabel(cap, KeyBindings::Label(bindings.KeyFor(input)), style::SMALL_SIZE);
        label.color = style::EDGE;
        label.rect.Stretch(4, 6, 4, 2);
        // Grows with the label, which is measured after its text was set: 30 wide makes a cap of
        // 52, while a single narrow letter keeps the square of 34.
        cap.Add<LayoutSize>(std::max(34.0F, label.PreferredWidth() + 22), 34);
    }
}

void AddMouse(SceneObject& row, float height) {
    const Vector2 size{height * 40 / 52, height};
    SceneObject& mouse = AddRectangle(row, "Mouse", size);
    mouse.Add<LayoutSize>(size.x, size.y);
    mouse.Add<Image>("icons/mouse").catchesPointer = false;
    PlayerPrefsManager& prefs = *GameManager::Of(row.scene).playerPrefsManager;
    // A negative width mirrors the picture, so the marked button changes sides.
    if (prefs.GetPrefInt(PlayerPrefKey::INPUT_MOUSE_FLIP) == 1) mouse.transform.SetLocalScale({-1, 1});
}

}  // namespace zandrel
