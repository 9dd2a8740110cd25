/*
 * Builds a dialog with a column of marked lines and a single button. LOOK makes the empty frame
 * and sets bulletParent and buttons, which Initialize needs. Initialize then turns the lines of
 * the text into rows and leaves the button to SetButtons of the base class.
 */
#include "client/ui/BulletedDialogContent.h"

#include <utility>

#include "client/ui/DialogLooks.h"
#include "core/Text.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Text.h"

namespace zandrel {

const Template BulletedDialogContent::LOOK{"BulletedDialog", [](SceneObject& content) {
                                               AddDialogColumn(content, style::FORM_WIDTH);
                                               auto& dialog = content.Add<BulletedDialogContent>();
                                               dialog.bulletParent = &content.Child("Bullets");
                                               dialog.bulletParent->Add<ColumnLayout>(style::GAP).align =
                                                   LayoutAlign::FILL;
                                               // One button, so Initialize throws when it is given
                                               // two ButtonData; the empty caption is a place for
                                               // the text from SetButtons.
                                               dialog.buttons = AddDialogButtons(content, {{"", style::MAIN_BUTTON}});
                                           }};

void BulletedDialogContent::Initialize(std::string_view bulletText, std::vector<ButtonData> buttonDatas,
                                       std::function<void()> onCancel) {
    for (const std::string_view line : Split(bulletText, '\n'))
        AddBullet(line);
    SetButtons(std::move(buttonDatas), std::move(onCancel));
}

void BulletedDialogContent::AddBullet(std::string_view text) {
    constexpr float MARK = 18;
    SceneObject& line = bulletParent->Child("Bullet");
    line.Add<RowLayout>(style::GAP).align = LayoutAlign::START;
    SceneObject& mark = line.Child("Mark");
    mark.Add<LayoutSize>(MARK, MARK);
    mark.Add<Image>("interface/diamond").color = style::MARK;
    Text& said = AddDialogText(line);
    said.style.align = TextAlign::START;
    // "- Ready" is shown as "Ready", while "-Ready" stays as it is.
    said.SetMarkedText(text.starts_with("- ") ? text.substr(2) : text);
    // Starts from no width and grows into what the mark leaves of the row.
    said.object.Add<LayoutSize>(0, std::nullopt).widthGrowth = 1;
}

}  // namespace zandrel
