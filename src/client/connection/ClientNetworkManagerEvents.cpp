// What each event of the server changes.

#include <cmath>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/SoundType.h"
#include "client/arena/ClientMapPoisonManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/connection/GameServerManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/developer/ClientDebugManager.h"
#include "client/effects/PolishManager.h"
#include "client/effects/VisualEffectManager.h"
#include "client/map/MinimapManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/BuildableBehavior.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/player/ClientAIHandler.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/UIManager.h"
#include "core/LoggerBase.h"
#include "engine/scene/SceneObject.h"
#include "protocol/Events.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/match/SharedMeasureTimeManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"

namespace zandrel {

// Leads each kind of event to its handler, either an overload of Consume or the manager concerned.
// An exception from any of them ends in ConsumeUpdateEvent, which logs it and goes on. Kinds
// without a case change nothing here and still reach the listeners of EventApplied.
void ClientNetworkManager::Apply(const UpdateEvent& event) {
    // The type of the content picks the overload at compile time, and null content is passed over.
    // The cases that dereference As directly rely on kind and content agreeing.
    const auto consume = [&]<class Event>(const Event* content) {
        if (content) Consume(*content);
    };
    switch (event.Type()) {
        case UpdateEventType::UseAbilityEvent:
            return consume(event.As<UseAbilityEvent>());
        case UpdateEventType::ApplyVelocityEvent:
            // Any number but 0 makes the push mandatory, which decides whether the local player is
            // moved by it or the object only shimmies.
            return Consume(*event.As<ApplyVelocityEvent>(), event.eventID != 0);
        case UpdateEventType::StatisticsEvent:
            return gameManager.UpdateStatisticsFromEvent(*event.As<StatisticsEvent>());
        case UpdateEventType::InteractionCompleteEvent:
            return consume(event.As<InteractionCompleteEvent>());
        case UpdateEventType::PlayerKilledEvent:
            return consume(event.As<zandrel::PlayerKilledEvent>());
        case UpdateEventType::UpdateStatusEffectEvent:
            return consume(event.As<UpdateStatusEffectEvent>());
        case UpdateEventType::ChatEvent:
            return consume(event.As<ChatEvent>());
        case UpdateEventType::SetGameModeAndGameStateEvent:
            return consume(event.As<SetGameModeAndGameStateEvent>());
        case UpdateEventType::CreateObjectEvent:
            return consume(event.As<CreateObjectEvent>());
        case UpdateEventType::DeleteAbilityEvent:
            return gameManager.objectManager->DeleteBulletFromEvent(*event.As<DeleteAbilityEvent>(), false);
        case UpdateEventType::DeleteObjectEvent:
            return gameManager.objectManager->DeleteObjectFromEvent(*event.As<DeleteObjectEvent>());
        case UpdateEventType::LeaderBoardEvent:
            return consume(event.As<LeaderBoardEvent>());
        case UpdateEventType::TeamLeaderBoardEvent:
            return Shared().sharedLeaderBoardManager->ConsumeTeamLeaderBoardUpdate(*event.As<TeamLeaderBoardEvent>());
        case UpdateEventType::WinConditionTimerEvent:
            return consume(event.As<WinConditionTimerEvent>());
        case UpdateEventType::SetMapPoisonExtentsEvent:
            return consume(event.As<SetMapPoisonExtentsEvent>());
        case UpdateEventType::InventoryUpdateEvent:
            return consume(event.As<InventoryUpdateEvent>());
        case UpdateEventType::ChangePlayerStateEvent:
            return consume(event.As<ChangePlayerStateEvent>());
        case UpdateEventType::SharedPlayerDataEvent:
            return consume(event.As<SharedPlayerDataEvent>());
        case UpdateEventType::PlayerJoinEvent: {
            const auto& join = *event.As<PlayerJoinEvent>();
            return gameManager.OnPlayerConnection(join.serverObjectID, join.name, true);
        }
        case UpdateEventType::PlayerLeaveEvent: {
            const auto& leave = *event.As<PlayerLeaveEvent>();
            return gameManager.OnPlayerConnection(leave.serverObjectID, leave.name, false);
        }
        case UpdateEventType::MeasureTimeEvent:
            return consume(event.As<MeasureTimeEvent>());
        case UpdateEventType::DisconnectPlayerEvent:
            return gameManager.gameServerManager->LeaveRoomAndDisconnect(
                event.As<DisconnectPlayerEvent>()->disconnectReason);
        default:
            break;  // for those who listen to `EventApplied`
    }
}

// With the flag set, ConsumeEvents stops after this event, and those behind it stay
// unacknowledged. For the ending screen the flag stays false, so the rest of the update goes on in
// order.
void ClientNetworkManager::Consume(const SetGameModeAndGameStateEvent& event) {
    gameManager.StartModeChange(event);
    // What follows belongs to a world that is not there yet; the server sends it again.
    stopProcessingUpdateEvents = event.networkGameState != NetworkGameState::ENDING_SCREEN;
}

void ClientNetworkManager::Consume(const CreateObjectEvent& event) {
    const ObjectType* known = gameManager.allGameObjectTypes.Find(event.serverObjectID);
    // Only an unknown ID creates something. The same type again is a harmless repeat, and another
    // type is logged while the object that is already here stays.
    if (!known) return gameManager.objectManager->CreateObjectFromEvent(event);
    if (*known == event.objectType) return;
    Log().Error("ConsumeCreateObjectEvent found a discrepancy! We have a {0} and server has a {1} with ID {2}",
                static_cast<int>(*known), static_cast<int>(event.objectType), event.serverObjectID);
}

// Each event ends in at most one kind of show: chain lightning, a spawn effect or an attack
// animation. Paying for the local player's finished cast comes before all of them, since the
// branches below return early.
void ClientNetworkManager::Consume(const UseAbilityEvent& event) {
    const GameData& data = *Shared().gameData;
    VisualEffectManager& effects = *gameManager.visualEffectManager;
    const bool isOwn = gameManager.IsLocalPlayerID(event.serverObjectID);
    // What takes time to cast is paid when it is done, and only the server knows when. Here a stun may still last.
    if (isOwn && event.action == AbilityAction::END) {
        SharedAbilityHandler& abilities = gameManager.localPlayer->Abilities();
        // The ability may have left the inventory during the cast; then there is nothing to pay
        // for.
        if (abilities.DoesHaveAbility(event.abilityType, 0)) abilities.PayAndSpendUse(event.abilityType);
    }
    if (event.abilityType == AbilityType::CHAIN_LIGHTNING) {
        return gameManager.polishManager->CreateChainLightningEffect(event);
    }
    // The local player sees a spawn effect only for abilities that show it to their user.
    // Otherwise its event falls through to the attack branch, where PlayAttackAnimation returns at
    // once for the local player.
    if (VisualEffectManager::HasSpawnEffect(event.abilityType) && gameManager.localPlayer &&
        (!isOwn || VisualEffectManager::ShowSpawnEffectForSelf(event.abilityType))) {
        return effects.SpawnEffectForAbility(event);
    }
    const bool attacks = data.IsBulletAbility(event.abilityType) || data.IsMeleeAbility(event.abilityType);
    // Other actions of an attack, such as END, start no animation.
    if (attacks && event.action == AbilityAction::USE) PlayAttackAnimation(event);
}

void ClientNetworkManager::PlayAttackAnimation(const UseAbilityEvent& event) {
    ClientPhysicsComponent* user = gameManager.GetPhysicsComponentByServerID(event.serverObjectID);
    // Shows the attacks of others only, and needs a local player to show them to.
    if (!user || !gameManager.localPlayer || gameManager.IsLocalPlayerID(event.serverObjectID)) return;
    // An attack gives away somebody hidden by the lighting, so the graphics are told before
    // anything is played.
    if (user->isObscuredByLighting && user->graphicsHandler) user->graphicsHandler->NotifyOfVisibilityCausingEvent();
    gameManager.audioManager->PlayAbilitySound(event);
    // Only the direction matters to the animations: from (2, 3) to (5, 7) the difference is (3,
    // 4), which becomes (0.6, 0.8).
    const Vector2 direction =
        Vector2{event.xDestination - event.xStartPosition, event.yDestination - event.yStartPosition}.Normalized();
    // The user is one of three things, tried in this order: a player, found by ID, then a creature
    // or a building, found by the component on its object. Melee hit effects are spawned for
    // players alone.
    if (PlayerHandler* player = gameManager.GetPlayer(event.serverObjectID)) {
        player->PlayAttackAnimation(direction, event.abilityType);
        if (Shared().gameData->IsMeleeAbility(event.abilityType)) {
            gameManager.polishManager->SpawnMeleeHitEffects(*player, event);
        }
    } else if (auto* creature = user->object.Find<ClientAIHandler>()) {
        creature->PlayAttackAnimation(direction, event.abilityType);
    } else if (auto* building = user->object.Find<BuildableBehavior>()) {
        building->PlayAttackAnimation(direction);
    }
}

void ClientNetworkManager::Consume(const ApplyVelocityEvent& event, bool mandatory) {
    // A mandatory push on the local player is only copied into the list of pushes still to be
    // applied, and no shimmy is set here. Pushes on others, and those without a number on the
    // local player, change just the look of the object.
    if (mandatory && gameManager.IsLocalPlayerID(event.serverObjectID)) {
        gameManager.unappliedVelocityEvents.push_back(event);
        return;
    }
    if (auto* const* handler = gameManager.clientNetworkPositionHandlers.Find(event.serverObjectID)) {
        (*handler)->SetShimmyEffect(PolishManager::SHIMMY_LENGTH,
                                    Vector2{event.xVelocity, event.yVelocity}.Normalized());
    }
}

void ClientNetworkManager::Consume(const LeaderBoardEvent& event) {
    // With the switch off the whole event is ignored: neither the scores change nor does a signal
    // go out.
    if (!gameManager.clientDebugManager->leaderBoardUpdatesEnabled) return;
    // The shared scoreboard gets the teams through this function, because they are kept by the
    // client's metagame manager.
    Shared().sharedLeaderBoardManager->ConsumeLeaderBoardUpdate(
        event, Shared().ShouldScoresBePlayerRankOnDeath(),
        [this](std::uint16_t playerID) { return gameManager.metagameManager->GetTeamIDForPlayer(playerID); });
    LeaderboardUpdatedEvent.Raise(event.numPlayers);
    // What follows is for modes in which a score is the rank at death, and only while the match is
    // being played.
    if (!Shared().ShouldScoresBePlayerRankOnDeath() || Shared().currentGameState != NetworkGameState::PLAYING) return;
    if (event.numPlayers == 2) gameManager.polishManager->ShowTwoRemainIfNecessary();
    // Taken after the update has been consumed, so the scores are already the new ones.
    const auto scores = Shared().sharedLeaderBoardManager->GetSortedScores();
    // One player left is not enough: the best entry must also hold rank 1. With one player left
    // and a first score of 3, no winner is shown.
    const bool hasWinner = event.numPlayers == 1 && !scores.empty() && scores.front().score == 1;
    if (hasWinner) gameManager.polishManager->ShowWinnerIfNecessary();
}

void ClientNetworkManager::Consume(const InteractionCompleteEvent& event) {
    PlayerHandler* player = gameManager.GetPlayer(event.serverObjectID);
    // The local player is left out, so its own collect animation does not start from here.
    if (player && player != gameManager.localPlayer) player->PlayCollectAnimation(ObjectType::UNINITIALIZED);
    ClientPhysicsComponent* target = gameManager.GetPhysicsComponentByServerID(event.interactedObjectID);
    if (!target) return;
    if (auto* building = target->object.Find<BuildableBehavior>()) {
        // The building is told whether it was the local player who finished; for a bot or an
        // unknown ID this is false.
        building->OnInteractionComplete(event.serverObjectID, player && player == gameManager.localPlayer);
    } else if (const auto* drinker = gameManager.GetPhysicsComponentByServerID(event.serverObjectID);
               drinker && (drinker->objectType == ObjectType::REAPER || drinker->objectType == ObjectType::WRAITH)) {
        gameManager.polishManager->CreateLifeDrainEffect(drinker->transform.Position().Flat(),
                                                         target->transform.Position().Flat());
    }
    // The part below is for portals, and moves whoever used one, not the portal.
    if (target->objectType != ObjectType::PORTAL) return;
    if (auto* const* handler = gameManager.clientNetworkPositionHandlers.Find(event.serverObjectID)) {
        (*handler)->SetTeleportedByServerUpdate();
        // The states of an update are read after its events, so the position in this update has
        // not reached the handler yet.
        gameManager.audioManager->PlaySound(SoundType::PORTAL_ACTIVATED, (*handler)->LastServerPosition());
    }
}

void ClientNetworkManager::Consume(const ChatEvent& event) {
    const bool isCommand = event.freeChatMessage.starts_with("/");
    // Only text from sender 0 becomes an admin text. "Hello" from 0 is raised, while "/x" from 0
    // or "Hello" from a player is not; all of them still go out through EventApplied.
    if (event.serverObjectID == 0 && !event.freeChatMessage.empty() && !isCommand) {
        ShowAdminTextEvent.Raise(event.freeChatMessage);
    }
}

// The type needs its namespace here, since the signal of the same name in the class hides it.
void ClientNetworkManager::Consume(const zandrel::PlayerKilledEvent& event) {
    // The victim is checked first, so a local player who is its own killer is noted as such and
    // gains no kill.
    if (gameManager.IsLocalPlayerID(event.serverObjectID)) {
        gameManager.localPlayer->lastKillerID = event.killerObjectID;
    } else if (gameManager.IsLocalPlayerID(event.killerObjectID)) {
        ++gameManager.localPlayer->numKills;
    }
    PlayerKilledEvent.Raise(event.serverObjectID, event.killerObjectID, event.weaponAbilityType);
}

void ClientNetworkManager::Consume(const WinConditionTimerEvent& event) {
    // Player 0 stands for nobody holding the win condition: the end of the countdown goes back to
    // 0, and the signal is raised with 0 so that listeners learn of it too.
    gameManager.countdownTimerEnd = event.playerID != 0 ? event.endTime : 0;
    WinConditionTimerUpdatedEvent.Raise(event.playerID);
}

void ClientNetworkManager::Consume(const SetMapPoisonExtentsEvent& event) {
    // Without a poison manager there is nothing that could take in the extents, and the event is
    // dropped.
    if (!Shared().mapPoisonManager) return;
    Shared().mapPoisonManager->ConsumeServerToClientMapPoisonExtents(event);
}

void ClientNetworkManager::Consume(const InventoryUpdateEvent& event) {
    if (!gameManager.localPlayer) return;
    ClientObjectNetworkHandler& own = gameManager.localPlayer->NetworkHandler();
    SharedAbilityHandler& numbers = *own.sharedAbilityHandler;
    std::vector<AbilityType> gained;
    for (const AbilityInformation& held : event.inventoryAbilities) {
        // Must be found before the new list replaces the old one, or nothing would look new.
        // Holding A and receiving A and B gives B.
        if (!numbers.DoesHaveAbility(held.abilityType, 0)) gained.push_back(held.abilityType);
    }
    numbers.SetCurrentAbilities(event.inventoryAbilities);
    // As on the server, also for the ability from home, which comes anew with each life.
    for (const AbilityType ability : gained) {
        // Both the rules of the mode and the ability itself must ask for a cooldown at the start.
        // Abilities held before keep out of this loop, so a repeated inventory does not start
        // their cooldown again.
        if (Shared().ShouldAbilityUnlockTriggerCooldown() && Shared().gameData->HasInitialCooldown(ability)) {
            numbers.SetCurrentCooldownForAbility(ability);
        }
    }
    // Comes after the new list is set, as it has to see what is no longer held. The signal follows
    // last, so its listeners find the finished state.
    gameManager.localPlayer->CancelWhatIsGone();
    UpdateStateFromInventoryEvent.Raise(event.inventoryAbilities, own.objectType);
}

void ClientNetworkManager::Consume(const ChangePlayerStateEvent& event) {
    // Counted for every ID, even one without a player handler here.
    gameManager.objectManager->UpdateSpectatorCount(event.serverObjectID, event.state);
    PlayerHandler* player = gameManager.GetPlayer(event.serverObjectID);
    if (!player) return;
    // Has to be read before the event is consumed, which may overwrite it; the checks for a
    // respawn and for another choice of start depend on it.
    const PlayerState before = player->sharedPlayerComponent->playerState;
    player->ConsumeChangePlayerStateEvent(event);
    // The screens and the signal below concern the local player alone, and only while a match is
    // played or waited for.
    if (player != gameManager.localPlayer || !Shared().IsPlayingOrWaiting()) return;

    // Asks the state the player has now, after the event, whereas the branches below look at the
    // state in the event.
    if (player->sharedPlayerComponent->IsAliveOrSpawnOrRespawn()) {
        const bool waits = Shared().currentGameState == NetworkGameState::WAITING_FOR_PLAYERS;
        const UIState wanted = waits ? UIState::WAITING_AREA : UIState::PLAYING;
        // Avoids entering the same screen again when one living state follows another, as from
        // spawning to alive.
        if (gameManager.uiManager->uiState != wanted) gameManager.uiManager->ChangeUIState(wanted);
        // Only the step from waiting to respawning resets the player, so the first spawn of a
        // match does not. The argument is true where abilities are lost on death.
        if (before == PlayerState::WAITING_RESPAWN && event.state == PlayerState::RESPAWNING) {
            player->ResetStateForContinuedPlay(!Shared().ShouldKeepAbilitiesOnDeath());
        }
    } else if (event.state == PlayerState::FOLLOW_PLAYER || event.state == PlayerState::SPECTATING) {
        player->SetFollowMode(event.state);
    } else if (event.state == PlayerState::CHOOSING_SPAWN) {
        // The first event of this kind only sets the flag. A second one while the player is still
        // choosing meets both conditions, and the minimap moves to the new choice.
        const bool isAnotherChoice = before == event.state && receivedFirstUpdateSpawnEventAfterModeChange;
        if (isAnotherChoice) gameManager.minimapManager->LocalPlayerSpawnChanged(event);
        receivedFirstUpdateSpawnEventAfterModeChange = true;
    }
    LocalPlayerStateChangedEvent.Raise(player->sharedPlayerComponent->playerState);
}

void ClientNetworkManager::Consume(const SharedPlayerDataEvent& event) {
    // Stored even if the player is not here yet, so the data isn't lost when the object comes
    // later than the event.
    gameManager.metagameManager->SetSharedPlayerData(event.serverObjectID, event);
    PlayerHandler* player = gameManager.GetPlayer(event.serverObjectID);
    if (!player) return;
    player->ShowPlayerData(event);
    ClientObjectNetworkHandler& numbers = player->NetworkHandler();
    // Bots have no account that would tell theirs, and the same one again would heal.
    const bool isNewLevel = !Shared().IsAIPlayerId(event.serverObjectID, true) && numbers.metaLevel != event.metaLevel;
    if (isNewLevel) numbers.SetMetaLevel(event.metaLevel);
    // The event carries the points spent on the ability, not its level, so the level is worked out
    // from the rules of the game data.
    const int level = Shared().gameData->GetLevelFromSpentUpgradePoints(event.spentUpgradePointsForAbility);
    // The handler can be without abilities; the local player's signal below is raised all the
    // same.
    if (auto& abilities = numbers.sharedAbilityHandler) {
        abilities->SetMetaLevelForAbility(event.selectedAbility, level);
    }
    if (player == gameManager.localPlayer) SelectedAbilityMetaLevelChangedEvent.Raise(event.selectedAbility, level);
}

void ClientNetworkManager::Consume(const UpdateStatusEffectEvent& event) {
    // Only a warning: the loop below then has nothing to go through.
    if (event.objectsAffected.empty()) {
        Log().Warn("GameManager ConsumeUpdateStatusEffectEvent got empty objectsAffected list");
    }
    for (const int id : event.objectsAffected) {
        ClientPhysicsComponent* target = gameManager.GetPhysicsComponentByServerID(id);
        // An affected object that is not known here is skipped quietly, and the others still get
        // the effect.
        if (!target) continue;
        ClientObjectNetworkHandler* handler = target->clientObjectNetworkHandler;
        if (!handler || !handler->sharedAbilityHandler) {
            Log().Error("ClientNetworkManager.ConsumeUpdateStatusEffectEvent targetID {0}, objectType {1}: {2} is null",
                        id, NameOf(target->objectType),
                        handler ? "sharedAbilityHandler" : "clientObjectNetworkHandler");
            continue;
        }
        // The effect has to be in the list before the handler is told that the list has changed.
        handler->sharedAbilityHandler->AddStatusEffect(event.statusEffect);
        handler->HandleStatusEffectsChanged();
    }
}

void ClientNetworkManager::Consume(const MeasureTimeEvent& event) {
    PlayerHandler* own = gameManager.localPlayer;
    if (!own) return;
    // Sender 0 marks a measurement begun by the server: the event goes back to it by way of the
    // unacknowledged list, so it is kept until confirmed. One that bears the local player's ID is
    // its own measurement coming back, and goes to the shared manager. Any other sender is
    // ignored.
    if (event.senderObjectID == 0) {
        own->serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(event);
    } else if (gameManager.IsLocalPlayerID(event.senderObjectID)) {
        Shared().sharedMeasureTimeManager->ReceiveEvent(0, event);
    }
}

}  // namespace zandrel
