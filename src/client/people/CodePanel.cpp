/*
 * Shows the code of the team or of the private room, with a button to leave. Refresh works out the
 * whole state anew from the managers, and the subscriptions made in OnCreated call it. A click on
 * the panel changes a stored preference, whose event brings the new look.
 */
#include "client/people/CodePanel.h"

#include <algorithm>

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/connection/GameServerManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr Vector2 SIZE{196, 68};  // for a thumb
constexpr float DRAWN = 42;       // of its height

}  // namespace

CodePanel::CodePanel(Place shownPlace) : place(shownPlace) {
    object.Rect().SetSize(SIZE);
    // Invisible over the full 196 by 68, while Ground below draws 42 of the height.
    object.Add<Image>().color = CLEAR;
    SceneObject& ground = AddRectangle(object, "Ground", {SIZE.x, DRAWN});
    ground.Add<Image>("interface/tab").color = style::GLASS;
    object.Add<Button>().Clicked.Add([this] { ToggleTeamAndPrivateRoomCodeVisibility(); });
    object.Add<ButtonSound>(*gameManager.audioManager);
    const char* icon = place == Place::TEAM ? "icons/friends" : "icons/lock";
    AddImage(object, "Icon", icon, {0, 0.5F}, {26, 0}, {32, 32});
    code = &AddLabel(object, "", 20);
    code->rect.Stretch(46, 2, 44, 2);
    SceneObject& leave = AddRectangle(object, "Leave", {SIZE.y, SIZE.y});
    leave.Rect().SetPlace({1, 0.5F}, {-22, 0});
    leave.Add<Image>().color = CLEAR;
    AddRectangle(leave, "Round", {36, 36}).Add<Image>("interface/round").color = style::CLOSE;
    AddRectangle(leave, "Cross", {22, 22}).Add<Image>("interface/icon-close");
    leave.Add<Button>().Clicked.Add([this] { Leave(); });
    leave.Add<ButtonSound>(*gameManager.audioManager);
}

void CodePanel::OnCreated() {
    AllianceManager& alliances = *gameManager.people->allianceManager;
    const auto refresh = [this] { Refresh(); };
    // Kept in a member, so that they last as long as the panel. The call at the end gives the
    // first look, before an event has come.
    subscriptions.push_back(
        alliances.Listeners(AllianceType::TEAM).AllianceDataUpdated.Subscribe([this](const AllianceDoc*) {
            Refresh();
        }));
    subscriptions.push_back(gameManager.lobbyUIManager->ChoiceChanged.Subscribe(refresh));
    subscriptions.push_back(gameManager.GameStateChangedEvent.Subscribe([this](GameState) { Refresh(); }));
    subscriptions.push_back(gameManager.playerPrefsManager->PlayerPrefChangedEvent.Subscribe([this](PlayerPrefKey key) {
        if (key == PlayerPrefKey::ROOM_CODE_VISIBLE) Refresh();
    }));
    Refresh();
}

void CodePanel::Refresh() {
    const AllianceDoc* team = gameManager.people->allianceManager->GetAllianceDoc(AllianceType::TEAM);
    std::string shown = gameManager.desiredPrivateRoomCode;
    if (place == Place::TEAM) shown = team ? team->allianceName : "";
    // Decided from the real code, before it is masked: a hidden code still shows the panel with
    // dots, while no code hides the panel.
    object.SetActive(!shown.empty());
    // The letter is taken as unsigned char, because toupper is undefined for negative values.
    std::ranges::transform(shown, shown.begin(), [](unsigned char letter) { return std::toupper(letter); });
    const bool isVisible = gameManager.playerPrefsManager->GetPrefInt(PlayerPrefKey::ROOM_CODE_VISIBLE) > 0;
    code->SetText(isVisible ? shown : "...");
}

void CodePanel::ToggleTeamAndPrivateRoomCodeVisibility() {
    PlayerPrefsManager& prefs = *gameManager.playerPrefsManager;
    // Both places read this one preference, so hiding the code in one hides it in the other. An
    // unset or negative value counts as hidden if it reads as 0 or less, and the click then stores
    // 1.
    prefs.SetPrefInt(PlayerPrefKey::ROOM_CODE_VISIBLE, prefs.GetPrefInt(PlayerPrefKey::ROOM_CODE_VISIBLE) > 0 ? 0 : 1);
}

void CodePanel::Leave() {
    if (place == Place::TEAM) {
        gameManager.people->allianceManager->AllianceQuitWithoutConfirmation(AllianceType::TEAM);
    } else {
        gameManager.gameServerManager->ClearPrivateRoom();
    }
    // Called directly, so that the panel need not wait for one of the events.
    Refresh();
}

}  // namespace zandrel
