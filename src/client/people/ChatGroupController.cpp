/*
 * Shows one channel in the chat list and keeps whether it is the chosen one. Init fills in name
 * and picture, a click leads through OnClick to Select, and Select tells the listeners of Selected
 * the channel's path. The colours come from ShowSelection alone, so a change of `_isSelected` has
 * to be followed by it.
 */
#include "client/people/ChatGroupController.h"

#include "client/app/LumoLocalization.h"
#include "client/people/PlayerDisc.h"
#include "client/ui/CountBadge.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void ChatGroupController::Init(const std::string& text, ChatCategory category, const std::string& chatPath) {
    _chatPath = chatPath;
    nameText->SetText(text);
    const bool isFriend = category == ChatCategory::Friend;
    icon->object.SetActive(!isFriend);
    disc->object.SetActive(isFriend);
    disc->ShowName(text);
    icon->sprite = scene.sprites.Find(category == ChatCategory::Alliance ? "icons/alliance" : "icons/friends");
    ShowSelection();
}

// Goes through Init with a translated name, so a placeholder looks and reacts like a real channel
// apart from its flag.
void ChatGroupController::InitPlaceholder(const std::string& chatPath, ChatCategory category) {
    const bool isAlliance = category == ChatCategory::Alliance;
    Init(Translate(object, isAlliance ? "Social/AllianceType/Alliance" : "Social/AllianceType/Team"), category,
         chatPath);
    _isPlaceholder = true;
}

void ChatGroupController::SetHint(const std::string& text) const {
    hintText->SetText(text);
}

const std::string& ChatGroupController::Name() const {
    return nameText->GetText();
}

void ChatGroupController::UpdateNewMessageCount(int count) const {
    newMessageCountBadgeText->SetText(CountText(count));
    // The text's parent is switched, not the text, so the badge around it disappears too at a
    // count of 0.
    newMessageCountBadgeText->object.Parent()->SetActive(count > 0);
}

void ChatGroupController::OnClick() {
    // Another click on the open channel raises nothing. Select itself does not check and raises
    // each time it is called.
    if (!_isSelected) Select();
}

void ChatGroupController::Select() {
    _isSelected = true;
    ShowSelection();
    // Raised last, so that listeners find the entry already marked as selected.
    Selected.Raise(_chatPath);
}

// Raises no signal, so a listener of Selected can deselect other entries without setting off
// another round.
void ChatGroupController::Deselect() {
    _isSelected = false;
    ShowSelection();
}

void ChatGroupController::ShowSelection() {
    ground->color = _isSelected ? style::MARK : idleColor;
    nameText->color = _isSelected ? style::DARK_TEXT : style::TEXT;
    hintText->color = _isSelected ? style::DARK_TEXT : style::FAINT_TEXT;
}

}  // namespace zandrel
