#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/metagame/CharacterLoadout.h"
#include "client/metagame/KeyInventory.h"
#include "client/metagame/RewardInboxItem.h"
#include "client/metagame/UserEventData.h"
#include "client/metagame/UserQuestGroupData.h"
#include "core/OrderedMap.h"
#include "core/Signal.h"
#include "protocol/events/SharedPlayerDataEvent.h"
#include "rules/players/InventoryItem.h"
#include "schema/Messages.h"

namespace zandrel {

class DataWrapper;

/// What is known of one account alone. Each account begins with a new one, so a field that is added here needs no reset
/// of its own.
struct MetagameAccount {
    struct PlayerNameAndId {
        std::string name;
        std::string id;
    };
    std::vector<PlayerNameAndId> previousMatchPlayerNames;
    std::string previousMatchRoomID;  // of the last match with others, which may still be on

    int metaXP = 0;
    int metaLevel = 1;
    int totalMedals = 0;
    int maxTotalMedals = 0;
    int numRoundsPlayed = -1;
    std::string lastPlayer;  // the id of whom the last numbers were about
    int QueuedBattlePassKeys = 0;
    int QueuedMedals = 0;
    std::map<int, std::int64_t> metaLevelTimestamp;
    std::map<MetaID, int> characterMetaIDToMedals;
    std::string nextDefenseStageId;
    int nextDefenseStageIndex = 0;

    std::map<MetaID, int> currencyBalances;
    KeyInventory regularKeys{KeyType::REGULAR, 7'200'000, 10, 50, 100};
    KeyInventory victoryKeys{KeyType::VICTORY, 21'600'000, 1, 10, 10};
    KeyInventory bonusKeys{KeyType::BONUS, 14'400'000, 10, 50, 60};
    std::vector<InventoryItem> lastChestContents;

    std::optional<std::vector<InventoryItem>> metagameInventory;
    std::map<MetaID, std::set<int>> characterMetaIDToSkinsUnlocked;
    std::map<MetaID, int> characterMetaIDToSkinSelected;
    std::map<MetaID, CharacterLoadout> characterLoadouts;  // `UNINITIALIZED`: with every guardian

    OrderedMap<std::string, UserEventData> userEventDatas;
    OrderedMap<std::string, UserQuestGroupData> userQuestGroupDatas;
    OrderedMap<std::string, int> QuestProgressDeltas;
    OrderedMap<MetaID, std::vector<std::string>> metaIdsToActiveQuestIds;
    OrderedMap<std::string, std::vector<std::string>> modesToActiveQuestIds;

    OrderedMap<std::string, RewardInboxItem> rewardInboxItems;
    bool receivedMobileReward = false;
    bool receivedRegistrationReward = false;
};

/// What the player has and has reached, as the backend tells it, and who takes part in the current match. Every screen
/// asks here and keeps no copy. Nothing is counted up here that the backend decides.
class MetagameManager final : public ClientManager, private MetagameAccount {
public:
    using ClientManager::ClientManager;

    /// Listens to the backend; what it has told already counts at once.
    void FollowBackend();
    /// Whoever was signed in has gone.
    void ResetMetaGameData();

    // --- Who takes part in the match --------------------------------------------------------------------------------

    void SetSharedPlayerData(int serverID, const SharedPlayerDataEvent& data);
    /// Who has left counts no more, but is still known by name.
    void RemoveSharedPlayerDataByServerObjectID(int serverID);
    void ClearSharedPlayerData();

    /// None for somebody of whom the server has not told yet.
    const SharedPlayerDataEvent* FindPlayer(int serverID) const;
    /// For whatever is no player, the name of its kind; "?" for somebody unknown.
    std::string GetPlayerNameFromServerObjectID(int serverID) const;
    /// Whom they play, each once.
    std::set<ObjectType> GetGuardiansInMatch() const;
    /// `UNINITIALIZED` for somebody unknown.
    ObjectType GetObjectTypeForPlayer(int serverID) const;
    /// The own player's is known before the server tells of it.
    int GetSkinIDForPlayer(int serverID) const;
    std::uint16_t GetTeamIDForPlayer(int serverID) const;
    /// Empty for bots, for who is not signed in, and for somebody unknown.
    std::string GetUserIdForPlayer(int serverID) const;
    /// Empty for who belongs to none.
    std::string GetTeamNameForPlayer(int serverID) const;
    /// `UNINITIALIZED` for the usual one.
    MetaID GetSelectedTombstoneForPlayer(int serverID) const;

    using MetagameAccount::PlayerNameAndId;
    /// People with an account from the last match with others, for who wants to report one of them.
    const std::vector<PlayerNameAndId>& GetRecentlyMetPlayerNameList() const { return previousMatchPlayerNames; }
    void ForgetRecentlyMetPlayers() { previousMatchPlayerNames.clear(); }
    using MetagameAccount::previousMatchRoomID;

    int GetNumberOfPlayers() const { return static_cast<int>(namesOfPlayersInMatch.Size()); }
    struct Members {
        int humanCount = 0;
        int aiCount = 0;
    };
    Members GetNumberOfPlayersInTeam(std::uint16_t teamID) const;
    int GetNumberOfHumanPlayers(bool smartAIsAreBots) const;

    OrderedMap<int, std::string> namesOfPlayersInMatch;

    // --- Level and medals -------------------------------------------------------------------------------------------

    int GetMetaXP() const { return metaXP; }
    int GetMetaLevel() const { return metaLevel; }
    int GetTotalMedals() const { return totalMedals; }
    int MaxTotalMedals() const { return maxTotalMedals; }
    /// -1 until the account has been read.
    int NumRoundsPlayed() const { return numRoundsPlayed; }
    /// ms since 1970; 0 for a level that was not reached.
    std::int64_t GetMetaLevelTimestamp(int level) const;
    int GetMedalsForCharacterObjectType(ObjectType character) const;

    void SetPlayerMetaInformation(int xp, int level, int medals, int mostMedals);
    void AddMedalsForCharacterObjectType(ObjectType character, int medalsAdded);
    void OnPlayerMatchResultReceived() { numRoundsPlayed = numRoundsPlayed < 1 ? 1 : numRoundsPlayed + 1; }

    /// Gains that no screen has shown yet; who shows them takes them off.
    using MetagameAccount::QueuedBattlePassKeys;
    using MetagameAccount::QueuedMedals;

    /// What a place in the rankings is worth: only among all guardians together, and in the period that runs. None
    /// beyond the last prize.
    const std::map<std::string, int>* CalcRewardForRank(ObjectType character, const std::string& period,
                                                        int rank) const;
    /// Whether it is the first place with its prize, or the first without one.
    bool IsRankTopInRewardTier(ObjectType character, const std::string& period, int rank) const;

    Signal<> PlayerMetaInformationChangedEvent;
    Signal<> MetaLevelChanged;
    Signal<> MedalsChangedEvent;

    const std::string& GetNextDefenseStageId() const { return nextDefenseStageId; }
    int GetNextDefenseStageIndex() const { return nextDefenseStageIndex; }
    void SetDefenseInformation(const std::string& nextStageId, int nextStageIndex);
    Signal<> NextDefenseStageChangedEvent;

    // --- Coins, gems, scrolls and keys ------------------------------------------------------------------------------

    /// What can be spent: bought gems count as gems, keys are those of the chests.
    int GetCurrencyBalance(MetaID currency) const;
    /// As the backend keeps it.
    int GetRawCurrencyValue(MetaID currency) const;
    /// `source` names what changed it, such as an offer; the id of a season stands for the keys of that season.
    void SetCurrencyBalance(MetaID currency, int value, const std::string& source);
    /// What is short for an offer; none when the player can pay.
    std::optional<MetaID> FindShortCurrency(const ::Shop::ShopItemData& offer) const;
    /// Looks that were bought or claimed count at once; all else comes from the backend.
    void CreditTradeItems(const std::vector<MetaID>& items);
    /// What an offer costs; no look can be given for it.
    void DebitTradeItems(const std::vector<MetaID>& items) const;

    KeyInventory& GetKeyInventory(KeyType type);
    /// Fills the pool with what is due by now.
    void UpdateKeyTimerLocally(KeyInventory& keys);
    int GetClaimableBonusKeys();
    struct KeyNumbers {
        int earnedChestKeys = 0;
        int unearnedChestKeys = 0;
        int grantedUnearnedChestKeys = 0;
        int earnedVictoryKeys = 0;
        int unearnedVictoryKeys = 0;
        int grantedUnearnedVictoryKeys = 0;
        std::int64_t lastChestKeyGrantTime = 0;
        std::int64_t lastVictoryKeyGrantTime = 0;
        std::int64_t lastBonusKeyGrantTime = 0;  // 0: as it was
    };
    void UpdateChestsAndKeyData(const KeyNumbers& numbers);

    Signal<> CurrencyChangedEvent;
    Signal<const KeyInventory&> KeysChangedEvent;

    // --- Answers of the backend, whole accounts and single purchases alike ------------------------------------------

    void OnAccountDetailsReceived(const DataWrapper& document);
    /// Keys, the chest that was opened last, and the inbox. Analytics hear of keys that have a `source`, such as an
    /// offer.
    void ParseCurrencyAndChestData(const DataWrapper& reply, const std::string& source = "");
    /// The whole collection. An answer without one changes nothing.
    void ParseMetaGameInventory(const DataWrapper& reply);
    void ParseUserEventDatas(const DataWrapper& reply);
    /// The same from the answer to a purchase, which may have been for a season, and opens its quests.
    void TakeBoughtEvents(const DataWrapper& reply);
    static std::vector<InventoryItem> GetInventoryListFromData(const std::vector<DataWrapper>& elements);

    using MetagameAccount::lastChestContents;

    // --- The collection ---------------------------------------------------------------------------------------------

    bool IsInventoryLoaded() const { return metagameInventory.has_value(); }
    /// None for what the player lacks.
    const InventoryItem* GetInventoryItem(MetaID item) const;
    bool IsOwned(MetaID item) const { return GetInventoryItem(item) != nullptr; }
    const std::vector<InventoryItem>& GetMetagameInventory() const;
    void SortInventoryByName();
    void UpdateInventoryItem(const InventoryItem& item);

    struct UpgradePoints {
        int currentLevel = 1;
        int unspentPoints = 0;
        int pointsForNextLevel = 0;
    };
    /// Level 1 without points for what the player lacks.
    UpgradePoints GetMetaUpgradePointInformationForMetaID(MetaID item) const;
    int GetMetaLevelForMetaID(MetaID item) const { return GetMetaUpgradePointInformationForMetaID(item).currentLevel; }
    int GetMetaLevelForAbilityType(AbilityType ability) const;
    int GetMetaLevelForObjectType(ObjectType type) const;
    int GetTotalUpgradePointsForMetaID(MetaID item) const;
    bool IsMetaIDAtOrUpgradeableToMaxLevel(MetaID item) const;

    bool IsSkinUnlockedForCharacter(MetaID character, int skinID) const;
    void UnlockSkin(MetaID character, int skinID);
    int GetSkinSelectedForCharacter(ObjectType character) const;
    void SetSkinSelectedForCharacter(MetaID character, int skinID, bool saveRemotely);

    Signal<> InventoryChangedEvent;                     // all of it
    Signal<MetaID> MetaItemUnlocked;                    // the player has it from now on
    Signal<const InventoryItem&> InventoryItemUpdated;  // also for what is new

    // --- Emotes, marks and tombstones -------------------------------------------------------------------------------

    static constexpr std::size_t LOADOUT_SLOTS = 4;

    /// Empty places are filled with what the player has, which stays there from then on.
    EquippedEmotes GetEquippedEmotes(MetaID character);
    /// A guardian's marks and the player's own share its places.
    EquippedMarks GetEquippedMarks(MetaID character);
    MetaID GetEquippedTombstone(MetaID character) const;
    void SaveEquippedEmotes(MetaID character, const CharacterLoadout::Items& playerEmotes,
                            const CharacterLoadout::Items& characterEmotes);
    void SaveEquippedMarks(MetaID character, const CharacterLoadout::Items& characterMarks,
                           const std::optional<CharacterLoadout::Items>& playerMarks);
    void SaveEquippedTombstone(MetaID character, MetaID tombstone);

    /// `UNINITIALIZED` stands for what goes with every guardian.
    CharacterLoadout::Items GetUnlockedEmotes(MetaID character) const;
    CharacterLoadout::Items GetUnlockedMarks(MetaID character) const;
    CharacterLoadout::Items GetUnlockedTombstones(MetaID character) const;

    // Both change the list that they are given.

    static CharacterLoadout::Items& PadOrCutToLength(std::size_t length, CharacterLoadout::Items& items);
    /// With whatever else the player has, each once.
    static CharacterLoadout::Items& AutoEquipIntoEmptySlots(CharacterLoadout::Items& equipped,
                                                            const CharacterLoadout::Items& owned);

    Signal<const EquippedEmotes&> EquippedEmotesChanged;
    Signal<const EquippedMarks&> EquippedMarksChanged;

    // --- Seasons and the medal road ---------------------------------------------------------------------------------

    enum Track { FREE_TRACK = 0, PAID_TRACK = 1 };
    static constexpr const char* MEDAL_ROAD = "medalRoad";

    bool IsBattlePassEnabled() const;
    /// The season that runs, else the one before it, else none.
    const ::EventData::EventData* GetActiveBattlePassEvent();
    const ::EventData::EventData* GetPreviousBattlePassEvent();
    /// None for an event in which the player has no state. Ask anew each time: answers of the backend replace it.
    UserEventData* FindUserEventData(const std::string& eventID) { return userEventDatas.Find(eventID); }
    const UserEventData* FindUserEventData(const std::string& eventID) const { return userEventDatas.Find(eventID); }

    int GetCurrentProgressionValue(const ::EventData::EventData& event) const;
    bool IsEventPaidTrackUnlocked(const std::string& eventID) const;
    /// Of a step that has been reached.
    static bool IsNodeClaimable(const ::ProgressionEvents::ProgressionEventData& progression, int nodeIndex,
                                const UserEventData& state, int progressionValue, Track track);
    int GetClaimableCount(const std::string& eventID) const;
    static std::string NodeAndTrackToClaimID(const std::string& nodeID, Track track);
    /// The first step that is not reached; 0 when all are.
    int GetBattlePassCurrentNodeIndex();
    /// The first step that pays a guardian; -1 when none does.
    int GetBundleTierLimit(const ::EventData::EventData& event) const;
    /// The season that gives an item: the running one, else the latest that has begun. None when none does.
    const ::EventData::EventData* FindEventDataForUnlockingMetaID(MetaID item);
    const ::EventData::EventData* FindRequiredBattlePassDataToUnlock(MetaID item, int skinID);

    /// With the event's id.
    Signal<const std::string&> EventChanged;

    // --- Quests -----------------------------------------------------------------------------------------------------

    const OrderedMap<std::string, UserQuestGroupData>& UserQuestGroupDatas() const { return userQuestGroupDatas; }
    /// How far the last news moved each quest.
    using MetagameAccount::QuestProgressDeltas;
    /// Open quests that ask for a guardian, an ability, or a mode; none when there is none.
    const std::vector<std::string>* FindActiveQuests(MetaID item) const { return metaIdsToActiveQuestIds.Find(item); }
    const std::vector<std::string>* FindActiveQuests(const std::string& mode) const {
        return modesToActiveQuestIds.Find(mode);
    }
    /// None for a quest that the configuration lacks.
    const ::QuestData::QuestData* FindQuestData(const std::string& questID) const;
    /// It belongs to a season pass that the player has not bought; quests of the day to that of the present season.
    bool IsQuestGroupLocked(const std::string& groupID);
    /// All that the player has not looked at yet.
    std::vector<std::string> GetNewTagQuestIds() const;
    static int GetQuestGoalTargetCount(const ::QuestData::QuestData& quest, const QuestUserData& state);

    void ParseUserQuestDatas(const DataWrapper& document);
    void UpdateQuestGroupData(const std::string& groupID, const DataWrapper& group);
    void UpdateQuests(const std::map<std::string, std::string>& progressByQuest);
    void UpdateMetaIdsToActiveQuestIds();

    Signal<> QuestsChanged;

    // --- Rewards that wait ------------------------------------------------------------------------------------------

    void ParseRewardsInbox(const DataWrapper& reply);
    int CountUnclaimedRewardItems() const;
    /// The first that nobody has shown yet, which counts as shown from now on. None when there is none.
    RewardInboxItem* PopRewardItem();
    /// Those that the end of a match shows by itself, as long as nobody has shown them.
    std::vector<RewardInboxItem*> GetLevelAndRankUpRewards();
    /// It could not be taken: the next who asks gets it.
    void OfferRewardAgain(const std::string& rewardId);
    /// The player has seen it: its keys count, and the backend hears of it.
    void ClaimRewardItem(const RewardInboxItem& item);

    using MetagameAccount::receivedMobileReward;
    using MetagameAccount::receivedRegistrationReward;
    Signal<> RewardInboxSetEvent;

private:
    /// Reports somebody unknown.
    const SharedPlayerDataEvent* AskForPlayer(int serverID, const char* question) const;
    /// The same, but nobody misses a team where there are none.
    const SharedPlayerDataEvent* AskForTeammate(int serverID, const char* question) const;

    void ReadCharacters(const DataWrapper& document);
    void ReadProgress(const DataWrapper& document);
    void ReadUsage(const DataWrapper& document);
    void ReadLoadouts(const DataWrapper& document);
    void ReadKeys(const DataWrapper& reply, const std::string& source);
    void SetMetagameInventory(std::vector<InventoryItem> items);

    bool SetSeasonKeys(const std::string& eventID, int value);
    void RefreshActiveAndPreviousBattlePassEventData();

    void ReadQuestGroup(const std::string& groupID, const DataWrapper& group);
    bool IsQuestVisible(const std::string& questID, const std::string& gameMode) const;
    QuestUserData* FindAssignedQuest(const std::string& questID);
    void IndexQuest(const ::QuestData::QuestData& quest, const QuestUserData& state);

    const ::Configuration::Configuration& Content() const;
    std::int64_t Now() const;
    bool HasPrizes(ObjectType character, const std::string& period) const;

    OrderedMap<int, SharedPlayerDataEvent> playerIDToSharedPlayerDataEvent;

    const ::EventData::EventData* activeBattlePassEventData = nullptr;
    const ::EventData::EventData* previousBattlePassEventData = nullptr;
    // They are right from then until then, in ms since 1970.
    std::int64_t battlePassUpdateTime = 0;
    std::int64_t nextBattlePassUpdateTime = 0;

    std::vector<Subscription> backendNews;
};

}  // namespace zandrel
