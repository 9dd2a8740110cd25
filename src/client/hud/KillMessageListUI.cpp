/*
 * Keeps the list of kills and of players who come and go. Events lead to `Show` or
 * `ShowConnection`, which take a line from `GetOrCreateUI` and fill it with names or a sentence;
 * `OnFrame` removes lines whose time is over. Lines move between `shown` and `inactiveUIs` and are
 * reused, so no more are made than were ever shown at once.
 */
#include "client/hud/KillMessageListUI.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/hud/WaitingAreaUI.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/PictureName.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/player/PlayerHandler.h"
#include "client/tutorial/TutorialManager.h"
#include "client/ui/ItemPictures.h"
#include "client/ui/UIManager.h"
#include "core/Text.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Style.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

namespace {

constexpr Color FRIENDLY_COLOR = Color::Hex(0x2ABBFF);
constexpr Color ENEMY_COLOR = Color::Hex(0xFF4B4B);

// "Bo" is known; an empty name, "?" and "#12" are not, and lead to a sentence instead of two
// names.
bool IsKnown(const std::string& name) {
    return !name.empty() && name != "?" && !name.starts_with('#');
}

}  // namespace

void KillMessageListUI::OnCreated() {
    Build();
    // Each change of state empties the list, even between two states in which it is shown.
    gameManager.uiManager->UIStateChangedEvent.Add([this](UIState, UIState) { Hide(); });
    gameManager.networkManager->PlayerKilledEvent.Add([this](std::uint16_t victimID, std::uint16_t killerID,
                                                             AbilityType weapon) { Show(victimID, killerID, weapon); });
    gameManager.PlayerConnectionEvent.Add(
        [this](int id, const std::string& name, bool joined) { ShowConnection(id, name, joined); });
}

bool KillMessageListUI::IsShownIn(UIState state) const {
    return state == UIState::PLAYING || state == UIState::DEATH || state == UIState::WAITING_AREA;
}

// --- Lines ----------------------------------------------------------------------------------------------------------

KillMessageUINew& KillMessageListUI::GetOrCreateUI() {
    // No map stands above the lines while everybody waits, and the card may reach far to the right.
    const bool isBesideCard = gameManager.uiManager->uiState == UIState::WAITING_AREA;
    const bool isSmall = gameManager.screenManager->IsScreenSmall();
    // On a phone the hint reaches as far. In a practice the button to leave moves the lines down already.
    const bool isBelowHint = isSmall && !gameManager.IsPractice();
    const float signs = isBelowHint ? waitingArea.object.Rect().Height() : waitingArea.CardHeight();
    // Only the waiting area needs this room; in other states the lines start at the top of the
    // panel.
    object.Get<ColumnLayout>().padding.top = isBesideCard ? signs + style::GAP : 0;
    // Before a line is taken, so that the one just hidden can be reused at once.
    if (isSmall) Hide();  // there is room for one
    KillMessageUINew* line = nullptr;
    if (inactiveUIs.empty()) {
        line = &KillMessageUINew::Add(object);
    } else {
        line = inactiveUIs.back();
        inactiveUIs.pop_back();
    }
    // A reused line still has its old place among the children; the newest must stand last.
    line->object.MakeLastSibling();
    // Lines join at the back, and each gets the same time, so the front one always ends first. The
    // caller must fill the line right away: that also makes it visible and sets its end, which is
    // still the old one on a reused line.
    shown.push_back(line);
    FadeOlderLines();
    return *line;
}

// `shown` must not be empty. The line is only switched off and stays a child of the list.
void KillMessageListUI::HideOldest() {
    shown.front()->Hide();
    inactiveUIs.push_back(shown.front());
    shown.pop_front();
}

void KillMessageListUI::FadeOlderLines() {
    float alpha = 1;
    for (auto line = shown.rbegin(); line != shown.rend(); ++line) {
        (*line)->group->alpha = alpha;
        // From the newest to the oldest: 1, 0.85, 0.7, 0.55, then 0.5 for all the rest.
        alpha = std::max(alpha - 0.15F, 0.5F);
    }
}

void KillMessageListUI::Hide() {
    while (!shown.empty())
        HideOldest();
}

void KillMessageListUI::OnFrame() {
    // Looking at the front is enough, as it ends first. A loop, for several may be over in the
    // same frame.
    while (!shown.empty() && scene.time.now >= shown.front()->end)
        HideOldest();
}

// --- Kills ----------------------------------------------------------------------------------------------------------

KillMessageUINew::Name KillMessageListUI::NameOf(int serverObjectID) const {
    const std::string name(Trim(gameManager.GetPlayerNameFromID(serverObjectID)));
    const PlayerHandler* own = gameManager.localPlayer;
    const int ownTeam = own ? own->sharedPlayerComponent->teamID : 0;
    // Without a team of one's own there is neither friend nor enemy, so every name is white.
    if (ownTeam == 0 || ownTeam == SharedGameManager::NO_TEAM_ID) return {name, WHITE};
    const Ref<SceneObject>* thing = gameManager.allGameObjects.Find(serverObjectID);  // towers fight, too
    const auto* known = thing && *thing ? (*thing)->Find<ZandrelObjectComponent>() : nullptr;
    // The object in the scene knows its team best; if there is none with this id, or it lacks the
    // component, the team is looked up by player.
    const int team = known ? known->teamID : gameManager.metagameManager->GetTeamIDForPlayer(serverObjectID);
    const bool isFriend = team == ownTeam;
    return {name, isFriend ? FRIENDLY_COLOR : ENEMY_COLOR};
}

/// For the cases in which one of the two is not known by name.
std::string KillMessageListUI::SentenceFor(int victimID, const std::string& victim, const std::string& killer) const {
    const auto say = [this](const std::string& id, const TokenParameters& tokens = {}) {
        return Translate(object, "InGame/PlayerStatusMessage/" + id, tokens);
    };
    const bool isOwn = gameManager.IsLocalPlayerID(victimID);
    // `Show` comes here only if one of the two is unknown, so with a known killer it is the victim
    // who has no name.
    if (IsKnown(killer)) {
        return say(isOwn ? "KillerEliminatedYou" : "KillerEliminatedUnknown", {{"killerName", killer}});
    }
    // Comes before the question whose death it is: a local player known by name, with an unknown
    // killer, is told of by name, too.
    if (IsKnown(victim)) return say("PlayerDied", {{"victimName", victim}});
    return say(isOwn ? "YouDied" : "UnknownDied");
}

void KillMessageListUI::Show(std::uint16_t victimID, std::uint16_t killerID, AbilityType abilityType) {
    if (!object.IsActiveInHierarchy()) return;
    const KillMessageUINew::Name victim = NameOf(victimID);
    // An id of 0 means that there is no killer. The empty name counts as unknown, so the line
    // becomes a sentence.
    const KillMessageUINew::Name killer = killerID == 0 ? KillMessageUINew::Name{} : NameOf(killerID);
    KillMessageUINew& line = GetOrCreateUI();
    if (!IsKnown(killer.text) || !IsKnown(victim.text)) {
        return line.ShowSentence(SentenceFor(victimID, victim.text, killer.text));
    }
    std::string picture = AbilityPicture(abilityType);
    // Three steps: the picture of the ability, else the head of the killer, else a skull, each
    // taken only if the one before has no sprite.
    if (!scene.sprites.Has(picture)) picture = DrawingOfPlayer(gameManager, killerID) + "/head";
    line.ShowNames(killer, scene.sprites.Find(scene.sprites.Has(picture) ? picture : "icons/skull"), victim);
}

// --- Who comes and goes ---------------------------------------------------------------------------------------------

bool KillMessageListUI::IsWorthTelling(int serverObjectID, bool joined) const {
    // Who joins is told of in all cases that pass these two checks. Who leaves during an online
    // match is told of only if they left alive; outside of one, always.
    if (!object.IsActiveInHierarchy() || gameManager.objectManager->IsSpectatorID(serverObjectID)) return false;
    if (gameManager.tutorialManager->IsTutorialActive()) return false;  // opponents come and go with its steps
    // The player goes before the word that they have left.
    return joined || gameManager.gameState != GameState::ONLINE_PLAYING ||
           gameManager.objectManager->HasLeftAlive(serverObjectID);
}

void KillMessageListUI::ShowConnection(int serverObjectID, const std::string& playerName, bool joined) {
    // Must be asked before `GetOrCreateUI`, which on a small screen already clears the line that
    // is shown.
    if (!IsWorthTelling(serverObjectID, joined)) return;
    const std::string name = playerName.empty() ? "?" : std::string(Trim(playerName));
    const char* id = joined ? "InGame/PlayerStatusMessage/PlayerJoined" : "InGame/PlayerStatusMessage/PlayerLeft";
    GetOrCreateUI().ShowSentence(Translate(object, id, TokenParameters{{"playerName", name}}));
}

}  // namespace zandrel
