/*
 * Holds the building blocks of the screens around a match: backdrop, stage, shade, ribbon, figures
 * and buttons. The functions add ready-made objects to a parent and return what the caller goes on
 * to use. Backdrop and stage also get a component that sets their scale on late frames, so they
 * follow changes of the screen or parent while their own size, and the layout within, stays as it
 * was made. Texts given by id go through LumoLocalizedText, so their labels begin empty.
 */
#include "client/ui/ScreenLooks.h"

#include <algorithm>
#include <utility>

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/ui/BasicButton.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr Vector2 USUAL_SCREEN{1280, 720};

/// As large as it takes to leave no gap, also where its parent keeps clear of the screen's edges.
class FillsScreen final : public Component {
public:
    void OnLateFrame() override {
        const Vector2 screen = CanvasOf(object)->object.Rect().Size();
        // The parent's missing room is added once more on top of the screen, since it may all lie
        // on one side of the centre. With a screen 1600 wide and a parent of 1500, the picture
        // must be 1700 wide, a scale of about 1.33.
        const Vector2 room = screen + screen - object.Parent()->Rect().Size();
        // The larger ratio covers both directions; the picture overhangs in the other one.
        const float scale = std::max(room.x / USUAL_SCREEN.x, room.y / USUAL_SCREEN.y);
        if (std::exchange(lastScale, scale) != scale) transform.SetLocalScale({scale, scale});
    }

private:
    float lastScale = 1;
};

/// Smaller than it was made where its parent has too little room.
class FitsParent final : public Component {
public:
    void OnLateFrame() override {
        const Vector2 room = object.Parent()->Rect().Size();
        const Vector2 size = object.Rect().Size();
        // The 1 keeps it from growing. A stage of 1000 × 600 in a room of 800 × 600 gets 0.8 in
        // both directions, so its shape is kept.
        transform.SetLocalScale(std::min({1.0F, room.x / size.x, room.y / size.y}));
    }
};

}  // namespace

SceneObject& AddStage(SceneObject& parent, Vector2 size) {
    SceneObject& stage = AddRectangle(parent, "Stage", size);
    stage.Add<FitsParent>();
    return stage;
}

SceneObject& AddBackdrop(SceneObject& parent, std::string_view picture) {
    constexpr Vector2 KEPT{0.5F, 0.25F};  // the ground counts for more than the sky
    SceneObject& backdrop = AddRectangle(parent, "Backdrop", USUAL_SCREEN);
    // Anchor and pivot share this point, so it stays in place while FillsScreen scales the picture
    // around it.
    backdrop.Rect().SetAnchors(KEPT);
    backdrop.Rect().SetPivot(KEPT);
    backdrop.Add<Image>(picture);
    backdrop.Add<FillsScreen>();
    return backdrop;
}

void AddShade(SceneObject& parent, float darkness) {
    // Three usual screens wide and high, to reach past a parent that is smaller than the screen.
    // It must be added before whatever is to stay bright, as later children are drawn over it.
    AddRectangle(parent, "Shade", USUAL_SCREEN * 3).Add<Image>().color = style::EDGE.WithAlpha(darkness);
}

SceneObject& AddRibbon(SceneObject& parent, const std::string& text, float width, std::string_view picture) {
    constexpr float HEIGHT = 108;
    constexpr float TAILS = 84;
    SceneObject& ribbon = AddRectangle(parent, "Ribbon", {width + TAILS, HEIGHT});
    ribbon.Add<Image>(picture).catchesPointer = false;
    Text& title = AddTitle(ribbon, "", 54);
    title.style.wraps = false;
    title.style.smallestSize = 20;
    // The text keeps off both tails. For a width of 500 the ribbon is 584 wide, and 416 are left
    // for the title, which shrinks down to 20 instead of wrapping.
    title.rect.Stretch(TAILS, 24, TAILS, 8);
    title.object.Add<LumoLocalizedText>(text);
    return ribbon;
}

Text& AddFigure(SceneObject& row, std::string_view picture, Vector2 size) {
    // All parts follow from the height. At 50 the icon is 33 wide and spans 12 to 45, the number
    // begins at 51, and its size is 24.
    const float icon = size.y * 0.66F;
    SceneObject& well = AddRectangle(row, "Figure", size);
    well.Add<Image>("interface/field");
    AddImage(well, "Icon", picture, {0, 0.5F}, {12 + icon / 2, 0}, {icon, icon});
    Text& number = AddTitle(well, "", size.y * 0.48F);
    number.style.wraps = false;
    number.style.smallestSize = 12;
    number.rect.Stretch(18 + icon, 2, 8, 2);
    return number;
}

BasicButton& AddWideButton(SceneObject& row, const std::string& text, float share, const Color& color) {
    constexpr float HEIGHT = 78;
    BasicButton& button = AddBasicButton(row, "", color);
    // Asks for no width of its own, so the shares alone divide the row: a button with share 2
    // grows twice as much as one with share 1.
    button.object.Add<LayoutSize>(0, HEIGHT).widthGrowth = share;
    button.label.object.Add<LumoLocalizedText>(text);
    return button;
}

void AddArrow(BasicButton& button, bool pointsLeft) {
    Image& arrow = AddImage(button.object, "Arrow", "interface/arrow", {0.5F, 0.5F}, {0, 3}, {48, 48});
    arrow.object.transform.SetLocalRotation(pointsLeft ? -90.0F : 90.0F);
}

Button& AddIconButton(SceneObject& parent, std::string_view picture) {
    constexpr float SIZE = 48;
    SceneObject& object = AddRectangle(parent, "Button", {SIZE, SIZE});
    object.Add<Image>("interface/tab").color = style::GLASS;
    AddRectangle(object, "Icon", {SIZE * 0.7F, SIZE * 0.7F}).Add<Image>(picture);
    auto& button = object.Add<Button>();
    // The game's audioManager must exist by now, since it is dereferenced here.
    object.Add<ButtonSound>(*GameManager::Of(parent.scene).audioManager);
    return button;
}

}  // namespace zandrel
