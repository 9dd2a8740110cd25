/*
 * Builds the frame that full-screen panels stand in: a patterned ground, a bar along the top and
 * an empty room below it. AddPanelPage makes these in drawing order, ground first, and hands back
 * the title, the corner and the room for the caller to fill. Ground and bar colour reach
 * BEYOND_SAFE_AREA past the panel, so that no bare edge shows where the panel keeps clear of the
 * screen's border. The way back pops the topmost panel of the lobby, and AddWayToSettings adds a
 * button to the corner's row.
 */
#include "client/ui/PanelPage.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/settings/SettingsUI.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ScreenLooks.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float BAR_HEIGHT = 86;
constexpr float LINE_HEIGHT = 4;

class Pattern final : public Component {
public:
    // image is built from sprite, so sprite must stay declared before it.
    explicit Pattern(const char* name)
        : sprite(scene.sprites.Find(name)), image(object.Add<RawImage>(sprite->texture)) {}

    void OnLateFrame() override {
        // Measured anew on each late frame, so the pattern follows its object's size and repeats
        // instead of stretching. With 1280 units of width and pixels.x of 256, the part is 5 wide.
        const Vector2 size = object.Rect().Size();
        image.part = {0, 0, size.x / sprite->pixels.x, size.y / sprite->pixels.y};
    }

private:
    SpritePtr sprite;
    RawImage& image;
};

/// Along the upper edge of the screen, also behind its round corners.
void AddStripe(SceneObject& bar, float top, float height, const Color& color) {
    SceneObject& stripe = bar.Child("Stripe");
    // The bottom inset is what the bar's height leaves. In a bar of 86, a stripe with top 82 and
    // height 4 ends at 0, on the bar's lower edge; one with top 86 gets -4 and hangs just below
    // it.
    stripe.Rect().Stretch(-BEYOND_SAFE_AREA, BAR_HEIGHT - top - height, -BEYOND_SAFE_AREA, top);
    stripe.Add<Image>().color = color;
}

void AddWayBack(SceneObject& bar) {
    GameManager& hub = GameManager::Of(bar.scene);
    BasicButton& back = AddBasicButton(bar, "");
    back.object.name = "Back";
    back.object.Rect().SetSize({64, 56});
    back.object.Rect().SetCorner({0, 0.5F}, {22, 0});
    AddArrow(back, true);
    back.SetSound(SoundType::UI_BACK_BUTTON);
    back.SetClickCallback([&hub] { hub.lobbyUIManager->PopUI(); });
}

}  // namespace

PanelPage AddPanelPage(SceneObject& panel, const std::string& title, const char* groundPicture, const Color& barColor) {
    panel.Rect().Stretch();
    SceneObject& ground = panel.Child("Ground");
    ground.Rect().Stretch(-BEYOND_SAFE_AREA, -BEYOND_SAFE_AREA, -BEYOND_SAFE_AREA, -BEYOND_SAFE_AREA);
    AddPattern(ground, groundPicture);

    SceneObject& bar = panel.Child("Bar");
    // Anchored along the whole top edge, so a size delta of 0 means the panel's full width.
    bar.Rect().SetAnchors({0, 1}, {1, 1});
    bar.Rect().SetPivot({0.5F, 1});
    bar.Rect().SetSizeDelta({0, BAR_HEIGHT});
    AddStripe(bar, -BEYOND_SAFE_AREA, BAR_HEIGHT + BEYOND_SAFE_AREA, barColor);
    AddStripe(bar, BAR_HEIGHT - LINE_HEIGHT, LINE_HEIGHT, style::MARK);
    AddStripe(bar, BAR_HEIGHT, LINE_HEIGHT, style::EDGE);
    AddWayBack(bar);
    Text& name = AddTitle(bar, "");
    name.style.align = TextAlign::START;
    name.style.smallestSize = style::TITLE_SIZE * 0.7F;
    // The 106 on the left keeps the title clear of the back button, which is 64 wide and set in by
    // 22.
    name.rect.Stretch(106, 8, 560, 8);
    name.object.Add<LumoLocalizedText>(title);

    SceneObject& corner = bar.Child("Corner");
    corner.Rect().Stretch(430, 8, 22, 8);
    corner.Add<RowLayout>(style::GAP).spread = LayoutAlign::END;
    SceneObject& room = panel.Child("Room");
    // Begins 90 below the top, under the bar and the line that hangs from it.
    room.Rect().Stretch(0, 0, 0, BAR_HEIGHT + LINE_HEIGHT);
    return {name, corner, room};
}

void AddWayToSettings(const PanelPage& page) {
    GameManager& hub = GameManager::Of(page.corner.scene);
    Button& settings = AddIconButton(page.corner, "icons/options");
    settings.object.Add<LayoutSize>(ICON_BUTTON_WIDTH, 48);
    settings.Clicked.Add([&hub] { ShowSettingsDialog(hub); });
}

void AddPattern(SceneObject& place, const char* picture) {
    place.Add<Pattern>(picture);
}

}  // namespace zandrel
