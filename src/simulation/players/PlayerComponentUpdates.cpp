// What a player's client sends. Nothing in it is believed: each event is tested before it has an effect.

#include <algorithm>
#include <cmath>

#include "core/LoggerBase.h"
#include "core/Names.h"
#include "protocol/ClientUpdate.h"
#include "protocol/events/ChangePlayerStateEvent.h"
#include "protocol/events/ChatEvent.h"
#include "protocol/events/ContinuePlayEvent.h"
#include "protocol/events/DeleteObjectEvent.h"
#include "protocol/events/EmoteEvent.h"
#include "protocol/events/FollowNextPlayerEvent.h"
#include "protocol/events/InteractWithObjectEvent.h"
#include "protocol/events/InventoryUpdateEvent.h"
#include "protocol/events/JoinCreateTeamEvent.h"
#include "protocol/events/LeaveTeamEvent.h"
#include "protocol/events/MeasureTimeEvent.h"
#include "protocol/events/PlayerCommandEvent.h"
#include "protocol/events/SetClientResolutionEvent.h"
#include "protocol/events/SetGameModeAndGameStateEvent.h"
#include "protocol/events/StatisticsEvent.h"
#include "protocol/events/TeamResponseEvent.h"
#include "protocol/events/UpgradeObjectEvent.h"
#include "protocol/events/UseAbilityEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedMeasureTimeManager.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"
#include "schema/Names.h"
#include "simulation/match/MatchRoom.h"
#include "simulation/match/ServerAdminCommandManager.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/objects/ServerResourceBuildableComponent.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/replication/ServerNetworkHandler.h"
#include "simulation/runtime/PhysicsComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

// Measured between the positions of player and object; a distance of exactly 2 is still near
// enough.
constexpr float INTERACTION_DISTANCE = 2;
/// A player's client is ahead of the server, and what it throws leaves it at arm's length.
constexpr float FARTHEST_START = 3;
constexpr int LONGEST_SCREEN_RATIO = 4;
constexpr float LARGEST_SHORT_SIDE = 4800;  // in pixels; larger screens are not made
// A fixed value for every player, so the size of the view does not change with how fast its
// character really is.
constexpr float MAX_PLAYER_SPEED_FOR_VIEW = 4;

// CanReach does not look at the destination, and for built objects not even at the start, so NaN
// and infinity have to be stopped here.
bool HasFinitePlaces(const UseAbilityEvent& event) {
    return std::isfinite(event.xStartPosition) && std::isfinite(event.yStartPosition) &&
           std::isfinite(event.xDestination) && std::isfinite(event.yDestination);
}

}  // namespace

// Sends an update down one of three ways: choosing a spawn, acting, or dead and watching. All
// three go through ConsumeNewEvents, which handles numbering and acknowledgement; they differ in
// which events have an effect and in whether commands are executed or skipped.
void PlayerComponent::ConsumeClientUpdate(const ClientUpdate& update) {
    if (!physicsComponent || !physicsComponent->body) return;  // on its way out of the match
    // What was sent before the client knew of its continued play belongs to the former character.
    // Its events are ignored, while its acknowledgement still counts.
    if (serverNetworkHandler->IsFromBeforeContinuedPlay(update.ackServerToClientEventIndex)) {
        serverNetworkHandler->AcknowledgeServerToClientUpdateEventsUpToIndex(update.ackServerToClientEventIndex);
        return;
    }
    if (sharedPlayerComponent->playerState == PlayerState::CHOOSING_SPAWN) {
        return ConsumeClientUpdateForPlayersChoosingSpawn(update);
    }
    // Until the client has acknowledged a change of state it is treated like a dead player, so
    // commands made for the old state are skipped instead of executed.
    const bool canAct = sharedPlayerComponent->DoesStateAllowMovement() &&
                        !serverNetworkHandler->IsAwaitingStateModeChangeAcknowledge() && Shared().IsPlayingOrWaiting();
    if (canAct) {
        ConsumeClientUpdateForActivePlayer(update);
    } else {
        ConsumeClientUpdateForDeadOrDemoPlayer(update);
    }
}

// One a step for the way, and two for whatever else a player can do with ten fingers.
bool PlayerComponent::CountEvent() {
    constexpr std::int64_t EVENTS_PER_STEP = 3;
    // The exchange stores the current step while handing out the old one, so further events within
    // the same step earn nothing more.
    const std::int64_t steps = Zandrel().fixedTimeSteps - std::exchange(lastEventStep, Zandrel().fixedTimeSteps);
    // From 0 left, two steps later there are 6: six events pass and the seventh is refused. The
    // product is computed in 64 bits before it is capped, so a long pause does not overflow it.
    eventsLeft = static_cast<int>(std::clamp<std::int64_t>(eventsLeft + steps * EVENTS_PER_STEP, 0, MOST_SAVED_EVENTS));
    return eventsLeft > 0 && eventsLeft-- > 0;
}

// Goes through the events in order, skips those already taken, and leaves the meaning of each one
// to the given function. Its answer decides what happens to the numbering: TAKEN acknowledges,
// NOT_ACKNOWLEDGED holds back, LAST ends everything.
template <class Consume>
void PlayerComponent::ConsumeNewEvents(const ClientUpdate& update, const Consume& consume) {
    // Moves along within the loop, so an event that appears twice in one update is also taken only
    // once.
    std::uint32_t lastTaken = serverNetworkHandler->lastAcknowledgedClientToServerIndex;
    // Zero stands for nothing to record and leaves the stored index untouched.
    std::uint32_t acknowledged = 0;
    for (const UpdateEvent& event : update.updateEvents) {
        if (!ServerNetworkHandler::IsNew(event.eventID, lastTaken)) continue;
        // Stops rather than skips: one index acknowledges everything up to it, so taking a later
        // event would lose the ones left out.
        if (!CountEvent()) break;  // the client sends the others again
        // A failing event counts as taken: the client would send it again for ever.
        acknowledged = lastTaken = event.eventID;
        // The value that remains when the function throws, which is how a failing event comes to
        // be acknowledged.
        EventFate fate = EventFate::TAKEN;
        try {
            fate = consume(event);
        } catch (const std::exception& error) {
            WarnOnce("PlayerComponent ConsumeClientUpdate Exception: {0}", error.what());
        }
        // Leaves without writing either index. The function has already done so itself, and by now
        // the numbering may belong to a new character.
        if (fate == EventFate::LAST) return;
        if (fate == EventFate::NOT_ACKNOWLEDGED) acknowledged = 0;
    }
    if (acknowledged != 0) serverNetworkHandler->lastAcknowledgedClientToServerIndex = acknowledged;
    // This is the other direction, from server to client, so it happens even when no event was new
    // or the allowance ran out.
    serverNetworkHandler->AcknowledgeServerToClientUpdateEventsUpToIndex(update.ackServerToClientEventIndex);
}

void PlayerComponent::ConsumeClientUpdateForActivePlayer(const ClientUpdate& update) {
    // Sets back what ConsumePlayerCommand counts, which makes its limit one per update of the
    // client.
    playerCommandsConsumedThisUpdate = 0;
    // Needed before the events, because TakePushOf uses it to decide which pushes a command may
    // carry. The maximum keeps an update that arrives late from taking knowledge back.
    newestEventKnownToClient = std::max(newestEventKnownToClient, update.ackServerToClientEventIndex);
    bool isActive = false;
    ConsumeNewEvents(update, [&](const UpdateEvent& event) {
        // The compound assignment evaluates its right side every time. Written with a
        // short-circuiting or, the events after the first active one would not be consumed.
        isActive |= ConsumeEvent(event);
        // An acting player has no use for this event, and ConsumeQuietEvent does nothing with it.
        // Holding back the acknowledgement lets the client send it again, when the player may be
        // dead and it has a meaning.
        return event.As<ContinuePlayEvent>() ? EventFate::NOT_ACKNOWLEDGED : EventFate::TAKEN;
    });
    // One event that shows activity is enough for the whole update; players run by the server do
    // not keep the room awake.
    if (isActive && !isServerAIPlayer) Zandrel().matchRoom->SetLastPlayerActiveTime();
}

// Uses up the commands of a player who cannot move without executing them. Otherwise their indices
// would still be new when it can act again, and old steps would be made then.
void PlayerComponent::SkipCommandsOf(const ClientUpdate& update) {
    const std::uint32_t lastIndex = SharedGameManager::GetLastCommandIndex(update);
    const float lastTime = SharedGameManager::GetLastSimulationTime(update);
    // A new character's client counts from 1 again.
    if (lastIndex != 0 && !ServerNetworkHandler::IsTooFarAhead(lastIndex, lastConsumedCommandIndex)) {
        lastConsumedCommandIndex = lastIndex;
    }
    // Assigned directly and not as a maximum, so the time may go back here, as the index may.
    if (lastTime != 0 && std::isfinite(lastTime)) lastConsumedSimulationTime = lastTime;
}

void PlayerComponent::ConsumeClientUpdateForPlayersChoosingSpawn(const ClientUpdate& update) {
    SkipCommandsOf(update);
    // Everything but these three kinds is acknowledged without effect, so the client does not keep
    // sending what has no meaning before the spawn.
    ConsumeNewEvents(update, [&](const UpdateEvent& event) {
        if (const auto* chat = event.As<ChatEvent>()) ProcessChatEvent(*chat);
        if (const auto* choice = event.As<ChangePlayerStateEvent>()) ConsumeChangePlayerStateEventFromPlayer(*choice);
        if (const auto* screen = event.As<SetClientResolutionEvent>()) ChangeView(*screen);
        return EventFate::TAKEN;
    });
}

void PlayerComponent::ConsumeClientUpdateForDeadOrDemoPlayer(const ClientUpdate& update) {
    SkipCommandsOf(update);
    // As with spawn choosing, what matches no branch is acknowledged and dropped. That includes
    // chat, which has no branch here.
    ConsumeNewEvents(update, [&](const UpdateEvent& event) {
        if (const auto* change = event.As<SetGameModeAndGameStateEvent>()) {
            if (Shared().isPrivateRoom)
                Zandrel().matchRoom->ProcessClientAdminSetGameModeAndGameStateEvent(*change, *this);
        } else if (const auto* follow = event.As<FollowNextPlayerEvent>()) {
            FollowNextPlayer(follow->direction != 0);
        } else if (const auto* screen = event.As<SetClientResolutionEvent>()) {
            ChangeView(*screen);
        } else if (const auto* wish = event.As<ContinuePlayEvent>()) {
            // The new character begins its own numbering, so nothing after this belongs to it.
            serverNetworkHandler->lastAcknowledgedClientToServerIndex = event.eventID;
            serverNetworkHandler->AcknowledgeServerToClientUpdateEventsUpToIndex(update.ackServerToClientEventIndex);
            // Comes after both acknowledgements, which still belong to the old numbering. LAST
            // then keeps ConsumeNewEvents from writing its own index over the new one.
            ContinuePlay(*wish);
            return EventFate::LAST;
        }
        return EventFate::TAKEN;
    });
}

// --- One event of a player who can act -----------------------------------------------------------------------------

bool PlayerComponent::ConsumeEvent(const UpdateEvent& event) {
    // The result says whether the event shows a person at play, and is not a sign of success; the
    // active path gathers it for the room.
    if (const auto* command = event.As<PlayerCommandEvent>()) {
        ConsumePlayerCommand(*command);
        return command->xDirection != 0 && command->yDirection != 0;
    }
    // A use that is turned down returns false and does not count as activity.
    if (const auto* use = event.As<UseAbilityEvent>()) return ConsumeUseAbilityEvent(*use);
    // The comma makes this true whatever became of the message, so even one that came too soon
    // counts as activity.
    if (const auto* chat = event.As<ChatEvent>()) return ProcessChatEvent(*chat), true;
    if (const auto* emote = event.As<EmoteEvent>()) return ProcessEmoteEvent(*emote), true;
    // An unknown event is logged and still acknowledged, so it does not come back with each
    // update.
    if (!ConsumeQuietEvent(event)) {
        WarnOnce("PlayerComponent ConsumeClientUpdate unknown event type: {0} event: {1}", NameOf(event.Type()),
                 event.ToString());
    }
    return false;
}

// The events that do not show whether a person is playing. False for an unknown one.
bool PlayerComponent::ConsumeQuietEvent(const UpdateEvent& event) {
    if (const auto* statistics = event.As<StatisticsEvent>()) {
        SelectAbility(*statistics);
    } else if (const auto* removal = event.As<DeleteObjectEvent>()) {
        RemoveOwnBuilding(*removal);
    } else if (const auto* interaction = event.As<InteractWithObjectEvent>()) {
        InteractWith(*interaction);
    } else if (event.As<JoinCreateTeamEvent>()) {
        Zandrel().serverTeamManager->AddPlayerToTeam(*this, true);
    } else if (event.As<LeaveTeamEvent>()) {
        LeaveTeam();
    } else if (const auto* change = event.As<SetGameModeAndGameStateEvent>()) {
        Zandrel().matchRoom->ProcessClientAdminSetGameModeAndGameStateEvent(*change, *this);
    } else if (const auto* screen = event.As<SetClientResolutionEvent>()) {
        ChangeView(*screen);
    } else if (const auto* inventory = event.As<InventoryUpdateEvent>()) {
        RearrangeInventory(*inventory);
    } else if (const auto* upgrade = event.As<UpgradeObjectEvent>()) {
        ConsumePlayerUpgradeObject(*upgrade);
    } else if (const auto* probe = event.As<MeasureTimeEvent>()) {
        // A probe with sender 0 goes to the shared time manager under this player's number; one
        // with any other sender is answered through the network handler.
        if (probe->senderObjectID == 0) {
            Shared().sharedMeasureTimeManager->ReceiveEvent(static_cast<std::uint16_t>(actorNumber), *probe);
        } else {
            serverNetworkHandler->AnswerProbe(*probe);
        }
    } else {
        // These only mean something to players who cannot act.
        return event.As<ContinuePlayEvent>() || event.As<ChangePlayerStateEvent>();
    }
    return true;
}

// Walls stop what is thrown or struck, too. Only what is built may stand behind one; it has a limit of its own.
bool PlayerComponent::CanReach(KessVec2 start, AbilityType ability) const {
    if (Data().IsBuiltObjectType(Data().GetSpawnedObjectTypeFromAbility(ability))) return true;
    // The place that the server knows is the measure, not one that the client reports.
    const KessVec2 own = physicsComponent->GetPosition();
    // The order spares the search for walls when the start is too far off anyway. A distance of
    // exactly 3 still passes.
    return KessVec2::Distance(own, start) <= FARTHEST_START && Shared().kessamarManager->IsWayFree(own, start);
}

/// The statistic that runs while the player holds what this use lets go.
StatisticType PlayerComponent::GetHeldStatistic(AbilityType ability) const {
    // These are not charge abilities themselves, yet they let a charge go, so they must be tied to
    // the same statistic.
    const bool endsShortCharge = ability == Data().ramChargeFallbackAbility ||
                                 (ability == AbilityType::HOOKSHOT_MELEE && Data().hookIsAChargedShot);
    if (Data().IsChargeAbility(ability) || endsShortCharge) return StatisticType::CHARGING;
    // UNINITIALIZED tells ConsumeUseAbilityEvent that the use releases nothing and has to be paid
    // in full.
    return Data().IsBlockAbility(ability) ? StatisticType::BLOCKING : StatisticType::UNINITIALIZED;
}

// Tests run from cheap to consequential: finite places, reach, possession, action, and last a
// running charge or block. Only then does SpendAndUseAbility run, so a refused use costs nothing.
bool PlayerComponent::ConsumeUseAbilityEvent(const UseAbilityEvent& sent) {
    const SharedAbilityHandler& numbers = *objectNetworkHandler->sharedAbilityHandler;
    if (!HasFinitePlaces(sent)) return false;
    UseAbilityEvent event = sent;
    // A start out of reach does not void the use; it goes ahead from the player's own place. The
    // copy exists for this correction, since the event as sent is constant.
    if (!CanReach({event.xStartPosition, event.yStartPosition}, event.abilityType)) {
        const KessVec2 own = physicsComponent->GetPosition();
        event.xStartPosition = own.x;
        event.yStartPosition = own.y;
    }
    if (!numbers.DoesHaveAbility(event.abilityType, 0)) {
        WarnOnce(
            "PlayerComponent player id: {0} of object type: {1} Trying to use an ability: {2} they don't have "
            "currentAbilities.Count is: {3}",
            actorNumber, NameOf(gameObject->objectType), NameOf(event.abilityType), numbers.currentAbilities.size());
        return false;
    }
    // The beginning of a charge is paid here, which is why the second argument is false.
    if (event.action == AbilityAction::CHARGE) return SpendAndUseAbility(event, false), true;
    if (event.action != AbilityAction::USE) {
        WarnOnce(
            "PlayerComponent player id: {0} of object type: {1} trying to use ability action: {2} for ability type: "
            "{3}",
            actorNumber, NameOf(gameObject->objectType), NameOf(event.action), NameOf(event.abilityType));
        return false;
    }
    // The release of a charge or a block was paid when that began.
    const StatisticType held = GetHeldStatistic(event.abilityType);
    const bool isRelease = held != StatisticType::UNINITIALIZED;
    // Since a release is not paid again, it needs a running charge or block. Without this test a
    // client could send the release alone and use the ability for nothing: a statistic of 0 is
    // refused, 1 passes.
    if (isRelease && numbers.GetStatisticValueIfExists(held, 0) < 1) return false;
    SpendAndUseAbility(event, isRelease);
    return true;
}

// Of all statistics in the event only the selected ability is read, so a client cannot set its
// other numbers this way.
void PlayerComponent::SelectAbility(const StatisticsEvent& event) {
    const auto chosen = std::find_if(
        event.statistics.begin(), event.statistics.end(),
        [](const StatisticValue& statistic) { return statistic.statisticType == StatisticType::SELECTED_ABILITY; });
    // Besides an event without a selection this stops NaN, which would differ from every stored
    // value and be written each time.
    if (chosen == event.statistics.end() || !std::isfinite(chosen->value)) return;
    SharedAbilityHandler& numbers = *objectNetworkHandler->sharedAbilityHandler;
    if (numbers.GetStatisticValueIfExists(StatisticType::SELECTED_ABILITY, 0) != chosen->value) {
        numbers.SetStatisticValue(StatisticType::SELECTED_ABILITY, chosen->value);
    }
}

void PlayerComponent::RemoveOwnBuilding(const DeleteObjectEvent& event) {
    ZandrelObject* object = Zandrel().GetServerObject(event.serverObjectID);
    // An object already marked for deletion is left alone, so a repeated request does not remove
    // it a second time.
    if (!object || !object->networkHandler || object->markedForDeletion) return;
    // The owner has to be this very player; belonging to the same team is not enough. The type
    // test keeps other things that it owns from being deleted.
    if (object->networkHandler->ownerID != actorNumber || !Data().IsGameGridObjectType(object->objectType)) return;
    Zandrel().objectManager->RemoveObjectFromScene(*object);
}

// Who could leave would wound its former friends.
void PlayerComponent::LeaveTeam() {
    // Both parts are needed: before the match is PLAYING a player may leave even where teams are
    // fixed.
    const bool isBound = Shared().currentGameState == NetworkGameState::PLAYING && Shared().AreTeamsFixed();
    if (!isBound) return Zandrel().serverTeamManager->RemovePlayerFromTeam(*this, true);
    // A bound player stays in its team but still gets an answer.
    serverNetworkHandler->AddServerToClientUpdateEventToUnacknowledgedList(
        TeamResponseEvent{TeamResponse::UNINITIALIZED});
}

void PlayerComponent::InteractWith(const InteractWithObjectEvent& event) {
    ZandrelObject* object = Zandrel().GetServerObject(event.serverObjectID);
    if (!object) return;
    if (KessVec2::Distance(gameObject->transform.position, object->transform.position) > INTERACTION_DISTANCE) return;
    // INTERACT is used before the kind of object is looked at, so near an object that can be
    // neither gathered nor repaired the use still counts. Too great a distance is tested earlier
    // and costs nothing.
    const auto result =
        objectNetworkHandler->sharedAbilityHandler->UseAbilityIfPossible(AbilityType::INTERACT, true, false);
    if (result != SharedAbilityHandler::UseAbilityReturnType::SUCCESS || !object->networkHandler) return;

    // A resource ends the matter here; the repair below is for objects without this component.
    if (auto* resource = object->GetComponent<ServerResourceBuildableComponent>()) return resource->GatherFor(*this);
    const PhysicsComponent* physics = object->networkHandler->physicsComponent;
    if (physics && Data().IsRepairableObjectType(object->objectType) &&
        sharedPlayerComponent->IsObjectOwnedByPlayerOrTeam(*physics)) {
        RepairObjectIfNecessaryAndPossible(*object, *object->networkHandler);
    }
}

// A player sees what its screen shows, within reason.
void PlayerComponent::ChangeView(const SetClientResolutionEvent& event) {
    // A side of 0 would make the shorter side 0, and the shrink factor divides by it.
    if (event.width == 0 || event.height == 0) return;
    // Both limits work from the sizes as sent, so their order does not matter. A screen of 10000
    // by 1000 becomes 4000 by 1000.
    const int width = std::min<int>(event.width, event.height * LONGEST_SCREEN_RATIO);
    const int height = std::min<int>(event.height, event.width * LONGEST_SCREEN_RATIO);
    // Both sides shrink by the same factor, which keeps the shape: 9600 by 9600 gives 0.5 and
    // becomes 4800 by 4800. Smaller screens keep the factor 1 and are not enlarged.
    const float shrink = std::min(1.0F, LARGEST_SHORT_SIDE / static_cast<float>(std::min(width, height)));
    const auto pixels = [&](int side) { return static_cast<std::uint32_t>(static_cast<float>(side) * shrink); };
    const auto screen = SharedGameManager::CalculateScreenInformation(pixels(width), pixels(height), 0,
                                                                      MAX_PLAYER_SPEED_FOR_VIEW, event.platformType);
    playerAABBViewExtents = Zandrel().settings.offlineMode ? screen.queryExtent * 2 : screen.queryExtent;
}

// The client says what it keeps and in which order; levels and uses are the server's.
void PlayerComponent::RearrangeInventory(const InventoryUpdateEvent& event) {
    SharedAbilityHandler& numbers = *objectNetworkHandler->sharedAbilityHandler;
    // A copy, so the loops below do not depend on what dropping or cancelling does to the current
    // list.
    const std::vector<AbilityInformation> held = numbers.currentAbilities;
    // A list longer than what is held cannot be a mere rearrangement and is refused as a whole,
    // without an answer.
    if (event.inventoryAbilities.size() > held.size()) return;
    const auto findIn = [](const std::vector<AbilityInformation>& list, AbilityType ability) {
        return std::find_if(list.begin(), list.end(),
                            [&](const AbilityInformation& entry) { return entry.abilityType == ability; });
    };
    std::vector<AbilityInformation> kept;
    for (const AbilityInformation& wanted : event.inventoryAbilities) {
        const auto own = findIn(held, wanted.abilityType);
        // The server's own entry is kept, not the one sent, so levels and uses cannot be changed
        // from outside. With A, B and C held, a wish for C, C, A keeps C and A; the second C is
        // passed over, and B is dropped below.
        if (own != held.end() && findIn(kept, wanted.abilityType) == kept.end()) kept.push_back(*own);
    }
    for (const AbilityInformation& ability : held) {
        if (findIn(kept, ability.abilityType) != kept.end()) continue;
        DropAbilityIfAble(ability);
        // A cast of something that the player no longer holds must not be completed later.
        if (numbers.GetCastingAbility() == ability.abilityType) numbers.CancelCastingAbility();
    }
    // Has to come before the next line, which moves the list away. The client then gets the result
    // in the server's version, so both agree on order, levels and uses.
    numbers.SetCurrentAbilities(kept);
    serverNetworkHandler->AddServerToClientUpdateEventToUnacknowledgedList(InventoryUpdateEvent{std::move(kept)});
}

// --- Chat and emotes -----------------------------------------------------------------------------------------------

bool PlayerComponent::MaySpeakNow(std::uint16_t claimedID) {
    if (!Zandrel().GetServerObject(claimedID)) return false;
    // Exactly the minimum time is still too soon.
    if (!(Zandrel().serverTime - timeLastChatMessageSent > MIN_TIME_BETWEEN_CHAT_MESSAGES)) return false;
    // Set only when speech is allowed, so attempts that come too early do not prolong the wait.
    timeLastChatMessageSent = Zandrel().serverTime;
    return true;
}

void PlayerComponent::ProcessChatEvent(const ChatEvent& sent) {
    if (!MaySpeakNow(sent.serverObjectID)) return;
    ChatEvent event = sent;
    event.serverObjectID = gameObject->serverObjectID;  // nobody speaks as another
    // A message without free text goes only to players who have this one in view; free text takes
    // the logged way below.
    if (event.freeChatMessage.empty()) {
        Zandrel().networkManager->SendReliableEventToPlayersWithinViewOfPosition(event, gameObject->transform.position);
    } else if (event.freeChatMessage.front() == '/') {
        // A leading slash makes the text a command for everybody. From a player who is no admin it
        // is dropped silently and does not appear as chat, but it has already used up the time to
        // speak.
        if (!sharedPlayerComponent->sharedPlayerData.isAdmin) return;
        Zandrel().adminCommandManager->ProcessAdminCommand(actorNumber, event.freeChatMessage.substr(1));
    } else {
        Zandrel().EmitAndLogChatEvent(event);
    }
}

// Passes the same gate as chat, and the copy is there to carry the player's own ID instead of the
// one sent.
void PlayerComponent::ProcessEmoteEvent(const EmoteEvent& sent) {
    if (!MaySpeakNow(sent.serverObjectID)) return;
    EmoteEvent event = sent;
    event.serverObjectID = gameObject->serverObjectID;
    Zandrel().networkManager->SendReliableEventToPlayersWithinViewOfPosition(event, gameObject->transform.position);
}

}  // namespace zandrel
