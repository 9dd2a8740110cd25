/*
 * Carries out what a tutorial step lists: each Run hands back a routine, and the step is over once
 * all of these have ended. Actions that change a setting or place something end without a wait,
 * while the others hold the step open through Until or Seconds. They keep no state of their own;
 * what must last goes to the tutorial manager, the local match or the display. Conditions given to
 * Until point to the action or to locals of the routine, so both have to live until the wait is
 * over.
 */
#include "client/tutorial/TutorialActions.h"

#include "client/app/GameManager.h"
#include "client/arena/TileMapManager.h"
#include "client/connection/LocalServerManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/lobby/SingleMatches.h"
#include "client/player/PlayerHandler.h"
#include "client/tutorial/TutorialManager.h"
#include "client/tutorial/TutorialMarks.h"
#include "client/tutorial/TutorialUI.h"
#include "client/ui/DialogContent.h"
#include "client/ui/DialogManager.h"
#include "core/LoggerBase.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "hosting/HostedMatch.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

/// Until the player stands where `isThere` says, or is gone.
Routine ReachPlace(GameManager& hub, const char* action, Vector2 place, bool showArrowOffscreen, bool looksAtOnce,
                   std::function<bool(Vector2)> isThere) {
    // Without a player there is nobody to wait for, so the action ends here and does not hold up
    // the step.
    if (!hub.localPlayer) {
        hub.Log().Error("{0}: player is null", action);
        co_return;
    }
    TutorialManager& tutorial = *hub.tutorialManager;
    tutorial.Marks().ShowGoal(place, showArrowOffscreen);
    const std::function<bool()> isOver = [&hub, &isThere] {
        return !hub.localPlayer || isThere(hub.localPlayer->Position());
    };
    // With looksAtOnce, somebody who already stands there passes without any wait; otherwise the
    // check is left to Until.
    if (!looksAtOnce || !isOver()) co_await Until(isOver);
    // The wait also ends when the player is gone. That is no arrival, so nothing is reported;
    // StopActions clears the marks later.
    if (!hub.localPlayer) co_return;
    tutorial.Marks().Clear();
    tutorial.OnReachedTargetPosition();
}

}  // namespace

Routine TutorialActionLoadMap::Run(GameManager& hub) const {
    // This condition does work of its own: each time it is asked while a panel is open it takes
    // one away, so stacked panels go one by one.
    const std::function<bool()> isAtHome = [&hub] {
        if (!hub.lobbyUIManager->IsPanelOpen()) return true;
        hub.lobbyUIManager->PopUI();
        return false;
    };
    co_await Until(isAtHome);
    const ConfigurationManager& configuration = *hub.sharedGameManager->configurationManager;
    // An id wins over a file name. LoadMap{"tutorial"} fills mapID, the first field, so its file
    // is looked up in the configuration; a null result means that the id is unknown.
    const std::string* file = mapID.empty() ? &mapFilename : configuration.GetMapFilenameByID(mapID);
    if (!file) {
        hub.Log().Error("TutorialActionLoadMap: map filename not found, mapID {0}", mapID);
        co_return;
    }
    if (file->empty()) {
        hub.Log().Error("TutorialActionLoadMap: mapFilename is null");
        co_return;
    }
    co_await NextUpdate();
    hub.singleMatches->LoadTutorialMap(*file);
    // Who is back in the lobby by then has left, or the match could not begin.
    const std::function<bool()> isDecided = [&hub] {
        const bool isPlaying = hub.gameState == GameState::OFFLINE_PLAYING && hub.localPlayer;
        return hub.gameState == GameState::LOBBY || (isPlaying && hub.tileMapManager->IsMapLoaded());
    };
    co_await Until(isDecided);
    // Also reached when the player is back in the lobby. The manager's next frame then finds a
    // loaded map together with the lobby and aborts the tutorial.
    hub.tutorialManager->SetTutorialMapLoaded();
}

Routine TutorialActionSelectCharacter::Run(GameManager& hub) const {
    hub.tutorialManager->SetCharacterAndAbility(characterType, abilityType);
    hub.tutorialManager->SetAbilitiesWhitelist(abilitiesWhitelist);
    // Nothing is waited for; co_return is what makes this a coroutine that yields a Routine.
    co_return;
}

Routine TutorialActionSetAimStickMode::Run(GameManager& hub) const {
    hub.tutorialManager->SetAimStickMode(aimStickMode);
    co_return;
}

Routine TutorialActionSetTargetArea::Run(GameManager& hub) const {
    // The mark is put at the middle, but any point within the bounds counts, also for somebody who
    // is in there from the start.
    return ReachPlace(hub, "TutorialActionSetTargetArea", bounds.Centre(), showArrowOffscreen, true,
                      [this](Vector2 position) { return bounds.Contains(position); });
}

Routine TutorialActionSetTargetPosition::Run(GameManager& hub) const {
    // The distance must be below the radius. With 0.8 around {0, 0}, a player at {0.5, 0.6} is
    // about 0.78 away and has arrived; one at {1, 0} has not.
    return ReachPlace(hub, "TutorialActionSetTargetPosition", gridPosition, showArrowOffscreen, false,
                      [this](Vector2 position) { return (position - gridPosition).Length() < radius; });
}

Routine TutorialActionSetText::Run(GameManager& hub) const {
    TutorialUI& display = *hub.tutorialManager->tutorialUI;
    // One of the three is enough to show something: a hint without words still counts.
    if (locID.empty() && !showHowToHoldDevice && !hint.IsSet()) {
        display.Hide();
        co_return;
    }
    display.Show(locID, showHowToHoldDevice, hint);
}

Routine TutorialActionSetUIVisibility::Run(GameManager& hub) const {
    hub.tutorialManager->SetTutorialUIVisibility(visibleMask);
    co_return;
}

Routine TutorialActionShowDialog::Run(GameManager& hub) const {
    if (!content) co_return;
    // The manager gets hold of the dialog so that StopActions can close it when the step ends
    // early.
    hub.tutorialManager->SetCurrentDialog(&hub.dialogManager->ShowFramed(*content, "", false));
    // Asks about dialogs in general, so another one that opens meanwhile prolongs the step.
    const std::function<bool()> isClosed = [&hub] { return !hub.dialogManager->IsDialogShowing(); };
    co_await Until(isClosed);
    hub.tutorialManager->SetCurrentDialog(nullptr);
}

Routine TutorialActionSpawnDroppedItem::Run(GameManager& hub) const {
    hub.localServerManager->Match().PlaceAbility(itemType, {gridPosition.x, gridPosition.y});
    co_return;
}

Routine TutorialActionSpawnEnemy::Run(GameManager& hub) const {
    const bool isPlaced = hub.localServerManager->Match().PlaceEnemy({.type = enemyType,
                                                                      .place = {gridPosition.x, gridPosition.y},
                                                                      .health = initialHealth,
                                                                      .canAttack = canAttack,
                                                                      .canChase = canChase});
    // A failed placement is logged and the action ends as usual, so the step goes on without this
    // enemy.
    if (!isPlaced) {
        hub.Log().Error("TutorialActionSpawnEnemy: nothing was made at {0}, {1}", gridPosition.x, gridPosition.y);
        co_return;
    }
    // The second argument is true for an enemy that does not chase, such as the one from Dummy.
    if (showArrowOffscreen) hub.tutorialManager->Marks().ShowEnemy(gridPosition, !canChase);
}

Routine TutorialActionWaitForInput::Run(GameManager& hub) const {
    const std::function<bool()> isThere = [&input = hub.scene.input] {
        return input.AnyKeyWentDown() || input.WentDown(MouseButton::LEFT) || !input.Touches().empty();
    };
    // Input that is there already ends the action without a wait.
    if (!isThere()) co_await Until(isThere);
}

Routine TutorialActionWaitForSeconds::Run(GameManager& /*hub*/) const {
    co_await Seconds(seconds);
}

}  // namespace zandrel
