#include "client/hud/TactraInGameUI.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"

namespace zandrel {

namespace {

Image& AddPicture(SceneObject& parent, const char* sprite) {
    auto& image = AddRectangle(parent, "Stick", {}).Add<Image>(sprite);
    image.TakeSpriteSize();
    image.catchesPointer = false;
    return image;
}

}  // namespace

void TactraInGameUI::Build() {
    object.Rect().Stretch();
    joystickBottom = &AddPicture(object, "controls/stick");
    joystickTop = &AddPicture(object, "controls/stick-knob");
    aimstickBottom = &AddPicture(object, "controls/aim");
    aimCentre = &AddRectangle(object, "Abilities", {});
    aimstickTop = &AddPicture(object, "controls/aim-knob");
    Image& sword = AddPicture(aimstickTop->object, "interface/icon-sword");
    sword.rect.SetSize({95, 95});
}

}  // namespace zandrel
