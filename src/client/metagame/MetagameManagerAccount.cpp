/*
 * Keeps the signed-in account in step with the backend. FollowBackend subscribes to its signals: a
 * full account document goes through OnAccountDetailsReceived, which hands it to one reader per
 * subject, while single changes go straight to the matching update. The readers write fields
 * inherited from MetagameAccount, and signals tell screens to ask again. When the player leaves,
 * ResetMetaGameData replaces those fields as a whole. The reward inbox has its own cycle: items
 * are parsed, popped for showing, claimed, and offered again if the claim fails.
 */
#include <algorithm>
#include <charconv>
#include <utility>

#include "EventData.pb.h"

#include "accounts/DataWrapper.h"
#include "accounts/DrovanBackendService.h"
#include "accounts/ServerResponseHandler.h"
#include "accounts/UserStateManager.h"
#include "client/app/GameManager.h"
#include "client/metagame/MetagameManager.h"
#include "core/LoggerBase.h"
#include "core/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

// Meant to be called once: each call adds another set of subscriptions to backendNews, and a
// second set would handle the same change twice.
void MetagameManager::FollowBackend() {
    DrovanBackendService& backend = *gameManager.backendService;
    ServerResponseHandler& changes = *gameManager.serverResponseHandler;
    const auto listen = [this](auto& signal, auto listener) { backendNews.push_back(signal.Subscribe(listener)); };

    // Before anything is heard of the next account.
    listen(backend.PlayerLeft, [this] {
        ResetMetaGameData();
        gameManager.userStateManager->Forget();
    });
    listen(backend.onAccountDetailsReceived,
           [this](const DataWrapper& document) { OnAccountDetailsReceived(document); });
    listen(changes.CurrencyChanged, [this](MetaID currency, int value, const std::string& source) {
        SetCurrencyBalance(currency, value, source);
    });
    listen(changes.ItemScrollsChanged, [this](MetaID item, int spent, int unspent) {
        UpdateInventoryItem(
            {.metaID = item, .unspent = static_cast<float>(unspent), .spent = static_cast<float>(spent)});
    });
    listen(changes.MetaLevelReached, [this](int level, std::int64_t moment) { metaLevelTimestamp[level] = moment; });
    listen(changes.QuestsChanged, [this](const ServerResponseHandler::Texts& quests) { UpdateQuests(quests); });
    // A document that came before the subscription will not be announced again, so it is read here
    // directly. One without keys means that nothing has come yet.
    if (!backend.accountDetailsScriptData.GetKeys().empty()) OnAccountDetailsReceived(backend.accountDetailsScriptData);
}

void MetagameManager::OnAccountDetailsReceived(const DataWrapper& document) {
    ReadCharacters(document);
    ParseCurrencyAndChestData(document);
    ParseMetaGameInventory(document);
    ParseUserEventDatas(document);
    ReadLoadouts(document);
    ParseUserQuestDatas(document);
    // Usage goes before progress, so whoever reacts to PlayerMetaInformationChangedEvent finds the
    // rounds played from the same document already in place.
    ReadUsage(document);
    ReadProgress(document);
}

void MetagameManager::ReadCharacters(const DataWrapper& document) {
    const auto characters = document.GetChildDataList("unlockedCharacters");
    // An empty list counts as a broken document, not as an account without guardians, so the
    // medals known before stay.
    if (characters.empty()) {
        Log().Error("MetagameManager GetCharacterMedalsFromScriptData unlockedCharacters is missing");
        return;
    }
    // Built aside and swapped in at the end, so a guardian that the document no longer lists drops
    // to 0 medals.
    std::map<MetaID, int> medals;
    for (const DataWrapper& character : characters) {
        const auto id = static_cast<MetaID>(character.GetNumber("metaID"));
        if (id == MetaID::UNINITIALIZED) continue;
        medals[id] = static_cast<int>(character.GetNumber("medals"));
        if (character.ContainsKey("skins")) {
            for (const std::int64_t skin : character.GetNumberList("skins").value_or(std::vector<std::int64_t>{}))
                UnlockSkin(id, static_cast<int>(skin));
        }
        // The choice has just come from the backend, so it is not saved back there.
        SetSkinSelectedForCharacter(id, static_cast<int>(character.GetNumberOrDefault("selectedSkin", 0)), false);
    }
    characterMetaIDToMedals = std::move(medals);
    MedalsChangedEvent.Raise();
}

void MetagameManager::ReadProgress(const DataWrapper& document) {
    const auto number = [&](const char* name) { return static_cast<int>(document.GetNumber(name)); };
    if (document.ContainsKey("metaLevelTimestamps")) {
        if (const auto moments = document.GetChildData("metaLevelTimestamps")) {
            for (const std::string& level : moments->GetKeys()) {
                // The keys are level numbers as text, such as "12"; one that does not parse is
                // skipped. Levels missing from the document keep their earlier moment.
                if (const auto parsed = ParseNumber<int>(level)) {
                    metaLevelTimestamp[*parsed] = moments->GetNumber(level);
                }
            }
        }
    }
    SetPlayerMetaInformation(number("metaXP"), number("metaLevel"), number("totalMedals"), number("maxTotalMedals"));
    const auto isSet = [&](const char* name) { return document.ContainsKey(name) && document.GetBoolean(name); };
    receivedMobileReward = isSet("receivedMobileReward");
    receivedRegistrationReward = isSet("receivedRegistrationReward");

    if (const auto defense = document.GetChildData("defenseMetaData")) {
        SetDefenseInformation(defense->GetStringOrDefault("nextStageId", "").value_or(""),
                              static_cast<int>(defense->GetNumberOrDefault("nextStageIdx", 0)));
    } else {
        Log().Warn("OnAccountDetailsReceived did not find defenseMetaData!");
    }
}

void MetagameManager::ReadUsage(const DataWrapper& document) {
    if (!document.ContainsKey("usageStats")) return;
    const auto usage = document.GetChildData("usageStats");
    const auto rounds =
        usage && usage->ContainsKey("roundsPlayed") ? usage->GetChildData("roundsPlayed") : std::nullopt;
    const auto total = rounds ? rounds->GetNumberOrDefault("TOTAL", 0) : 0;
    // OnPlayerMatchResultReceived also counts here and may be ahead of the document: with 12
    // counted and a TOTAL of 11, 12 stays. From the initial -1, a missing total gives 0.
    numRoundsPlayed = std::max(numRoundsPlayed, static_cast<int>(total));

    const auto match = document.ContainsKey("lastMatchData") ? document.GetChildData("lastMatchData") : std::nullopt;
    // Without a last match in the document, the people met so far stay listed; otherwise its list
    // replaces them.
    if (!match) return;
    previousMatchPlayerNames.clear();
    for (const DataWrapper& player : match->GetChildDataList("playerData")) {
        const std::string name = player.GetStringOrDefault("userName", "").value_or("");
        if (!name.empty()) previousMatchPlayerNames.push_back({name, player.GetStringOrDefault("id", "").value_or("")});
    }
}

void MetagameManager::SetPlayerMetaInformation(int xp, int level, int medals, int mostMedals) {
    metaXP = xp;
    // Listeners to MetaLevelChanged run in the middle of the update: XP and level are new, but the
    // medals are still the old ones.
    if (metaLevel != level) {
        metaLevel = level;
        MetaLevelChanged.Raise();
    }
    totalMedals = medals;
    const std::string player = gameManager.backendService->GetPlayerID();
    // The first numbers of a player only set the baseline; otherwise all medals from before would
    // be queued as a fresh gain. Later numbers queue the rise of the maximum: from 120 to 135 adds
    // 15, and no rise adds 0.
    if (player.empty() || lastPlayer != player) {
        lastPlayer = player;
        QueuedBattlePassKeys = 0;
        QueuedMedals = 0;
    } else {
        QueuedMedals += std::max(0, mostMedals - maxTotalMedals);
    }
    // Overwritten only now, because the gain above is measured against the old maximum.
    maxTotalMedals = mostMedals;
    PlayerMetaInformationChangedEvent.Raise();
}

void MetagameManager::ResetMetaGameData() {
    // Assigns just the MetagameAccount part; signals, subscriptions and the players of the match
    // belong to the manager and survive. With lastPlayer empty again, the next numbers start the
    // queues afresh.
    static_cast<MetagameAccount&>(*this) = {};
    metaLevel = 0;  // of nobody: whoever comes next begins with 1
    // Screens show nothing of it any more.
    for (Signal<>* changed :
         {&MetaLevelChanged, &MedalsChangedEvent, &PlayerMetaInformationChangedEvent, &NextDefenseStageChangedEvent,
          &CurrencyChangedEvent, &InventoryChangedEvent, &QuestsChanged, &RewardInboxSetEvent}) {
        changed->Raise();
    }
    for (const KeyInventory* keys : {&regularKeys, &victoryKeys, &bonusKeys})
        KeysChangedEvent.Raise(*keys);
    if (const auto* season = GetActiveBattlePassEvent()) EventChanged.Raise(season->id());
}

std::int64_t MetagameManager::GetMetaLevelTimestamp(int level) const {
    const auto moment = metaLevelTimestamp.find(level);
    return moment == metaLevelTimestamp.end() ? 0 : moment->second;
}

int MetagameManager::GetMedalsForCharacterObjectType(ObjectType character) const {
    const auto medals = characterMetaIDToMedals.find(Shared().configurationManager->GetMetaID(character));
    return medals == characterMetaIDToMedals.end() ? 0 : medals->second;
}

void MetagameManager::AddMedalsForCharacterObjectType(ObjectType character, int medalsAdded) {
    // A guardian without an entry gets one here, starting at 0.
    int& medals = characterMetaIDToMedals[Shared().configurationManager->GetMetaID(character)];
    medals = std::max(medals + medalsAdded, 0);  // it may have had fewer than the player lost
    MedalsChangedEvent.Raise();
}

void MetagameManager::SetDefenseInformation(const std::string& nextStageId, int nextStageIndex) {
    nextDefenseStageId = nextStageId;
    nextDefenseStageIndex = nextStageIndex;
    NextDefenseStageChangedEvent.Raise();
}

// --- Rewards that wait ----------------------------------------------------------------------------------------------

void MetagameManager::ParseRewardsInbox(const DataWrapper& reply) {
    if (reply.ContainsKey("rewardInbox")) {
        // All items are presumed taken, then those that the reply still lists are cleared again.
        // The others remain in the map, marked as taken, and the answer to a claim checks that
        // mark. A reply without an inbox leaves the items alone.
        for (auto& [id, item] : rewardInboxItems)
            item.isTaken = true;
        for (const DataWrapper& element : reply.GetChildDataList("rewardInbox")) {
            auto item = RewardInboxItem::Read(element, IsBattlePassEnabled());
            const std::string id = item.id;
            // A known item keeps its old record with its claiming mark, so a reward that is being
            // shown is not offered anew by the next reply.
            if (RewardInboxItem* known = rewardInboxItems.Find(id)) {
                known->isTaken = false;
            } else {
                rewardInboxItems.Set(id, std::move(item));
            }
        }
    }
    RewardInboxSetEvent.Raise();
}

int MetagameManager::CountUnclaimedRewardItems() const {
    int count = 0;
    for (const auto& [id, item] : rewardInboxItems)
        count += item.Waits() ? 1 : 0;
    return count;
}

RewardInboxItem* MetagameManager::PopRewardItem() {
    for (auto& [id, item] : rewardInboxItems) {
        if (!item.Waits()) continue;
        // Marks the item as handed out; OfferRewardAgain takes the mark off if showing or claiming
        // it fails.
        item.claiming = true;
        return &item;
    }
    return nullptr;
}

std::vector<RewardInboxItem*> MetagameManager::GetLevelAndRankUpRewards() {
    std::vector<RewardInboxItem*> rewards;
    for (auto& [id, item] : rewardInboxItems) {
        if (item.IsForLevelOrRank() && item.Waits()) rewards.push_back(&item);
    }
    return rewards;
}

void MetagameManager::OfferRewardAgain(const std::string& rewardId) {
    if (RewardInboxItem* reward = rewardInboxItems.Find(rewardId)) reward->claiming = false;
}

// Credits the keys before the backend has answered, so screens show them at once, and takes them
// back if the claim fails.
void MetagameManager::ClaimRewardItem(const RewardInboxItem& item) {
    regularKeys.earnedKeys += item.regularKeys;
    victoryKeys.earnedKeys += item.victoryKeys;
    KeysChangedEvent.Raise(regularKeys);
    KeysChangedEvent.Raise(victoryKeys);
    // The answer may come after the caller's item is gone, so the lambda holds its own copy,
    // together with the totals as they stand right after crediting.
    const auto answered = [this, item, regular = regularKeys.earnedKeys,
                           victory = victoryKeys.earnedKeys](const DataWrapper& reply) {
        // An item that the backend does not find cannot be claimed later either, so this error
        // does not bring it back.
        const bool isGone = DrovanBackendService::GetErrorMessage(reply) == "Backend/NotFound";
        const RewardInboxItem* known = rewardInboxItems.Find(item.id);
        // An item missing from the inbox may belong to an account that has since left; its keys
        // must not be taken from the next one.
        if (DrovanBackendService::IsSuccess(reply) || isGone || !known || known->isTaken) return;
        // The keys go back only if the total has not moved: 40 plus 10 claimed makes 50, and a
        // total still at 50 returns to 40. One that the backend has meanwhile set to 45 is left
        // alone.
        OfferRewardAgain(item.id);
        // Whatever has come from the backend since does not count them.
        if (regularKeys.earnedKeys == regular) regularKeys.earnedKeys -= item.regularKeys;
        if (victoryKeys.earnedKeys == victory) victoryKeys.earnedKeys -= item.victoryKeys;
        KeysChangedEvent.Raise(regularKeys);
        KeysChangedEvent.Raise(victoryKeys);
    };
    gameManager.backendService->ClaimInboxItem(item.id, answered);
}

}  // namespace zandrel
