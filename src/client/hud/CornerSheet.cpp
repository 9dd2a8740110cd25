#include "client/hud/CornerSheet.h"

#include <utility>

#include "client/app/LumoLocalizedBehaviour.h"
#include "client/ui/ScreenLooks.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float PICTURE_SIZE = 64;

}  // namespace

CornerSheet& CornerSheet::Add(SceneObject& parent, const char* picture) {
    constexpr float GROUND = 0.97F;
    Button& button = AddIconButton(parent, picture);
    auto& sheet = button.object.Add<CornerSheet>();
    button.Clicked.Add([&sheet] { sheet.Toggle(); });

    sheet.ring = &button.object.Child("Open");
    sheet.ring->Rect().Stretch(-4, -4, -4, -4);
    auto& ring = sheet.ring->Add<Image>("interface/chosen");
    ring.color = style::MARK;
    ring.hasMiddle = false;
    ring.catchesPointer = false;
    sheet.content = &button.object.Child("Sheet");
    RectTransform& place = sheet.content->Rect();
    place.SetAnchors({0, 0});
    place.SetPivot({0, 1});
    place.SetAnchoredPosition({0, -style::GAP});
    // In front of what stands below the button.
    sheet.content->Add<Canvas>();
    sheet.content->Add<Image>("interface/tab").color = style::EDGE.WithAlpha(GROUND);
    sheet.Close();
    return sheet;
}

CornerSheet& CornerSheet::AddForPictures(SceneObject& parent, const char* picture) {
    constexpr int COLUMNS = 4;
    constexpr float GAP = style::GAP / 2;
    CornerSheet& sheet = Add(parent, picture);
    auto& grid = sheet.content->Add<GridLayout>(Vector2{PICTURE_SIZE, PICTURE_SIZE}, Vector2{GAP, GAP});
    grid.columns = COLUMNS;
    grid.padding = LayoutGroup::Padding::All(style::GAP);
    grid.fitsWidth = grid.fitsHeight = true;
    return sheet;
}

void CornerSheet::AddPicture(const std::string& picture, std::function<void()> chosen) {
    constexpr float SHARE = 0.75F;
    SceneObject& made = AddRectangle(*content, "Picture", {PICTURE_SIZE, PICTURE_SIZE});
    made.Add<Image>("interface/tab").color = style::WELL;
    SceneObject& icon = AddRectangle(made, "Icon", Vector2{SHARE, SHARE} * PICTURE_SIZE);
    icon.Add<Image>(picture).keepsAspect = true;
    made.Add<Button>().Clicked.Add([this, chosen = std::move(chosen)] {
        chosen();
        Close();
    });
}

SceneObject& CornerSheet::AddLine(SceneObject& parent, const char* picture, const char* text, Vector2 size) const {
    constexpr Color GROUND = Color::Hex(0x2D5A6D);
    constexpr float ICON = 34;
    constexpr float LEFT = 54;
    SceneObject& made = AddRectangle(parent, "Line", size);
    made.Add<Image>("interface/tab").color = GROUND;
    SceneObject& icon = AddRectangle(made, "Icon", {ICON, ICON});
    icon.Rect().SetPlace({0, 0.5F}, {LEFT / 2 + 1, 0});
    icon.Add<Image>(picture).keepsAspect = true;
    Text& words = AddLabel(made, "", 18);
    words.style.align = TextAlign::START;
    words.style.wraps = false;
    words.style.smallestSize = 12;
    words.rect.Stretch(LEFT, 2, 8, 2);
    words.object.Add<LumoLocalizedText>(text);
    made.Add<Button>().Clicked.Add([this] { Close(); });
    return made;
}

void CornerSheet::Toggle() {
    const bool opens = !content->IsActive();
    const Canvas* screen = object.Parent()->FindInParents<Canvas>();
    screen->object.ForEachBelow<CornerSheet>(SceneObject::Finding::ACTIVE, [](CornerSheet& other) { other.Close(); });
    content->SetActive(opens);
    ring->SetActive(opens);
}

void CornerSheet::Close() const {
    content->SetActive(false);
    ring->SetActive(false);
}

}  // namespace zandrel
