/*
 * Builds the ground and caption of the list, and one line for each call of AddLine. A line is made
 * without content: ShowEnemies fills in the drawing, level and amount through the pointers that
 * AddLine returns.
 */
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/hud/EnemyList.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void EnemyList::Build() {
    // The lines go straight into the panel, so its column sets them below the caption, in the
    // order in which they are made.
    list = &object;
    object.Add<ElementGroup>().catchesPointer = false;
    object.Add<Image>("interface/tab").color = style::GLASS;
    auto& column = object.Add<ColumnLayout>(6);
    column.align = LayoutAlign::START;
    column.padding = {14, 12, 14, 8};
    // The ground shrinks and grows with the lines, so ShowEnemies only has to switch them on and
    // off.
    column.fitsWidth = column.fitsHeight = true;
    Text& caption = AddLabel(object, "");
    caption.color = style::FAINT_TEXT;
    caption.style.wraps = false;
    caption.object.Add<LumoLocalizedText>("InGame/EnemiesToCome");
}

EnemyList::Line EnemyList::AddLine() {
    constexpr Vector2 PICTURE{50, 44};
    constexpr Color VIOLET = Color::Hex(0x3B2260);
    Line line;
    line.object = &AddRectangle(*list, "Enemy", {150, PICTURE.y});
    // The row places its children in the order in which they are added: picture, level, amount.
    line.object->Add<RowLayout>(8);
    SceneObject& picture = AddRectangle(*line.object, "Picture", PICTURE);
    picture.Add<Image>("interface/tab").color = VIOLET;
    SceneObject& head = picture.Child("Head");
    head.Rect().Stretch(4, 4, 4, 4);
    line.enemyImage = &head.Add<FigureImage>(std::string(), FigureImage::Part::HEAD);
    SceneObject& level = AddRectangle(*line.object, "Level", {32, 32});
    level.Add<Image>("interface/diamond");
    line.levelText = &AddTitle(level, "", 16);
    line.levelText->rect.Stretch();
    line.amountText = &AddTitle(*line.object, "", 20);
    line.amountText->style.wraps = false;
    return line;
}

}  // namespace zandrel
