#include "client/hud/CornerSheet.h"

#include <utility>

#include "client/ui/ScreenLooks.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"

namespace zandrel {

namespace {

constexpr float PICTURE_SIZE = 64;

}  // namespace

CornerSheet& CornerSheet::Add(SceneObject& parent, const char* picture) {
    constexpr float GROUND = 0.97F;
    Button& button = AddIconButton(parent, picture);
    auto& sheet = button.object.Add<CornerSheet>();
    button.Clicked.Add([&sheet] { sheet.Toggle(); });

    sheet.content = &button.object.Child("Sheet");
    RectTransform& place = sheet.content->Rect();
    place.SetAnchors({0, 0});
    place.SetPivot({0, 1});
    place.SetAnchoredPosition({0, -style::GAP});
    // In front of what stands below the button.
    sheet.content->Add<Canvas>();
    sheet.content->Add<Image>("interface/tab").color = style::EDGE.WithAlpha(GROUND);
    sheet.content->SetActive(false);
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

void CornerSheet::Toggle() {
    const bool opens = !content->IsActive();
    const Canvas* screen = object.Parent()->FindInParents<Canvas>();
    screen->object.ForEachBelow<CornerSheet>(SceneObject::Finding::ACTIVE, [](CornerSheet& other) { other.Close(); });
    content->SetActive(opens);
}

void CornerSheet::Close() {
    content->SetActive(false);
}

}  // namespace zandrel
