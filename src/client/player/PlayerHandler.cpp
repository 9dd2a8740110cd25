// A player's life, from the first state that the server tells to the last.

#include "client/player/PlayerHandler.h"

#include <algorithm>
#include <utility>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/Haptics.h"
#include "client/arena/ClientCameraManager.h"
#include "client/arena/ClientLightingManager.h"
#include "client/connection/ServerNetworkHandler.h"
#include "client/effects/PolishManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/objects/AnimationHandler.h"
#include "client/objects/AudioHandler.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/ObjectSounds.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/player/AutoAim.h"
#include "client/player/BuildPlacement.h"
#include "client/player/ClientAIHandler.h"
#include "client/player/PlayerNews.h"
#include "client/ui/UIManager.h"
#include "engine/scene/SceneObject.h"
#include "protocol/events/ChangePlayerStateEvent.h"
#include "protocol/events/ContinuePlayEvent.h"
#include "protocol/events/SharedPlayerDataEvent.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/GameData.h"
#include "rules/configuration/PhysicsMaskBits.h"
#include "rules/map/SharedLightingManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"
#include "rules/physics/KessBody.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

// Carries a player through its time in the scene and shows each change of state in graphics, sound
// and interface. OnSpawned clears what an earlier use of the object left, OnAddedToScene enters it
// in the maps of gameManager, and OnDespawned withdraws it again. In between, the state lives in
// sharedPlayerComponent->playerState, which server events, resets for a new round and OnDeath
// change. The same code serves the player at this client, others and offline dummies, so steps
// that touch the interface or shared queues mostly ask isLocalPlayer or isOfflineDummyPlayer
// first. Graphics, audio and animation handlers may be absent and are tested before use.
PlayerHandler::PlayerHandler()
    : sharedPlayerComponent(std::make_unique<SharedPlayerComponent>(Shared(), gameManager.GetLightingManager(), false)),
      autoAim(std::make_unique<AutoAim>(gameManager, *this)),
      buildPlacement(std::make_unique<BuildPlacement>(gameManager)) {}

PlayerHandler::~PlayerHandler() = default;

void PlayerHandler::OnCreated() {
    ClientMovingObjectHandler::OnCreated();
    // Looked up once on the same object and kept. Tell relies on it, so nothing may be sent before
    // this has run.
    serverNetworkHandler = object.Find<client::ServerNetworkHandler>();
}

void PlayerHandler::OnDestroyed() {
    // An ordinary despawn has already erased the entry, so the cleanup does not run a second time.
    // If another object has taken over the id, its entry is left alone too.
    if (gameManager.GetPlayer(ServerObjectID()) == this) OnDespawned();
}

// --- Answers --------------------------------------------------------------------------------------------------------

int PlayerHandler::ServerObjectID() const {
    // 0 stands for a player that has no network handler.
    return clientObjectNetworkHandler ? clientObjectNetworkHandler->serverObjectID : 0;
}

// The network handler and its abilities must exist here. Where they may be missing, the code below
// asks FindAbilities and tests the pointer.
SharedAbilityHandler& PlayerHandler::Abilities() const {
    return *clientObjectNetworkHandler->sharedAbilityHandler;
}

bool PlayerHandler::IsSpectator() const {
    return sharedPlayerComponent->IsSpectator();
}

bool PlayerHandler::IsAlive() const {
    return sharedPlayerComponent->playerState == PlayerState::ALIVE;
}

bool PlayerHandler::IsWatched() const {
    return gameManager.GetPlayerBeingWatched() == this;
}

bool PlayerHandler::IsPlayingWinAnimation() const {
    return animationHandler && animationHandler->IsPlayingWinAnimation();
}

// --- Coming and going -----------------------------------------------------------------------------------------------

void PlayerHandler::OnSpawned() {
    // Both flags are cleared before anything can set them: SetLocalPlayer does so further down,
    // AfterSpawn for a dummy.
    isLocalPlayer = isOfflineDummyPlayer = false;
    sharedPlayerComponent->SetServerObjectIDAndTeamID(ServerObjectID(), identity ? identity->teamID : 0);
    if (serverNetworkHandler) serverNetworkHandler->ResetState();
    lastGoldStatReceived = 0;
    lastMoveVector = {};
    abilityQueue.clear();
    tombstoneMetaID = MetaID::UNINITIALIZED;
    // The first player with a local identity takes the place, and it stays taken until
    // RemoveLocalPlayer empties it.
    if (!gameManager.localPlayer && identity && identity->IsLocalPlayer()) SetLocalPlayer();
    sharedPlayerComponent->SetRequiresLighting(IsWatched());
    ClientMovingObjectHandler::OnSpawned();
}

void PlayerHandler::SetLocalPlayer() {
    isLocalPlayer = true;
    gameManager.localPlayer = gameManager.playerBeingFollowed = this;
    sharedPlayerComponent->SetRequiresLighting(true);
    sharedPlayerComponent->sharedLightingManager->ResetState(gameManager.clientLightingManager->lightingEnabled);
}

void PlayerHandler::RemoveLocalPlayer() {
    isLocalPlayer = false;
    // The pointer is emptied only if it still leads here, so a late call cannot unseat a
    // successor.
    if (gameManager.localPlayer == this) gameManager.localPlayer = nullptr;
}

void PlayerHandler::OnAddedToScene() {
    gameManager.allPlayersObjectIds.Set(ServerObjectID(), this);
    AfterSpawn();
    // Player data that is already known is shown now; what comes later has to go through
    // ShowPlayerData by itself.
    if (const SharedPlayerDataEvent* data = gameManager.metagameManager->FindPlayer(ServerObjectID())) {
        ShowPlayerData(*data);
    }
}

void PlayerHandler::AfterSpawn() {
    ClientMovingObjectHandler::AfterSpawn();
    if (graphicsHandler) graphicsHandler->footPuffsEnabled = true;
    // Offline, id 1 is never a dummy, while id 2 is one unless IsAIPlayerId claims it for a bot.
    // Online nobody is.
    const int id = ServerObjectID();
    // Those who are there from the first update on come before the match has a state of its own.
    isOfflineDummyPlayer = gameManager.offlineMode && id > 1 && !Shared().IsAIPlayerId(id, true);
    clientObjectNetworkHandler->SetStatsUpdating();
    if (!isOfflineDummyPlayer) return;
    Abilities().isAI = true;
    ResetDebugTarget();
}

// Takes over only what the event really holds. An empty user ID is not entered, since players
// without one would overwrite each other under the same key, and an uninitialized tombstone leaves
// the earlier choice standing.
void PlayerHandler::ShowPlayerData(const SharedPlayerDataEvent& data) {
    if (!data.userID.empty()) gameManager.allPlayersUserIds[data.userID] = this;
    if (graphicsHandler) graphicsHandler->SetSkin(gameManager.metagameManager->GetSkinIDForPlayer(ServerObjectID()));
    if (data.selectedTombstone != MetaID::UNINITIALIZED) tombstoneMetaID = data.selectedTombstone;
}

// Withdraws the pointers to this player that gameManager holds, so that none outlives its stay in
// the scene. The user map is searched by value because the user ID is not kept here, which also
// removes several entries for one player.
void PlayerHandler::OnDespawned() {
    trackedMovingObjects.Clear();
    autoAim->SetAutoAimTarget(nullptr);
    ForgetChoice();
    RemoveLocalPlayer();
    if (gameManager.playerBeingFollowed == this) gameManager.playerBeingFollowed = nullptr;
    const int id = ServerObjectID();
    if (gameManager.GetPlayer(id) == this) gameManager.allPlayersObjectIds.Erase(id);
    std::erase_if(gameManager.allPlayersUserIds, [this](const auto& entry) { return entry.second == this; });
}

void PlayerHandler::ResetStateForContinuedPlay(bool shouldResetAbilities) {
    ClientMovingObjectHandler::ResetStateForContinuedPlay(shouldResetAbilities);
    if (isLocalPlayer) CancelShotAndBuild();
    ForgetChoice();
    usingDashAbility = isQuickDashing = justStartedBlock = false;
    lastDeletedServerObjectID = lastKillerID = numKills = numItemsBuilt = 0;
    // Each tracked object is told before the list is cleared, because afterwards nothing here
    // leads to it any more.
    for (auto& [id, handler] : trackedMovingObjects)
        handler->SetOutOfView();
    trackedMovingObjects.Clear();
    if (graphicsHandler) {
        graphicsHandler->ResetState();
        // Set after ResetState, so that the reset cannot leave the puffs switched off.
        graphicsHandler->footPuffsEnabled = true;
    }
    if (audioHandler) audioHandler->StopLoopingSound();
    if (clientPhysicsComponent && clientPhysicsComponent->body) {
        clientPhysicsComponent->body->SetLinearVelocity({});
    }
    // This queue belongs to the local player alone; the reset of somebody else must not empty it.
    if (isLocalPlayer) gameManager.unappliedVelocityEvents.clear();
    clientNetworkPositionHandler->ResetStateForContinuedPlay();
    clientObjectNetworkHandler->ResetStateForContinuedPlay(shouldResetAbilities);

    // Whoever comes into view lives: nobody tells it again.
    sharedPlayerComponent->ResetState();
    // A state that still counts as alive, spawning or respawning after the reset is kept, and any
    // other becomes ALIVE. ChangeGameStateAndMode then puts its own mode over it.
    sharedPlayerComponent->ChangeGameModeAndState(
        sharedPlayerComponent->IsAliveOrSpawnOrRespawn() ? sharedPlayerComponent->playerState : PlayerState::ALIVE);
    // This happens whatever shouldResetAbilities says: even a player who keeps the abilities
    // starts with fresh mana, no cooldowns and no status effects.
    if (SharedAbilityHandler* abilities = FindAbilities()) {
        abilities->ResetStatisticValue(StatisticType::MANA);
        abilities->ResetCooldowns();
        abilities->ClearStatusEffects();
    }
    if (isOfflineDummyPlayer) ResetDebugTarget();
}

// --- States ---------------------------------------------------------------------------------------------------------

void PlayerHandler::ChangeGameStateAndMode(NetworkGameMode /*mode*/, NetworkGameState /*state*/) {
    if (IsSpectator()) return;
    // The reset has to come first, since it ends by setting a state and would overwrite the spawn
    // mode chosen below.
    ResetStateForContinuedPlay(true);
    if (Shared().ShouldChooseSpawn()) {
        sharedPlayerComponent->SetChoosingSpawnMode();
    } else {
        sharedPlayerComponent->SetSpawningMode();
        // The server's word of it will come too late to change anything.
        if (isLocalPlayer && Shared().TeamsScoreGoalDamage()) ShowInstruction();
    }
}

void PlayerHandler::ConsumeChangePlayerStateEvent(const ChangePlayerStateEvent& event) {
    // Read before the shared component takes the event, which may overwrite it. Without the old
    // value a repeated state could not be told from a change.
    const PlayerState before = sharedPlayerComponent->playerState;
    sharedPlayerComponent->ConsumeChangePlayerStateEvent(event);
    // A repeated state still reaches the shared component but shows nothing, so bubble, arrival
    // effect and instruction come once per change.
    if (event.state == before) return;
    if (event.state == PlayerState::ALIVE) {
        if (graphicsHandler) graphicsHandler->SetBubbleVisibility(false, false);
    } else if (event.state == PlayerState::SPAWNING || event.state == PlayerState::RESPAWNING) {
        if (graphicsHandler) graphicsHandler->SetBubbleVisibility(true, Type() == ObjectType::ROCK_THROWER);
        Start(ShowArrival());
        // A respawn has the bubble and the arrival effect as well, but the instruction is only for
        // the first spawn.
        if (isLocalPlayer && event.state == PlayerState::SPAWNING) ShowInstruction();
    }
}

/// By the next frame the player stands in the new place.
Routine PlayerHandler::ShowArrival() const {
    co_await NextUpdate();
    gameManager.polishManager->SpawnSpawningEffect(Position());
}

void PlayerHandler::ShowInstruction() const {
    const SharedGameManager& rules = Shared();
    const auto show = [this](const char* title, const char* subtitle, bool isShort) {
        gameManager.playerNews->InstructionShown.Raise(title, subtitle, isShort);
    };
    // The first rule that holds decides, so the order matters: a mode that ranks by death and also
    // counts carried gold shows only the text about being the last alive.
    if (rules.ShouldScoresBePlayerRankOnDeath()) {
        show("Generic/Fight", "InGame/Instructions/BeTheLastAlive", true);
    } else if (rules.ShouldScoresBeGoldCarried()) {
        show("InGame/Instructions/CollectGold", "InGame/Instructions/HaveTheMostGold", true);
    } else if (rules.TeamsScoreGoalDamage()) {
        show("InGame/Instructions/DestroyTeamGoalTitle", "InGame/Instructions/DestroyTeamGoalSubtitle", false);
    } else {
        show("Generic/Fight", "", true);
    }
}

// Writes the state directly, without the bubble or arrival effect of a server event. Unlike
// SetDemoMode it does not ask whether the player is local before it changes the interface, so the
// caller must choose the right one.
void PlayerHandler::SetFollowMode(PlayerState state) {
    sharedPlayerComponent->playerState = state;
    if (!Shared().IsWaitingGame()) gameManager.uiManager->ChangeUIState(UIState::DEATH);
    if (graphicsHandler) graphicsHandler->DisableGraphics();
}

void PlayerHandler::SetDemoMode() {
    sharedPlayerComponent->playerState = PlayerState::DEMO_MODE;
    if (graphicsHandler) graphicsHandler->DisableGraphics();
    if (isLocalPlayer) gameManager.uiManager->ChangeUIState(UIState::DEMO_MODE);
}

void PlayerHandler::OnDeath() {
    if (graphicsHandler) {
        graphicsHandler->DisableBerserkEffect();
        graphicsHandler->EnablePoisonEffect(0);
    }
    if (audioHandler) audioHandler->StopLoopingSound();
    // The lasting effects above end in any case. What follows happens once per life, because the
    // state becomes DEAD below and a second call stops here.
    if (!IsAlive()) return;
    gameManager.polishManager->SpawnDeathEffect(Position(), tombstoneMetaID, true, identity && identity->IsFriendly());
    sharedPlayerComponent->playerState = PlayerState::DEAD;
    if (graphicsHandler) graphicsHandler->DisableGraphics();
    EndDash();
    // Nobody presses the button for a dummy, so it asks at once to go on with the type it had.
    if (isOfflineDummyPlayer) OnContinueButton(Type());
    if (!isLocalPlayer) return;
    CancelShotAndBuild();
    gameManager.unappliedVelocityEvents.clear();
    gameManager.cameraManager->Shake(0.1F, 0.5F);
    if (!Shared().IsWaitingGame()) gameManager.uiManager->ChangeUIState(UIState::DEATH);
    Vibrate(Haptic::HEAVY);
}

// The interface changes without waiting for an answer, while playerState stays as it is until an
// event from the server changes it. A dummy leaves the interface alone, which belongs to the
// person playing.
void PlayerHandler::OnContinueButton(ObjectType desiredPlayerType) {
    if (!isOfflineDummyPlayer) gameManager.uiManager->ChangeUIState(UIState::PLAYING);
    Tell(ContinuePlayEvent{.objectType = desiredPlayerType});
}

// --- What one sees of it --------------------------------------------------------------------------------------------

void PlayerHandler::HandleStatisticsChanged() {
    ClientMovingObjectHandler::HandleStatisticsChanged();
    const SharedAbilityHandler* abilities = FindAbilities();
    if (!abilities) return;
    if (isLocalPlayer) ShowOwnStatistics();
    // Keeps the last charge above zero until GetAndResetChargeTime fetches it. With updates of
    // 0.4, 0.9 and 0 it holds 0.9, although the statistic itself is already back at 0.
    if (const float charge = Statistic(StatisticType::CHARGING); charge > 0) lastChargeTime = charge;
    // Set at every update and not only at the start, so the flag is also taken back when the ghost
    // form or, below, the digging ends.
    if (Type() == ObjectType::REAPER) SetBulletPassThrough(Statistic(StatisticType::GHOST_FORM) == 1);
    if (Type() == ObjectType::DIGGER) SetBulletPassThrough(Statistic(StatisticType::DIGGING) > 0);
    if (!graphicsHandler) return;
    const bool isDisguised = Statistic(StatisticType::DISGUISE_TIME_REMAINING) > 0;
    const bool isResting = Statistic(StatisticType::HEAL_COOLDOWN) <= 0.5F;
    // With 60 of 100 health, a cooldown of 0.5 lets the effect begin and 0.6 does not. Full health
    // or a disguise keeps it off.
    if (isResting && !isDisguised && Statistic(StatisticType::HEALTH) < StartHealth()) {
        graphicsHandler->EnableHealingEffectIfDesired();
    }
    if (abilities->HasStatistic(StatisticType::CHARGING)) {
        graphicsHandler->SetCharging(Statistic(StatisticType::CHARGING));
    }
    RefreshSpecialGraphicsIfNecessary();
}

void PlayerHandler::ShowOwnStatistics() {
    const float gold = Statistic(StatisticType::GOLD);
    // The exchange stores the new gold and returns the old. Going from 30 to 45 compares 30 with
    // 45 and reports the score; a second update with 45 reports nothing. The cast drops fractions,
    // and both id and gold have to fit into 16 bits.
    if (std::exchange(lastGoldStatReceived, gold) != gold) {
        Shared().sharedLeaderBoardManager->SetScore(static_cast<std::uint16_t>(ServerObjectID()),
                                                    static_cast<std::uint16_t>(gold));
        gameManager.playerNews->ScoreChanged.Raise();
    }
    // Guards the division while the start health is not known. The news is a share, so 30 of 120
    // gives 0.25, and it is raised even when nothing has changed.
    if (StartHealth() > 0)
        gameManager.playerNews->HealthChanged.Raise(Statistic(StatisticType::HEALTH) / StartHealth());
}

void PlayerHandler::RefreshSpecialGraphicsIfNecessary() {
    const SharedAbilityHandler* abilities = FindAbilities();
    if (!abilities || !abilities->HasStatistic(StatisticType::SPECIAL_ATTACK_CHARGE)) return;
    // A full charge is enough for every type but the hookshot, whose hook must also have cooled
    // down. Full charge with 2 seconds left on the hook still counts as not ready.
    const bool isReady =
        abilities->IsStatisticAtMax(StatisticType::SPECIAL_ATTACK_CHARGE) &&
        (Type() != ObjectType::HOOKSHOT || abilities->GetCurrentCooldownForAbility(AbilityType::BULLET_HOOK) <= 0);
    if (animationHandler) animationHandler->SetSpecialAttackVisible(isReady);
    if (graphicsHandler) graphicsHandler->SetSpecialAttackVisible(isReady);
}

void PlayerHandler::SetBulletPassThrough(bool passes) {
    if (clientPhysicsComponent) clientPhysicsComponent->SetFlag(PhysicsMaskBits::BULLET_PASS_THROUGH, passes);
}

void PlayerHandler::PlayWinAnimation() {
    commandVelocity = {};
    if (animationHandler) animationHandler->ChangeAnimationState(AnimationState::WIN, false, false);
    gameManager.audioManager->PlaySound(object_sounds::OF[Type()].win, Position());
}

void PlayerHandler::PlayAbilitySound(AbilityType ability) const {
    if (!isOfflineDummyPlayer) gameManager.audioManager->PlayAbilitySound(ability, Position());
}

void PlayerHandler::PlayErrorSound() const {
    gameManager.audioManager->PlaySound(SoundType::ERROR, Position());
}

// Null unties the falcon from the animation; the skin step is then skipped. Otherwise the falcon
// gets the skin of its owner, looked up by the owner's id.
void PlayerHandler::SetFalconAI(ClientAIHandler* falcon) {
    if (animationHandler) animationHandler->SetFalconAI(falcon);
    GraphicsHandler* graphics = falcon ? falcon->object.Find<GraphicsHandler>() : nullptr;
    if (graphics) graphics->SetSkin(gameManager.metagameManager->GetSkinIDForPlayer(ServerObjectID()));
}

void PlayerHandler::Vibrate(Haptic strength) const {
    // The namespace is needed: inside the class the plain name would find this method and not the
    // free function.
    if (isLocalPlayer) zandrel::Vibrate(gameManager, strength);
}

void PlayerHandler::Tell(const UpdateEvent& event) const {
    serverNetworkHandler->AddClientToServerUpdateEventToUnacknowledgedList(event);
}

}  // namespace zandrel
