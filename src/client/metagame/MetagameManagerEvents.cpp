/*
 * Works out which battle pass season runs, how far the player has come in it and which rewards
 * wait to be claimed. Event definitions come from the configuration and the player's part in them
 * from userEventDatas; the two are joined by event id. RefreshActiveAndPreviousBattlePassEventData
 * caches pointers to the running and the last ended season together with the time of the next
 * search, and the methods that use these pointers call it first. Times are in milliseconds.
 */
#include <algorithm>
#include <limits>
#include <span>

#include "ConfigData.pb.h"
#include "Configuration.pb.h"
#include "EventData.pb.h"
#include "ProgressionEvents.pb.h"

#include "accounts/DataWrapper.h"
#include "client/app/GameManager.h"
#include "client/app/TimeManager.h"
#include "client/metagame/MetagameManager.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

using Event = ::EventData::EventData;
using Progression = ::ProgressionEvents::ProgressionEventData;

constexpr std::int64_t SECOND = 1000;
constexpr std::int64_t HOUR = 3600 * SECOND;
constexpr std::int64_t DAY = 24 * HOUR;
// Compares as later than any real time, so an endless event needs no case of its own in
// comparisons. Nothing may be added to it, since the sum would overflow.
constexpr std::int64_t NEVER = std::numeric_limits<std::int64_t>::max();

/// When it ends: `NEVER` without an end, none when the date cannot be read.
std::optional<std::int64_t> EndOf(const Event& event) {
    return event.enddate().empty() ? NEVER : TimeManager::FromDateText(event.enddate());
}

bool HasBegun(const Event& event, std::int64_t now) {
    const auto start = TimeManager::FromDateText(event.startdate());
    // A start date that cannot be read counts as begun, whereas the callers skip an event whose
    // end cannot be read.
    return !start || *start <= now;
}

// Looks through the free and the paid rewards of the nodes, whether or not the player has reached
// or bought them.
bool Gives(const Event& event, MetaID item) {
    const auto holds = [item](const auto& credits) {
        return std::ranges::any_of(credits, [item](const auto& credit) { return credit.metaid() == item; });
    };
    const auto& nodes = event.progressioneventdata().nodes();
    return std::ranges::any_of(nodes,
                               [&](const auto& node) { return holds(node.freecredit()) || holds(node.paidcredit()); });
}

}  // namespace

const ::Configuration::Configuration& MetagameManager::Content() const {
    return Shared().configurationManager->Configuration();
}

std::int64_t MetagameManager::Now() const {
    return gameManager.GetClock().UtcMilliseconds();
}

void MetagameManager::ParseUserEventDatas(const DataWrapper& reply) {
    if (!reply.ContainsKey("events")) return;
    const auto events = reply.GetChildData("events");
    if (!events) return;
    // Cleared only once the reply is known to carry events, so other replies keep the old state.
    // An event that the new list lacks is forgotten.
    userEventDatas.Clear();
    for (const std::string& id : events->GetKeys()) {
        if (const auto event = events->GetChildData(id)) userEventDatas.Set(id, UserEventData::Read(id, *event));
    }
}

void MetagameManager::TakeBoughtEvents(const DataWrapper& reply) {
    ParseUserEventDatas(reply);
    UpdateMetaIdsToActiveQuestIds();
    // This may be the season that ended last, when none is running.
    if (const Event* season = GetActiveBattlePassEvent()) EventChanged.Raise(season->id());
}

bool MetagameManager::SetSeasonKeys(const std::string& eventID, int value) {
    // The event must be present, as the result of Find is used unchecked; SetCurrencyBalance looks
    // it up before it calls.
    UserEventData& state = *userEventDatas.Find(eventID);
    if (state.Keys == value) return false;
    // Gains alone are queued, and they must be taken before Keys is overwritten: from 10 to 14
    // queues 4, from 14 to 9 queues none.
    QueuedBattlePassKeys += std::max(0, value - state.Keys);
    state.Keys = value;
    return true;
}

bool MetagameManager::IsBattlePassEnabled() const {
    return Shared().configurationManager->IsFlagEnabled(FeatureFlag::ENABLE_BATTLE_PASS);
}

// Searches the configuration again once the cached answer has run out. The two pointers lead into
// the configuration itself, so they hold only as long as its events stay where they are. With the
// battle pass switched off the cached values are left as they were.
void MetagameManager::RefreshActiveAndPreviousBattlePassEventData() {
    const std::int64_t now = Now();
    const bool isKnown = battlePassUpdateTime <= now && now < nextBattlePassUpdateTime;  // or the clock was set back
    if (!IsBattlePassEnabled() || isKnown) return;
    battlePassUpdateTime = now;
    activeBattlePassEventData = nullptr;
    previousBattlePassEventData = nullptr;
    std::int64_t latestEnd = 0;
    for (const Event& event : Content().eventdatas()) {
        const auto end = EndOf(event);
        if (!event.has_battlepassdisplay() || !end || !HasBegun(event, now)) continue;
        // An event that ends at this very moment already counts as ended.
        if (*end > now) {
            if (activeBattlePassEventData) continue;  // of several, the first pays
            activeBattlePassEventData = &event;
            // An endless season is looked at again after a day, because adding a second to NEVER
            // would overflow. Otherwise the next search comes one second after the end, when the
            // season is surely over.
            nextBattlePassUpdateTime = *end == NEVER ? now + DAY : *end + SECOND;
        } else if (*end > latestEnd) {
            previousBattlePassEventData = &event;
            latestEnd = *end;
        }
    }
    if (activeBattlePassEventData) return;
    // With no season running the search is repeated hourly, which also keeps the warning below
    // from coming with each call.
    nextBattlePassUpdateTime = now + HOUR;
    const Event* previous = previousBattlePassEventData;
    Log().Warn("No active battle pass event, previous event {0}, endDate {1}, current date {2}",
               previous ? previous->id() : "n/a", previous ? TimeManager::ToDateText(latestEnd) : "n/a",
               TimeManager::ToDateText(now));
}

// Falls back to the season that ended last, so a result does not prove that one is running. Null
// means that neither was found.
const Event* MetagameManager::GetActiveBattlePassEvent() {
    RefreshActiveAndPreviousBattlePassEventData();
    return activeBattlePassEventData ? activeBattlePassEventData : previousBattlePassEventData;
}

const Event* MetagameManager::GetPreviousBattlePassEvent() {
    RefreshActiveAndPreviousBattlePassEventData();
    return previousBattlePassEventData;
}

// Keys are counted per event and read as 0 without a state for it; medals are one number shared by
// the events that count them.
int MetagameManager::GetCurrentProgressionValue(const Event& event) const {
    switch (event.progressioneventdata().countertype()) {
        case Progression::COUNTER_TYPE_MAX_TOTAL_KEYS: {
            const UserEventData* state = FindUserEventData(event.id());
            return state ? state->Keys : 0;
        }
        case Progression::COUNTER_TYPE_MAX_TOTAL_MEDALS:
            return maxTotalMedals;  // what was reached stays so
        default:
            Log().Error("Unhandled CounterType: {0}", NameOf(event.progressioneventdata().countertype()));
            return 0;
    }
}

bool MetagameManager::IsEventPaidTrackUnlocked(const std::string& eventID) const {
    const UserEventData* state = FindUserEventData(eventID);
    return state && state->Paid;
}

std::string MetagameManager::NodeAndTrackToClaimID(const std::string& nodeID, Track track) {
    // Node "n5" with track number 1 gives "n5,1". TimesClaimed is asked with this text, so another
    // format would miss the claims already made.
    return nodeID + "," + std::to_string(track);
}

// Judges rewards and earlier claims alone. That the node is reached and the paid track is bought
// must be checked by the caller, as GetClaimableCount does.
bool MetagameManager::IsNodeClaimable(const Progression& progression, int nodeIndex, const UserEventData& state,
                                      int progressionValue, Track track) {
    const auto& node = progression.nodes(nodeIndex);
    if ((track == PAID_TRACK ? node.paidcredit() : node.freecredit()).empty()) return false;
    const int claims = state.TimesClaimed(NodeAndTrackToClaimID(node.id(), track));
    if (claims == 0) return true;

    // The last step comes again after each further stretch as long as the one before it.
    const int numNodes = progression.nodes_size();
    // Two nodes or fewer never repeat, and of a longer track only the last node does.
    if (numNodes <= 2 || nodeIndex != numNodes - 1) return false;
    const std::int64_t last = node.counterminimum();
    const std::int64_t stretch = last - progression.nodes(nodeIndex - 1).counterminimum();
    // With the last two nodes at 90 and 100 the stretch is 10: after one claim the reward returns
    // at 110, after two at 120.
    return progressionValue >= last + claims * stretch;
}

int MetagameManager::GetClaimableCount(const std::string& eventID) const {
    const auto& events = Content().eventdatas();
    const auto event = std::ranges::find(events, eventID, [](const Event& other) { return other.id(); });
    const UserEventData* state = FindUserEventData(eventID);
    if (event == events.end() || !state) return 0;

    const Progression& progression = event->progressioneventdata();
    const int value = GetCurrentProgressionValue(*event);
    int count = 0;
    for (int index = 0; index < progression.nodes_size(); ++index) {
        const auto& node = progression.nodes(index);
        // Stops at the first node out of reach, which relies on nodes standing in rising order of
        // their minimum. A tier unlocked in the player's state passes even if the value falls
        // short.
        if (!state->IsTierUnlocked(node.id()) && node.counterminimum() > value) break;
        count += IsNodeClaimable(progression, index, *state, value, FREE_TRACK) ? 1 : 0;
        count += state->Paid && IsNodeClaimable(progression, index, *state, value, PAID_TRACK) ? 1 : 0;
    }
    return count;
}

// Finds the first node still ahead: with minimums 0, 10 and 20, a value of 10 gives index 2. The
// result is also 0 without an event and when no node is left ahead.
int MetagameManager::GetBattlePassCurrentNodeIndex() {
    const Event* event = GetActiveBattlePassEvent();
    if (!event) return 0;
    const int value = GetCurrentProgressionValue(*event);
    const auto& nodes = event->progressioneventdata().nodes();
    const auto next = std::ranges::find_if(nodes, [value](const auto& node) { return node.counterminimum() > value; });
    return next == nodes.end() ? 0 : static_cast<int>(next - nodes.begin());
}

// Index of the first node with a character among its paid rewards, or -1 when there is none.
int MetagameManager::GetBundleTierLimit(const Event& event) const {
    const auto isGuardian = [this](const auto& credit) {
        return Shared().configurationManager->IsCharacter(credit.metaid());
    };
    const auto& nodes = event.progressioneventdata().nodes();
    const auto first = std::ranges::find_if(
        nodes, [&](const auto& node) { return std::ranges::any_of(node.paidcredit(), isGuardian); });
    return first == nodes.end() ? -1 : static_cast<int>(first - nodes.begin());
}

const Event* MetagameManager::FindEventDataForUnlockingMetaID(MetaID item) {
    RefreshActiveAndPreviousBattlePassEventData();
    // The running season wins even if another event with the item ends later.
    if (activeBattlePassEventData && Gives(*activeBattlePassEventData, item)) return activeBattlePassEventData;
    const std::int64_t now = Now();
    const Event* latest = nullptr;
    for (const Event& event : Content().eventdatas()) {
        const auto end = EndOf(event);
        if (!event.has_battlepassdisplay() || !end || !HasBegun(event, now) || !Gives(event, item)) continue;
        // The end of latest can be read without a check, since only events with a readable end get
        // here. On a tie the earlier one in the configuration stays.
        if (!latest || *end > *EndOf(*latest)) latest = &event;
    }
    return latest;
}

const Event* MetagameManager::FindRequiredBattlePassDataToUnlock(MetaID item, int skinID) {
    const ConfigurationManager& configuration = *Shared().configurationManager;
    // A skin has an item id of its own, which takes the place of the character's.
    if (skinID > 0) item = configuration.GetMetaIDForSkin(item, skinID);
    const Event* event = FindEventDataForUnlockingMetaID(item);
    if (!event) return nullptr;
    const bool isOver = EndOf(*event).value_or(NEVER) < Now();
    // Once its season is over, an item leads to an event only if it is a skin; for other items the
    // answer is null.
    return isOver && !configuration.GetConfigData(item).has_characterskindata() ? nullptr : event;
}

}  // namespace zandrel
