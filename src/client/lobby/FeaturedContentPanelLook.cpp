/*
 * Builds the widgets that the rest of the class switches and fills: the buttons in the grid, the
 * list that hangs on each of two buttons, and the items inside the lists. The constructor lays out
 * everything in a hidden state, so the pointers in `lists` and `pages` are set before OnCreated
 * runs. AddItem is called later, once for each entry of a reply.
 */
#include "accounts/ABConfigManager.h"
#include "client/app/ButtonSound.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/lobby/FeaturedContentPanel.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/ui/ScreenLooks.h"
#include "engine/draw/PngFile.h"
#include "engine/platform/Device.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "system/Secure.h"

namespace zandrel {

FeaturedContentPanel::FeaturedContentPanel() : grid(object.Add<GridLayout>()) {
    // The order of these calls is the order in which the buttons are added to the grid.
    AddList(VIDEOS, "icons/film", "Lobby/Featured/Videos");
    AddList(STREAMS, "icons/eye", "Lobby/Featured/Streams");
    AddPage("icons/alliance", "community_page");
    AddPage("icons/camera", "pictures_page");
    AddPage("icons/letter", "apply_page");
}

void FeaturedContentPanel::AddPage(const char* icon, const char* name) {
    Button& button = AddIconButton(object, icon);
    button.Clicked.Add([this, name] {
        // A warning about the ready state ends the click, and no page is opened.
        if (gameManager.people->teamStart->WarnAboutReadyState()) return;
        // The address is read at the click, so a configuration that was loaded later counts at
        // once.
        gameManager.services.device.OpenWebAddress(gameManager.abConfigManager->GetString(name, ""));
    });
    button.object.SetActive(false);
    // Only the pointer to the name is kept, as in the handler above, so the name has to live as
    // long as the panel; string literals do.
    pages.push_back({name, &button.object});
}

void FeaturedContentPanel::AddList(Kind kind, const char* icon, const char* title) {
    List& list = lists[kind];
    Button& button = AddIconButton(object, icon);
    button.Clicked.Add([this, kind] { Toggle(kind); });
    list.button = &button.object;
    // Toggle colours this image to show which list is open.
    list.ground = button.object.Find<Image>();
    Image& mark = AddImage(button.object, "Badge", "interface/diamond", {1, 1}, {-4, -4}, {36, 36});
    mark.color = style::CLOSE;
    list.badge = &AddLabel(mark.object, "", 13);
    list.badge->rect.SetAnchoredPosition({0, 2});

    list.panel = &AddRectangle(button.object, "List", {});
    // The upper right corner of the list sits 8 to the left of the button's upper left corner, so
    // the list opens to the left and grows downwards.
    list.panel->Rect().SetAnchors({0, 1});
    list.panel->Rect().SetPivot({1, 1});
    list.panel->Rect().SetAnchoredPosition({-8, 0});
    list.panel->Add<Canvas>();  // in front of the buttons beside it
    list.panel->Add<Image>("interface/sheet");
    Text& name = AddLabel(*list.panel, "", 20);
    name.rect.SetAnchors({0, 1}, {1, 1});
    name.rect.SetSizeDelta({0, 30});
    name.rect.SetAnchoredPosition({0, -26});
    name.object.Add<LumoLocalizedText>(title);
    SceneObject& room = list.panel->Child("Room");
    // Leaves 40 free for the title, which ends about there: its middle is 26 below the edge and it
    // is 30 high.
    room.Rect().Stretch(0, 0, 0, 40);
    // The namespace is needed, because the method of the same name hides the free function here.
    list.items = zandrel::AddList(room).content.Get();
    if (kind == STREAMS) {
        noStreamsText = &AddLabel(room, "");
        noStreamsText->object.Add<LumoLocalizedText>("Lobby/Featured/NoStreams");
    }
    // Hidden until there is a reason: Initialize shows the button, UpdateButtonBadges the mark and
    // Toggle the list.
    mark.object.SetActive(false);
    list.panel->SetActive(false);
    list.button->SetActive(false);
}

/// `picture` is a PNG or JPEG, written as base64. One that cannot be read keeps its place.
void FeaturedContentPanel::AddItem(Kind kind, const std::string& name, const std::string& picture,
                                   const std::string& line) {
    SceneObject& item = lists[kind].items->Child("Item");
    item.Add<Image>("interface/panel");
    // The name is copied into the handler, since the reference ends with the call and the click
    // comes later.
    item.Add<Button>().Clicked.Add([this, kind, name] { OnItemClicked(kind, name); });
    item.Add<ButtonSound>(*gameManager.audioManager);
    auto& row = item.Add<RowLayout>(8);
    row.padding = LayoutGroup::Padding::All(8);
    SceneObject& shown = item.Child("Picture");
    // Videos get 240 by 135, which is 16:9, and the pictures of streamers a square of 64.
    shown.Add<LayoutSize>(kind == VIDEOS ? 240 : 64, kind == VIDEOS ? 135 : 64);
    shown.Add<RawImage>(MakeForeignTexture(FromBase64(picture).value_or(""))).catchesPointer = false;
    // Videos come without a line and are a picture only; streams show the name and the number of
    // viewers.
    if (line.empty()) return;
    SceneObject& lines = item.Child("Lines");
    lines.Add<ColumnLayout>(4).align = LayoutAlign::START;
    AddLabel(lines, name);
    AddLabel(lines, line, style::SMALL_SIZE).color = style::FAINT_TEXT;
}

}  // namespace zandrel
