/*
 * Provides the template from which an entry of the chat list is built. Build adds the controller
 * first and then fills its pointers with the parts it creates, which the controller's methods use
 * without checking. The size of the screen decides between a full entry with texts and a narrow
 * one with just a picture.
 */
#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/people/ChatGroupController.h"
#include "client/people/PlayerDisc.h"
#include "client/ui/CountBadge.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float HEIGHT = 76;
constexpr float PICTURE = 52;
constexpr float TEXTS = 76;  // where they begin

// `fromTop` and `height` are turned into insets from the entry's edges. For the name, 10 and 28
// leave 76 - 10 - 28 = 38 below it, so it covers 10 to 38 from the top, and the hint follows at
// 37.
Text& AddLine(SceneObject& entry, float size, float fromTop, float height) {
    Text& line = AddLabel(entry, "", size);
    line.style.align = TextAlign::START;
    line.style.wraps = false;
    line.style.shortens = true;
    line.rect.Stretch(TEXTS, HEIGHT - fromTop - height, 12, fromTop);
    return line;
}

/// Where there is little room, a channel is a picture alone, and a gold tab leads from the chosen one to its messages.
void Build(SceneObject& entry) {
    auto& group = entry.Add<ChatGroupController>();
    const bool isSmall = GameManager::Of(entry.scene).screenManager->IsScreenSmall();
    entry.Add<LayoutSize>(std::nullopt, HEIGHT);
    group.ground = &entry.Add<Image>(isSmall ? "interface/tab-open" : "interface/button");
    // On a small screen an idle tab is clear, so the ground shows up just for the chosen channel,
    // when ShowSelection paints it.
    group.idleColor = isSmall ? CLEAR : Color::Hex(0x2D5A6D);
    entry.Add<Button>().Clicked.Add([&group] { group.OnClick(); });
    entry.Add<ButtonSound>(*GameManager::Of(entry.scene).audioManager);

    SceneObject& picture = AddRectangle(entry, "Picture", {PICTURE, PICTURE});
    picture.Rect().SetPlace({isSmall ? 0.5F : 0.0F, 0.5F}, isSmall ? Vector2{-6, 0} : Vector2{TEXTS / 2 + 1, 2});
    group.icon = &AddRectangle(picture, "Icon", {PICTURE, PICTURE}).Add<Image>("icons/friends");
    // Lets clicks on the picture through to the button of the entry.
    group.icon->catchesPointer = false;
    group.disc = &picture.Child("Disc").Add<PlayerDisc>(PICTURE);

    group.nameText = &AddLine(entry, style::TEXT_SIZE + 1, 10, 28);
    group.hintText = &AddLine(entry, style::SMALL_SIZE, 37, 22);
    // The texts are built on small screens too and merely hidden, because Init, SetHint and
    // ShowSelection write to them in either case.
    group.nameText->object.SetActive(!isSmall);
    group.hintText->object.SetActive(!isSmall);
    AddCountBadge(entry, group.newMessageCountBadgeText).Rect().SetAnchoredPosition({-24, -20});
}

}  // namespace

const Template ChatGroupController::LOOK{"ChatGroup", Build};

}  // namespace zandrel
