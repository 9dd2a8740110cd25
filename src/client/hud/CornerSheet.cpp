/*
 * Builds a button with a sheet and a ring as its children, and shows or hides these two together.
 * Add makes the parts, AddForPictures also lays a grid on the sheet, and ShowPictures or AddLine
 * fill it. Toggle closes the active sheets under the same canvas before it opens its own, which
 * keeps a single one open. While a sheet is open it is placed anew in each frame, from the lower
 * edge of the upper left column.
 */
#include "client/hud/CornerSheet.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/ui/CosmeticPicture.h"
#include "client/ui/ScreenLooks.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// Between pictures only; the margin around the grid is the full style::GAP.
constexpr float GAP = style::GAP / 2;

}  // namespace

CornerSheet& CornerSheet::Add(SceneObject& parent, const char* picture) {
    constexpr float GROUND = 0.97F;
    Button& button = AddIconButton(parent, picture);
    auto& sheet = button.object.Add<CornerSheet>();
    button.Clicked.Add([&sheet] { sheet.Toggle(); });

    sheet.ring = &button.object.Child("Open");
    // Negative insets let the ring reach beyond the button by 4 on each side.
    sheet.ring->Rect().Stretch(-4, -4, -4, -4);
    auto& ring = sheet.ring->Add<Image>("interface/chosen");
    ring.color = style::MARK;
    ring.hasMiddle = false;
    ring.catchesPointer = false;
    sheet.content = &button.object.Child("Sheet");
    RectTransform& place = sheet.content->Rect();
    // Anchor and pivot are both the upper left corner; Place counts on this when it works out the
    // position.
    place.SetAnchors({0, 1});
    place.SetPivot({0, 1});
    // In front of what stands below the button.
    sheet.content->Add<Canvas>();
    sheet.content->Add<Image>("interface/tab").color = style::EDGE.WithAlpha(GROUND);
    // Needs both content and ring, so it can't come before they are made.
    sheet.Close();
    return sheet;
}

void CornerSheet::OnCreated() {
    sizes = gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](int, int) { FitButton(); });
    FitButton();
}

void CornerSheet::FitButton() const {
    constexpr float ON_LARGE_SCREENS = 58;
    constexpr float ICON = 0.7F;
    const float size = gameManager.screenManager->IsScreenSmall() ? CELL : ON_LARGE_SCREENS;
    object.Rect().SetSize({size, size});
    // The button must have a child called Icon, as the result is used unchecked. A button of 68
    // gets an icon of 47.6, one of 58 an icon of 40.6.
    object.FindChild("Icon")->Rect().SetSize(Vector2{size, size} * ICON);
}

CornerSheet& CornerSheet::AddForPictures(SceneObject& parent, const char* picture) {
    constexpr int COLUMNS = 4;
    CornerSheet& sheet = Add(parent, picture);
    auto& grid = sheet.content->Add<GridLayout>(Vector2{CELL, CELL}, Vector2{GAP, GAP});
    grid.columns = COLUMNS;
    grid.padding = LayoutGroup::Padding::All(style::GAP);
    grid.fitsWidth = grid.fitsHeight = true;
    return sheet;
}

void CornerSheet::ShowPictures(const std::vector<PictureChoice>& choices) const {
    // The new choices replace whatever stood on the sheet, lines included.
    content->DestroyChildren();
    for (const PictureChoice& choice : choices)
        AddPicture(*content, choice);
}

void CornerSheet::AddPicture(SceneObject& parent, const PictureChoice& choice) const {
    constexpr float SHARE = 0.75F;
    SceneObject& made = AddRectangle(parent, "Picture", {CELL, CELL});
    made.Add<Image>("interface/tab").color = style::WELL;
    SceneObject& icon = AddRectangle(made, "Icon", Vector2{SHARE, SHARE} * CELL);
    Image& picture = icon.Add<Image>(choice.picture);
    picture.keepsAspect = true;
    if (choice.item != MetaID::UNINITIALIZED) {
        const auto& entry = Shared().configurationManager->GetConfigData(choice.item);
        // The icon starts at 51 by 51, three quarters of a cell, and is scaled by what Show
        // returns for this item.
        icon.Rect().SetSize(icon.Rect().Size() * icon.Add<CosmeticPicture>().Show(entry, picture.sprite));
    }
    // The function is copied, because the choice is only borrowed and may be gone by the time of a
    // click. It must not be empty, since calling an empty std::function throws.
    made.Add<Button>().Clicked.Add([this, choose = choice.choose] {
        choose();
        Close();
    });
}

SceneObject& CornerSheet::AddLine(SceneObject& parent, const char* picture, const char* text) const {
    constexpr Color GROUND = Color::Hex(0x2D5A6D);
    constexpr float ICON = 34;
    constexpr float LEFT = 46;
    SceneObject& made = parent.Child("Line");
    made.Add<Image>("interface/tab").color = GROUND;
    AddImage(made, "Icon", picture, {0, 0.5F}, {LEFT / 2, 0}, {ICON, ICON}).keepsAspect = true;
    Text& words = AddLabel(made, "");
    words.style.align = TextAlign::START;
    words.style.smallestSize = style::TEXT_SIZE;
    words.rect.Stretch(LEFT, 2, 4, 2);
    words.object.Add<LumoLocalizedText>(text);
    made.Add<Button>().Clicked.Add([this] { Close(); });
    return made;
}

void CornerSheet::Toggle() {
    // Read before CloseAll, which closes this sheet too. Read afterwards it would be true even for
    // an open sheet, and a second click would open it again instead of closing it.
    const bool opens = !content->IsActive();
    // A Canvas has to stand above the button, as the result is used unchecked.
    CloseAll(object.Parent()->FindInParents<Canvas>()->object);
    Place();
    content->SetActive(opens);
    ring->SetActive(opens);
}

/// The column below it may grow meanwhile.
void CornerSheet::OnFrame() {
    if (content->IsActive()) Place();
}

bool CornerSheet::CloseAll(const SceneObject& screen) {
    bool wasOpen = false;
    screen.ForEachBelow<CornerSheet>(SceneObject::Finding::ACTIVE, [&wasOpen](CornerSheet& sheet) {
        // Keeps what an earlier sheet has set, so a closed one that follows doesn't undo it.
        wasOpen = wasOpen || sheet.content->IsActive();
        sheet.Close();
    });
    return wasOpen;
}

// Takes the point one gap below the column's lower left corner, by way of world space, into the
// button's own space. Then it subtracts the button's upper left corner, from which the sheet is
// anchored. With a button from -34 to 34 both ways and a point at (-34, -100), the sheet goes to
// (0, -134).
void CornerSheet::Place() const {
    const SceneObject& column = gameManager.uiManager->inGameUIController->Column(HudPlace::TOP_LEFT);
    const Rectangle taken = column.FindRect()->Area();
    const Rectangle own = object.FindRect()->Area();
    const Vector2 corner = transform.ToLocal(column.transform.ToWorld({taken.x, taken.y - style::GAP}));
    content->Rect().SetAnchoredPosition(corner - Vector2{own.x, own.y + own.height});
}

void CornerSheet::Close() const {
    content->SetActive(false);
    ring->SetActive(false);
}

}  // namespace zandrel
