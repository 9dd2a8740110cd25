/*
 * Builds the two on-screen sticks and keeps pointers to their parts. The ring, disc and sword of
 * the aim stick hang under its knob, so they move along with it. RefreshAimstickGraphics comes
 * last, when all the pieces exist.
 */
#include "client/hud/TactraInGameUI.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"

namespace zandrel {

namespace {

// The picture starts at the size of its sprite. Build then overrides this for the disc (180) and
// the sword (95).
Image& AddPicture(SceneObject& parent, const char* sprite) {
    auto& image = AddRectangle(parent, "Stick", {}).Add<Image>(sprite);
    image.TakeSpriteSize();
    image.catchesPointer = false;
    return image;
}

}  // namespace

void TactraInGameUI::Build() {
    constexpr float BACKGROUND = 180;
    constexpr float ICON = 95;
    object.Rect().Stretch();
    joystickBottom = &AddPicture(object, "controls/stick");
    joystickTop = &AddPicture(object, "controls/stick-knob");
    aimstickBottom = &AddPicture(object, "controls/aim");
    aimCentre = &AddRectangle(object, "Abilities", {});
    aimstickTop = &AddPicture(object, "controls/aim-knob");
    autoAimStickOutline = &AddPicture(aimstickTop->object, "controls/aim");
    autoAimStickBackground = &AddPicture(aimstickTop->object, "interface/disc");
    autoAimStickBackground->rect.SetSize({BACKGROUND, BACKGROUND});
    autoAimStickBackground->color = Color::Hex(0xFF8A78);
    aimStickIcon = &AddPicture(aimstickTop->object, "interface/icon-sword");
    aimStickIcon->rect.SetSize({ICON, ICON});
    RefreshAimstickGraphics();
}

}  // namespace zandrel
