#pragma once

#include <cstdint>
#include <limits>
#include <memory>
#include <set>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "core/LoggerBase.h"
#include "core/Ref.h"
#include "core/Routine.h"
#include "protocol/MovementLimitedFlags.h"
#include "protocol/events/AbilityInformation.h"
#include "protocol/events/StatisticValue.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "schema/Messages.h"
#include "simulation/players/MovingObjectComponent.h"

namespace zandrel {

class KessBody;
class ServerNetworkHandler;
class SharedPlayerComponent;
struct ChangePlayerStateEvent;
struct ChatEvent;
struct ClientUpdate;
struct ContinuePlayEvent;
struct DeleteObjectEvent;
struct EmoteEvent;
struct InteractWithObjectEvent;
struct InventoryUpdateEvent;
struct MovementStepResult;
struct PlayerCommandEvent;
struct PlayerMatchResult;
struct SetClientResolutionEvent;
struct SharedPlayerData;
struct SharedPlayerDataEvent;
struct StatisticsEvent;
class UpdateEvent;
struct UpgradeObjectEvent;
struct UseAbilityEvent;

/// How far a player's result has come on its way to the account service.
enum class PlayerMatchResultState : std::uint8_t {
    UNINITIALIZED,
    UNSENT,
    FIRST_SENT_WAITING_RESPONSE,
    RETRY_SEND,
    RETRYING_WAITING_RESPONSE,
    SUCCEEDED,
    FAILED,
};

/// The server's half of a player, human or bot: it consumes what the client sends, moves, uses abilities, dies and
/// comes back. Each concern has a source file of its own.
class PlayerComponent : public MovingObjectComponent {
public:
    static constexpr int FIXED_STEPS_AFTER_SEEN_TO_SEND_INFO = 20;
    static constexpr int MIN_RESPAWN_DISTANCE = 7;
    static constexpr int MAX_RESPAWN_DISTANCE = 11;
    static constexpr int MAX_PLAYER_COMMANDS_PER_UPDATE = 10;
    static constexpr float MAX_PLAYER_COMMAND_TIME_DIFFERENCE = 5.0F;
    static constexpr float MAX_PLAYER_COMMAND_LAG = 4.0F;
    static constexpr float MIN_TIME_BETWEEN_CHAT_MESSAGES = 1.0F;
    static constexpr bool REMOVE_OBJECTS_WHEN_DROPPING_ABILITIES = true;

    PlayerComponent();
    ~PlayerComponent() override;

    void OnSpawn() override;
    void OnDespawn() override;
    void FixedUpdate() override;
    void HalfSecondUpdate() override;
    void Awake() override;
    void OnSpawnOld() override;
    void ResetValues() override;
    void ResetValuesForContinuedPlay(ObjectType newObjectType) override;
    ObjectState GetObjectState() const override;
    void HandlePushOverTime(KessVec2 velocity, float time) override;

    // --- Entering the match ----------------------------------------------------------------------------------------

    void AfterSpawn(bool forceSpectateMode);
    void ChangePlayerGameStateAndMode(NetworkGameMode mode, NetworkGameState state, bool shouldResetAbilities,
                                      bool shouldResetPlayerCommandData, bool shouldResetTeam,
                                      PlayerState newPlayerState,
                                      const std::vector<StatisticValue>* newPlayerStats = nullptr);
    void SetPositionToInitialSpawnPosition();
    void CheckForSpawnUpdates(bool forceSpawn);
    bool FindClosestSpawnablePlace(KessVec2& center) const;
    void LandOnFreeGround(KessVec2& place) const;
    bool CanSpawnAt(KessVec2 position) const;
    static bool CanChangeSpawnPosition(KessVec2 /*target*/) { return true; }
    ChangePlayerStateEvent GetCurrentChangePlayerStateEvent() const;
    void SendChangePlayerStateEventToAllPlayers();
    void ConsumeChangePlayerStateEventFromPlayer(const ChangePlayerStateEvent& event);
    void StoreAnonymousOrUnconfirmedPlayerDetails(const std::string& chosenName, const std::string& id, int skin,
                                                  MetaID tombstone);
    void StorePlayerDetails(const SharedPlayerData& details);
    void ApplyLevelOverrides();
    SharedPlayerDataEvent GetCurrentSharedPlayerDataEvent() const;
    void SetDesiredAbility(AbilityType ability) { desiredAbilityType = ability; }
    void AddDesiredAbilityIfPossible();
    void AllocateGoldIfNecessary();
    void ResetPlayerCommandData();
    void ResetFollowPlayerID();
    void SetFollowPlayerID(int id) { followPlayerID = id; }

    /// The memory of objects that this player saw a moment ago.
    void SetJustSeenThing(KessBody& body);
    bool HasSeenThingRecently(KessBody& body) const;

    // --- What the client sends -------------------------------------------------------------------------------------

    void ConsumeClientUpdate(const ClientUpdate& update);
    void ProcessChatEvent(const ChatEvent& event);
    void ProcessEmoteEvent(const EmoteEvent& event);

    void ConsumePlayerCommand(const PlayerCommandEvent& command);
    MovementLimitedFlags GetAndResetMovementLimitedFlags();
    void StartDigging();
    void StopDigging();
    /// Nothing hurts a ghost.
    void EnterGhostForm() { SetGhostForm(true); }
    void ExitGhostForm() { SetGhostForm(false); }

    // --- Abilities and buildings -----------------------------------------------------------------------------------

    SharedAbilityHandler::UseAbilityReturnType SpendAndUseAbility(const UseAbilityEvent& event, bool freeAttack);
    /// Executes a use whose cost is settled; bots come in here.
    void ExecuteUseAbilityEvent(const UseAbilityEvent& event);
    bool AddAbilityIfPossible(AbilityType ability, int metaLevel, int usesRemaining);
    void DropAbilityIfAble(const AbilityInformation& ability);
    int RemoveAllOwnedObjectsOfType(ObjectType type);
    void ConsumePlayerUpgradeObject(const UpgradeObjectEvent& event);
    void RepairObjectIfNecessaryAndPossible(ZandrelObject& objectInteractedWith, ObjectNetworkHandler& handler);
    void HandleSuccessfulObjectBuild();
    void IncrementNumItemsBuilt();
    void RefreshNumBuilds();
    void DestroyOwnedObjectsOverLimitByType(ObjectType type);
    void SendInventoryUpdateEventIfNecessary();

    UseAbilityEvent MakeUseAbilityEventForDashAttack(KessVec2 lastDirection, AbilityType attackType) const;
    float CalcDashAttackDamage(AbilityType attackType, const ::AbilityEffectData::DashAttackData& data) const;
    void AddBodiesHitByDashAttack();
    void OnDashAttackDone(KessVec2 lastDirection);
    void AddBodiesTouchedByDashAttackForAI();
    void ClearBodiesHitByDashAttack();

    // --- Death and after -------------------------------------------------------------------------------------------

    void PlayerDied(std::uint16_t killerID, AbilityType killAbility, bool modifyLeaderboard);
    void DropAllLootAndAbilities();
    void IncrementNumKills(AbilityType killAbility);
    void RefreshNumKills();
    void StartDeathCoroutine();
    void StopDeathCoroutine();
    void RespawnNearTeammate();
    /// When the last of a team who lived has left.
    void EndMatchForThoseLeftBehind();
    KessVec2 FindPositionToRespawnNear(const PlayerComponent& playerToRespawnBeside);
    /// The player comes back as another character once its wait is over.
    bool MayPlay(ObjectType guardian) const;
    void ContinuePlay(const ContinuePlayEvent& event);
    void EnsureFollowLiveTeammateKillerOrValidPlayer();
    void EnsureTeammatesAreFollowingLivePlayer();
    void FollowNextPlayer(bool forward);
    /// In a match inside the client, where nobody else could be disturbed. Who lives is killed by that bot, or stays.
    void FollowNextBot(bool forward, bool evenAlive);
    void SetSpectatorMode();
    void EnterDemoMode();

    // --- The result ------------------------------------------------------------------------------------------------

    /// An empty record: what was done in the waiting area does not count.
    void BeginMatchResult();
    void SendPlayerMatchResultIfNeeded(bool forceSendIfUnsent);
    /// The host's answer: the JSON of the completed result, or the reason of the failure.
    void NotifyOfPlayerMatchResult(bool success, const std::string& content);
    void NotifyOfPlayerMatchResult(const PlayerMatchResult& result);
    PlayerMatchResultState GetPlayerMatchResultSentState() const { return sentPlayerMatchResultState; }

    /// About what a changed client does, or what holds in every step: once, or it would fill the log.
    template <class... Args>
    void WarnOnce(LogText<std::type_identity_t<Args>...> text, Args&&... args) {
        if (warnings.insert(fmt::string_view(text.format).data()).second) Log().Warn(text, std::forward<Args>(args)...);
    }

    // --- State -----------------------------------------------------------------------------------------------------

    /// The id of the player's object.
    int actorNumber = 0;
    /// Verified by the host; empty when nobody vouches for it.
    std::string userID;
    std::string nickName;
    std::string teamName;
    int clientSerializationVersion = 0;
    bool isServerAIPlayer = false;
    /// Somebody sees the match through this bot's eyes.
    bool isWatched = false;
    bool HasListener() const { return !isServerAIPlayer || isWatched; }
    AbilityType desiredAbilityType = AbilityType::UNINITIALIZED;

    /// Both are made once and kept for all lives of the component.
    std::unique_ptr<ServerNetworkHandler> serverNetworkHandler;
    std::unique_ptr<SharedPlayerComponent> sharedPlayerComponent;

    std::uint32_t lastConsumedCommandIndex = 0;
    float lastConsumedSimulationTime = 0;
    int lastKillerID = 0;
    int followPlayerID = 0;
    KessVec2 targetSpawnPosition;
    KessVec2 givenPlace;  // where the map let it start
    bool hasChosenAnotherSpawn = false;
    KessVec2 playerAABBViewExtents{14, 9};
    float respawnDuration = 0;
    int numKills = 0;
    int numItemsBuilt = 0;

private:
    /// A push that the player's client adds to its next commands, once it has heard of it.
    struct UnappliedPush {
        std::uint32_t eventID = 0;
        KessVec2 velocity;
        float secondsLeft = 0;
        int numCommandsSinceFirst = 0;
    };
    KessVec2 TakePushOf(const PlayerCommandEvent& command);

    bool CheckPlayerCommandIndex(const PlayerCommandEvent& command);
    bool CheckPlayerCommandTime(const PlayerCommandEvent& command);
    void ConsumeClientUpdateForActivePlayer(const ClientUpdate& update);
    void ConsumeClientUpdateForPlayersChoosingSpawn(const ClientUpdate& update);
    void ConsumeClientUpdateForDeadOrDemoPlayer(const ClientUpdate& update);
    enum class EventFate : std::uint8_t { TAKEN, NOT_ACKNOWLEDGED, LAST };
    template <class Consume>
    void ConsumeNewEvents(const ClientUpdate& update, const Consume& consume);
    /// False once the client has sent more than an honest one could.
    bool CountEvent();
    void SkipCommandsOf(const ClientUpdate& update);
    /// True when the event shows that a person is playing.
    bool ConsumeEvent(const UpdateEvent& event);
    bool ConsumeQuietEvent(const UpdateEvent& event);
    bool CanReach(KessVec2 start, AbilityType ability) const;
    StatisticType GetHeldStatistic(AbilityType ability) const;
    bool ConsumeUseAbilityEvent(const UseAbilityEvent& event);
    void SelectAbility(const StatisticsEvent& event);
    void RemoveOwnBuilding(const DeleteObjectEvent& event);
    void LeaveTeam();
    void InteractWith(const InteractWithObjectEvent& event);
    void ChangeView(const SetClientResolutionEvent& event);
    void RearrangeInventory(const InventoryUpdateEvent& event);
    bool MaySpeakNow(std::uint16_t claimedID);
    Routine DeathHandlerCoroutine();
    void ContinueAs(ObjectType character);
    void UpdateSeenThings();
    void MakeHandlers();
    void ApplyPush();
    void SetGhostForm(bool isGhost);
    void ShowDash(const MovementStepResult& step);
    void CreditKiller(std::uint16_t killerID, AbilityType killAbility);
    void AnnounceState(PlayerState state, float time);
    PlayerState EnterStateAfterDeath(std::uint16_t killerID);
    PlayerState EliminateTeam(std::uint16_t killerID, int numAlive);
    void EndMatchFor(const std::vector<PlayerComponent*>& team, int rank);
    void LoseScore();
    void DropGold(float held);
    void ScoreGold(float gold);
    void DropAbilitiesOnDeath();
    KessVec2 ChooseRespawnPosition(int numTeammatesAlive);
    int FindLiveTeammateToFollow() const;
    void LeavePlay(PlayerState state);

    void DropAsItem(const AbilityInformation& ability);
    AbilityType GetDashAttack() const;
    const ::AbilityEffectData::DashAttackData& GetDashAttackData() const;
    void StrikeInDash(KessVec2 direction, float range, float angle);
    bool WasStruckInDash(const KessBody& body) const;
    void RememberAsStruck(KessBody& body);
    struct Repair;

    bool IsMatchResultDue(bool forceSendIfUnsent);
    void FollowNextOf(const std::vector<int>& candidates, bool forward);
    void CompleteMatchResult(PlayerMatchResult& result);
    void SendAnswerToPlayer(const std::string& content);
    void WarnOfResult(const std::string& what, const std::string& detail);
    /// Tells the player's client how its result is getting on, by a chat text that is a command.
    void SendResultCommand(const char* command, const std::string& reason = {});

    static constexpr int MOST_SAVED_EVENTS = 600;
    int eventsLeft = MOST_SAVED_EVENTS;  // which the client may still send
    std::int64_t lastEventStep = 0;
    std::set<const char*> warnings;  // those that were given, by their texts
    int playerCommandsConsumedThisUpdate = 0;
    float lastPlayerCommandServerTime = 0;
    MovementLimitedFlags movementLimitedFlags = MovementLimitedFlags::None;
    bool ignorePlayerCommandIndexDifferenceNextUpdate = false;
    KessVec2 lastDirection;
    std::vector<UnappliedPush> unappliedPushes;
    std::uint32_t newestEventKnownToClient = 0;

    std::vector<Ref<KessBody>> kessBodiesHitByDashAttack;
    std::vector<KessBody*> dashAttackBodiesHitThisUpdate;
    std::unordered_map<const KessBody*, std::pair<Ref<KessBody>, std::int64_t>> frameWhenLastSeen;

    float timeLastChatMessageSent = -std::numeric_limits<float>::infinity();
    RoutineHandle deathCoroutine;
    KessVec2 placeOfDeath;
    int numHastyCommands = 0;
    ObjectType wishedCharacter = ObjectType::UNINITIALIZED;  // to come back as; none: the same
    PlayerMatchResultState sentPlayerMatchResultState = PlayerMatchResultState::UNSENT;
    std::vector<StatisticValue> persistedResources;
};

}  // namespace zandrel
