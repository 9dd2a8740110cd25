/*
 * Lays out a square button with a picture and, below it, a grid of further such buttons, one for
 * each emote. Both kinds come from AddPictureButton and differ only in size and picture.
 */
#include "client/hud/EmoteUI.h"
#include "client/objects/PictureName.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"

namespace zandrel {

namespace {

constexpr float EMOTE_SIZE = 64;

Button& AddPictureButton(SceneObject& parent, float size, const std::string& picture) {
    constexpr float GLASS = 0.7F;
    SceneObject& made = AddRectangle(parent, "Button", {size, size});
    auto& ground = made.Add<Image>("interface/pill");
    ground.color = style::EDGE.WithAlpha(GLASS);
    ground.borderPixelsPerUnit = 1.25F;
    // The icon takes 0.66 of the side, so about 32 of 48 on the main button and 42 of 64 in the
    // grid; the rest is ground around it.
    SceneObject& icon = AddRectangle(made, "Icon", {size * 0.66F, size * 0.66F});
    icon.Add<Image>(picture).keepsAspect = true;
    return made.Add<Button>();
}

}  // namespace

void EmoteUI::Build() {
    constexpr float BUTTON_SIZE = 48;
    constexpr int COLUMNS = 4;
    object.Rect().SetSize({BUTTON_SIZE, BUTTON_SIZE});
    AddPictureButton(object, BUTTON_SIZE, "icons/emote").Clicked.Add([this] { ToggleButtonPanelVisibility(); });

    emoteButtonPanel = &object.Child("Emotes");
    RectTransform& place = emoteButtonPanel->Rect();
    place.SetAnchors({0, 0});
    // The panel hangs by its upper left corner from the lower left corner of the button, so it
    // grows downwards and to the right and does not cover the button.
    place.SetPivot({0, 1});
    place.SetAnchoredPosition({0, -style::GAP});
    // In front of what stands below the button.
    emoteButtonPanel->Add<Canvas>();
    auto& ground = emoteButtonPanel->Add<Image>("interface/pill");
    ground.color = style::EDGE.WithAlpha(0.85F);
    auto& grid =
        emoteButtonPanel->Add<GridLayout>(Vector2{EMOTE_SIZE, EMOTE_SIZE}, Vector2{style::GAP / 2, style::GAP / 2});
    grid.columns = COLUMNS;
    grid.padding = LayoutGroup::Padding::All(style::GAP / 2);
    // The ground follows the number of emotes: a fifth one begins a second row. Four in a row take
    // 256 for the pictures and 2.5 gaps for the spaces and padding.
    grid.fitsWidth = grid.fitsHeight = true;
}

void EmoteUI::AddEmote(MetaID emote) {
    Button& button = AddPictureButton(*emoteButtonPanel, EMOTE_SIZE, EmotePicture(emote));
    button.Clicked.Add([this, emote] { SendEmote(emote); });
}

}  // namespace zandrel
