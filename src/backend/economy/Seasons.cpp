/*
 * Finds the season that runs and manages what an account has reached, bought and claimed in each
 * event. All this lies in one record for each event, which KeepEventRecords has to create first:
 * without it claims are refused. CanClaim decides from the record and the progress, and Claim
 * gives the credits and counts the claim. PayForgottenRewards repeats the two for seasons long
 * over until nothing is left.
 */
#include "backend/economy/Seasons.h"

#include <algorithm>
#include <limits>

#include "Configuration.pb.h"

#include "backend/GameRules.h"
#include "backend/accounts/Accounts.h"
#include "backend/economy/Treasury.h"
#include "rules/configuration/ConfigurationManager.h"
#include "schema/DateText.h"

namespace zandrel {

namespace {

using Event = ::EventData::EventData;
using Progression = ::ProgressionEvents::ProgressionEventData;

// These numbers become part of the claim keys in the account, so changing them would make old
// claims count as not made.
constexpr int FREE_TRACK = 0;
constexpr int PAID_TRACK = 1;

struct Span {
    std::int64_t start = 0;
    std::int64_t end = 0;
};

// A start that cannot be read counts as long past, and such an end as never reached. The end
// itself no longer belongs to the span.
Span SpanOf(const Event& event) {
    return {.start = FromDateText(event.startdate()).value_or(0),
            .end = FromDateText(event.enddate()).value_or(std::numeric_limits<std::int64_t>::max())};
}

Json NewRecord(std::int64_t advertised = 0) {
    return {{"claimed", Json::object()},
            {"paid", false},
            {"keys", 0},
            {"marketingLastShownTime", advertised},
            {"unlockedTiers", Json::object()}};
}

// A tier that was unlocked counts as reached whatever the progress is.
bool IsReached(const Json& record, const ::ProgressionEvents::ProgressionNode& node, int progress) {
    return node.counterminimum() <= progress || record.at("unlockedTiers").contains(node.id());
}

std::string ClaimKey(const std::string& nodeID, int track) {
    return nodeID + "," + std::to_string(track);
}

}  // namespace

// When seasons overlap, the first in the configuration wins. The result points into the
// configuration and is null when none runs or the feature is switched off.
const Event* RunningSeason(const GameRules& rules, std::int64_t now) {
    if (!rules.Configuration().IsFlagEnabled(FeatureFlag::ENABLE_BATTLE_PASS)) return nullptr;
    for (const Event& event : rules.Configuration().Configuration().eventdatas()) {
        const Span span = SpanOf(event);
        if (event.has_battlepassdisplay() && span.start <= now && now < span.end) return &event;
    }
    return nullptr;
}

// Makes records for events that are no seasons, for seasons that run, and for the nearest season
// on either side of now. Records that exist are left alone, so repeated calls lose nothing.
void KeepEventRecords(Account& account, const GameRules& rules, std::int64_t now) {
    Json& records = account.document["events"];
    const auto keep = [&](const Event* event, std::int64_t advertised = 0) {
        if (event && !records.contains(event->id())) records[event->id()] = NewRecord(advertised);
    };
    const Event* last = nullptr;
    const Event* next = nullptr;
    for (const Event& event : rules.Configuration().Configuration().eventdatas()) {
        const Span span = SpanOf(event);
        if (!event.has_battlepassdisplay() || (span.start <= now && now < span.end)) {
            // Newcomers have other things to look at.
            keep(&event, account.notes.value("created", std::int64_t{0}));
        } else if (span.end <= now) {
            if (!last || span.end > SpanOf(*last).end) last = &event;
        } else if (!next || span.start < SpanOf(*next).start) {
            next = &event;
        }
    }
    keep(last);
    keep(next);
}

bool HasBegun(const Event& event, std::int64_t now) {
    return SpanOf(event).start <= now;
}

Json& EventRecordOf(Account& account, const std::string& eventID) {
    Json& records = account.document["events"];
    const auto record = records.find(eventID);
    if (record == records.end()) throw Refusal("NotNow");
    return *record;
}

// Medal events go by the highest total the account ever had, which needs no record. Others count
// keys, and a missing record means 0.
int ProgressIn(const Account& account, const Event& event) {
    if (event.progressioneventdata().countertype() == Progression::COUNTER_TYPE_MAX_TOTAL_MEDALS) {
        return account.document.at("maxTotalMedals");
    }
    const Json& records = account.document.at("events");
    const auto record = records.find(event.id());
    return record == records.end() ? 0 : record->at("keys").get<int>();
}

// Gives -1 for an unknown node. Callers must check for that, because CanClaim and Claim use the
// index as it is.
int FindNode(const Event& event, const std::string& nodeID) {
    const auto& nodes = event.progressioneventdata().nodes();
    const auto node = std::ranges::find(nodes, nodeID, [](const auto& other) { return other.id(); });
    return node == nodes.end() ? -1 : static_cast<int>(node - nodes.begin());
}

// Each track has claims of its own. A track without credits at this node can never be claimed.
bool CanClaim(const Account& account, const Event& event, int nodeIndex, int track) {
    const Progression& progression = event.progressioneventdata();
    const auto& node = progression.nodes(nodeIndex);
    const Json& records = account.document.at("events");
    const auto record = records.find(event.id());
    if (record == records.end() || (track == PAID_TRACK && !record->at("paid").get<bool>())) return false;
    if ((track == PAID_TRACK ? node.paidcredit() : node.freecredit()).empty()) return false;

    const int progress = ProgressIn(account, event);
    const int claims = record->at("claimed").value(ClaimKey(node.id(), track), 0);
    if (claims == 0) return IsReached(*record, node, progress);

    // The last step comes again after each further stretch as long as the one before it.
    const int numNodes = progression.nodes_size();
    if (numNodes <= 2 || nodeIndex != numNodes - 1) return false;
    const std::int64_t stretch = node.counterminimum() - progression.nodes(nodeIndex - 1).counterminimum();
    // With steps at 10, 20 and 30 the stretch is 10, so the second claim of the last step needs 30
    // + 1 * 10 = 40 and the third needs 50. Unlocking the tier helps with the first claim alone.
    return progress >= node.counterminimum() + claims * stretch;
}

void Claim(Treasury& treasury, Account& account, const Event& event, int nodeIndex, int track) {
    if (!CanClaim(account, event, nodeIndex, track)) throw Refusal("NotNow");
    const auto& node = event.progressioneventdata().nodes(nodeIndex);
    for (const auto& credit : track == PAID_TRACK ? node.paidcredit() : node.freecredit()) {
        treasury.Give(credit.metaid(), static_cast<int>(credit.count()), event.id() + "." + node.id(),
                      Treasury::Occasion::CLAIM);
    }
    // Counted after the giving, so that a refusal from the treasury leaves the claim open.
    Json& claims = EventRecordOf(account, event.id())["claimed"];
    const std::string key = ClaimKey(node.id(), track);
    claims[key] = claims.value(key, 0) + 1;
}

/// Whoever came later has a record, too, but has neither won nor bought anything.
bool TookPart(const Account& account, const Event& event) {
    const Json& record = account.document.at("events").at(event.id());
    return ProgressIn(account, event) > 0 || record.at("paid") == true || !record.at("unlockedTiers").empty();
}

void PayForgottenRewards(Treasury& treasury, Account& account, const GameRules& rules, std::int64_t now) {
    std::vector<const Event*> ended;
    for (const Event& event : rules.Configuration().Configuration().eventdatas()) {
        const bool isOver = event.has_battlepassdisplay() && SpanOf(event).end <= now;
        // TookPart expects a record and would throw without one.
        if (isOver && account.document.at("events").contains(event.id())) ended.push_back(&event);
    }
    // Sorted by end, so that the season taken off below is the one that ended last.
    std::ranges::sort(ended, {}, [](const Event* event) { return SpanOf(*event).end; });
    if (!ended.empty()) ended.pop_back();  // the last one is still open
    for (const Event* event : ended) {
        if (!TookPart(account, *event)) continue;
        for (int node = 0; node < event->progressioneventdata().nodes_size(); ++node) {
            for (const int track : {FREE_TRACK, PAID_TRACK}) {
                try {
                    // The last step may pay several times: with steps at 10, 20 and 30 and a
                    // progress of 55, it is claimed for 30, 40 and 50. A refusal ends this node
                    // and track only, and the others still get their turn.
                    while (CanClaim(account, *event, node, track))
                        Claim(treasury, account, *event, node, track);
                } catch (const Refusal&) {  // a look without its guardian waits for that
                }
            }
        }
    }
}

// Unlocks the first tiers, in order, that are not reached yet, so none is spent on a tier the
// player already has. Gives fewer than asked when the tiers run out.
int UnlockTiers(Account& account, const Event& event, int count) {
    int unlocked = 0;
    Json& record = EventRecordOf(account, event.id());
    const int progress = ProgressIn(account, event);
    for (const auto& node : event.progressioneventdata().nodes()) {
        if (unlocked == count) break;
        if (IsReached(record, node, progress)) continue;
        record["unlockedTiers"][node.id()] = 1;
        ++unlocked;
    }
    return unlocked;
}

}  // namespace zandrel
