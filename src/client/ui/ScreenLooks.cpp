#include "client/ui/ScreenLooks.h"

#include <algorithm>
#include <utility>

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/ui/BasicButton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr Vector2 USUAL_SCREEN{1280, 720};

/// As large as it takes to leave no gap.
class FillsParent final : public Component {
public:
    void OnLateFrame() override {
        const Vector2 room = object.Parent()->Rect().Size();
        const float scale = std::max(room.x / USUAL_SCREEN.x, room.y / USUAL_SCREEN.y);
        if (std::exchange(lastScale, scale) != scale) transform.SetLocalScale({scale, scale});
    }

private:
    float lastScale = 1;
};

}  // namespace

SceneObject& AddBackdrop(SceneObject& parent, std::string_view picture) {
    constexpr Vector2 KEPT{0.5F, 0.25F};  // the ground counts for more than the sky
    SceneObject& backdrop = AddRectangle(parent, "Backdrop", USUAL_SCREEN);
    backdrop.Rect().SetAnchors(KEPT);
    backdrop.Rect().SetPivot(KEPT);
    backdrop.Add<Image>(picture);
    backdrop.Add<FillsParent>();
    return backdrop;
}

void AddShade(SceneObject& parent, float darkness) {
    AddRectangle(parent, "Shade", USUAL_SCREEN * 3).Add<Image>().color = style::EDGE.WithAlpha(darkness);
}

SceneObject& AddRibbon(SceneObject& parent, const std::string& text, float width, std::string_view picture) {
    constexpr float HEIGHT = 108;
    constexpr float TAILS = 84;
    SceneObject& ribbon = AddRectangle(parent, "Ribbon", {width + TAILS, HEIGHT});
    ribbon.Add<Image>(picture).catchesPointer = false;
    Text& title = AddTitle(ribbon, "", 54);
    title.style.smallestSize = 24;
    title.rect.Stretch(TAILS, 24, TAILS, 8);
    title.object.Add<LumoLocalizedText>(text);
    return ribbon;
}

BasicButton& AddWideButton(SceneObject& row, const std::string& text, float share, const Color& color) {
    constexpr float HEIGHT = 78;
    BasicButton& button = AddBasicButton(row, "", color);
    button.object.Add<LayoutSize>(0, HEIGHT).widthGrowth = share;
    button.label.object.Add<LumoLocalizedText>(text);
    return button;
}

Button& AddIconButton(SceneObject& parent, std::string_view picture) {
    constexpr float SIZE = 48;
    SceneObject& object = AddRectangle(parent, "Button", {SIZE, SIZE});
    object.Add<Image>("interface/tab").color = style::GLASS;
    AddRectangle(object, "Icon", {SIZE * 0.7F, SIZE * 0.7F}).Add<Image>(picture);
    auto& button = object.Add<Button>();
    object.Add<ButtonSound>(*GameManager::Of(parent.scene).audioManager);
    return button;
}

}  // namespace zandrel
