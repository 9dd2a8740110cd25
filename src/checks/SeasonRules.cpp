/*
 * Tests what changes with a season: events with their nodes and rewards, groups of quests, and the
 * shop with its shelves. CheckSeasons runs these in turn, and each helper gets the path of the
 * part it looks at, so that reports point to it. Ids are resolved against the items, events and
 * shop items of the view, and sets local to a check find duplicates. CheckSeasonsFollowEachOther
 * stands apart and is not called by CheckSeasons. It compares dates as texts, so its answers hold
 * only for dates in the form that CheckDate demands.
 */
#include <set>

#include "Configuration.pb.h"

#include "checks/ConfigurationView.h"
#include "checks/Rules.h"
#include "schema/DateText.h"
#include "schema/ElementPath.h"
#include "schema/MetaIDType.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

using Event = ::EventData::EventData;
using Progression = ::ProgressionEvents::ProgressionEventData;
using Requirement = ::QuestData::QuestRequirement;

/// The shop compares dates as texts, so that any other form would sort wrongly.
void CheckDate(const ConfigurationView& view, const std::string& path, const std::string& date) {
    // Parsing alone is not enough: the moment is written out again and must give the same text, so
    // a date that parses but lacks a leading zero, say, is still refused. An empty date is allowed
    // and means no limit.
    const auto moment = FromDateText(date);
    if (date.empty() || (moment && ToDateText(*moment) == date)) return;
    view.Broken(path, "a date is written as yyyy-MM-dd HH:mm:ss");
}

/// Trees and the dash are items, too, but nobody can own them: only what is to be had has a rarity.
void CheckGift(const ConfigurationView& view, const std::string& path, MetaID gift) {
    const auto entry = view.items.find(gift);
    // An id without an item is passed over here; this check speaks only of items that exist.
    if (entry == view.items.end()) return;
    const auto& data = *entry->second.data;
    // Only objects and abilities need a rarity. Any other item, such as a currency or a chest,
    // passes without one.
    if (data.has_raritydata() || (!data.has_objectdata() && !data.has_abilitydata())) return;
    view.Broken(path, Declared(gift) + " has no rarityData and cannot be given to anybody");
}

// --- Events --------------------------------------------------------------------------------------------------------

void CheckNodes(const ConfigurationView& view, const std::string& path, const Progression& progression) {
    // Node ids need to be unique within one event only, since the set is made anew for each call.
    std::set<std::string> ids;
    int reached = 0;
    for (int i = 0; i < progression.nodes_size(); ++i) {
        const auto& node = progression.nodes(i);
        if (!ids.insert(node.id()).second) view.Broken(ElementPath(path, i), "there is already a node " + node.id());
        if (node.counterminimum() < reached)
            view.Broken(ElementPath(path, i), "a node needs no less than the one before it");
        // Set even after a breach, so that each node is compared with its direct neighbour: for
        // 10, 5, 7 only the 5 is reported. Equal values are allowed, and because the count starts
        // at 0 a negative first node is reported.
        reached = node.counterminimum();
        // Pointers let one loop go over both lists without copying them.
        for (const auto* credits : {&node.freecredit(), &node.paidcredit()}) {
            for (const auto& credit : *credits)
                CheckGift(view, ElementPath(path, i), credit.metaid());
        }
    }
}

MetaIDType TypeOf(const ConfigurationView& view, MetaID item) {
    const auto entry = view.items.find(item);
    return entry == view.items.end() ? MetaIDType::UNKNOWN : GetMetaIDType(*entry->second.data);
}

/// Everybody begins with what is common, and soon has what the first hundred medals give.
bool IsSoonEverybodys(const ConfigurationView& view, MetaID guardian) {
    constexpr int SOON = 100;  // medals
    const auto entry = view.items.find(guardian);
    // A guardian that is not defined can still be found among the rewards below.
    if (entry != view.items.end() && entry->second.data->raritydata().raritytype() == ::RarityType::LEVEL1) return true;
    for (const Event& event : view.configuration.eventdatas()) {
        if (!event.has_medalroaddisplay()) continue;
        for (const auto& node : event.progressioneventdata().nodes()) {
            // Relies on the ascending order that CheckNodes demands: behind a node above 100 there
            // can be no lower one. A node at exactly 100 still counts. The break leaves only this
            // event, and the search goes on with the next.
            if (node.counterminimum() > SOON) break;
            for (const auto& credit : node.freecredit()) {
                if (credit.metaid() == guardian) return true;
            }
        }
    }
    return false;
}

/// A look of the season is for a guardian that whoever earns it has.
void CheckLooks(const ConfigurationView& view, const std::string& path, const Progression& progression, bool isPaid) {
    // Holds what this track has given up to the current credit, in order of nodes. A guardian at
    // node 2 thus covers its skin at node 5, but not one at node 1. Free and paid credits are
    // followed in separate calls, each with a set of its own.
    std::set<MetaID> given;
    for (int i = 0; i < progression.nodes_size(); ++i) {
        const auto& node = progression.nodes(i);
        for (const auto& credit : isPaid ? node.paidcredit() : node.freecredit()) {
            given.insert(credit.metaid());
            const auto item = view.items.find(credit.metaid());
            if (item == view.items.end() || !item->second.data->has_characterskindata()) continue;
            const MetaID guardian = item->second.data->characterskindata().charactermetaid();
            // The guardian has to come earlier in the same track, or be one that players have
            // early anyway.
            if (given.contains(guardian) || IsSoonEverybodys(view, guardian)) continue;
            view.Broken(ElementPath(path, i), "who gets " + Declared(credit.metaid()) + " may lack its guardian");
        }
    }
}

void CheckPass(const ConfigurationView& view, const std::string& path, const Progression& progression) {
    // Written as i + 1 < size so that the last node is left out and an event without nodes gives
    // no round at all: of three nodes, 0 and 1 are tested.
    for (int i = 0; i + 1 < progression.nodes_size(); ++i) {
        if (!progression.nodes(i).paidcredit().empty()) continue;
        view.Broken(ElementPath(path, i), "each node but the last gives something to those who paid");
    }
    CheckLooks(view, path, progression, false);
    CheckLooks(view, path, progression, true);
}

/// The screen has pictures for these alone.
void CheckRoad(const ConfigurationView& view, const std::string& path, const Progression& progression) {
    for (int i = 0; i < progression.nodes_size(); ++i) {
        const auto& credits = progression.nodes(i).freecredit();
        // A node without a free credit is a breach, too, and testing for that first keeps
        // credits[0] valid. An item that is not defined has the type UNKNOWN and is refused the
        // same way.
        if (!credits.empty() && TypeOf(view, credits[0].metaid()) != MetaIDType::UNKNOWN) continue;
        view.Broken(ElementPath(path, i), "the medal road gives currencies, chests, guardians and abilities");
    }
}

void CheckEvent(const ConfigurationView& view, const std::string& path, const Event& event) {
    CheckDate(view, path + "/startDate", event.startdate());
    CheckDate(view, path + "/endDate", event.enddate());
    const Progression& progression = event.progressioneventdata();
    const bool isRoad = event.has_medalroaddisplay();
    // Leaves early, because the rules below would read default messages and add misleading
    // reports. The dates are tested before this, so they are reported in any case.
    if (!event.has_progressioneventdata() || event.eventDisplay_case() == Event::EVENTDISPLAY_NOT_SET) {
        return view.Broken(path, "an event has progressionEventData and a display");
    }
    // Works in both directions: medalRoad without this display is a breach, and so is any other
    // event that has it.
    if (isRoad != (event.id() == "medalRoad")) view.Broken(path, "the event medalRoad has the medalRoadDisplay");
    // The display decides what is counted: medals for the road, keys for every other event.
    const auto counter = isRoad ? Progression::COUNTER_TYPE_MAX_TOTAL_MEDALS : Progression::COUNTER_TYPE_MAX_TOTAL_KEYS;
    if (progression.countertype() != counter) view.Broken(path, "the event counts with " + Declared(counter));
    const std::string nodes = path + "/progressionEventData/nodes";
    CheckNodes(view, nodes, progression);
    isRoad ? CheckRoad(view, nodes, progression) : CheckPass(view, nodes, progression);
    // The test for an empty list has to come first, as rbegin() of an empty list must not be
    // dereferenced. An event without nodes is therefore reported here.
    if (progression.nodes().empty() || progression.nodes().rbegin()->freecredit().empty()) {
        view.Broken(path, "the last node of an event gives something to everybody");
    }
}

// --- Quests --------------------------------------------------------------------------------------------------------

bool IsBattlePass(const ConfigurationView& view, const std::string& id) {
    for (const Event& event : view.configuration.eventdatas()) {
        // The first event with the id decides; an unknown id ends in false.
        if (event.id() == id) return event.has_battlepassdisplay();
    }
    return false;
}

void CheckRequirement(const ConfigurationView& view, const std::string& path, const Requirement& requirement) {
    // An id that is not defined fails just as one of the wrong type does, so both get the same
    // report.
    const auto expect = [&](MetaID id, MetaIDType type, const char* what) {
        const auto item = view.items.find(id);
        if (item != view.items.end() && GetMetaIDType(*item->second.data) == type) return;
        view.Broken(path, Declared(id) + " is no " + what);
    };
    if (requirement.has_questrequirementguardian()) {
        expect(requirement.questrequirementguardian().metaid(), MetaIDType::CHARACTER, "guardian");
    } else if (requirement.has_questrequirementability()) {
        expect(requirement.questrequirementability().metaid(), MetaIDType::ABILITY, "ability");
    } else if (requirement.has_questrequirementgamemode()) {
        const std::string& mode = requirement.questrequirementgamemode().mode();
        NetworkGameMode known{};
        // The mode is stored as text and must be the name of a value of the enum. Only the success
        // of the parsing matters; the value itself is not used.
        if (!::NetworkGameMode::NetworkGameMode_Parse(mode, &known)) {
            view.Broken(path, "there is no game mode '" + mode + "'");
        }
    }
}

void CheckTimeFrame(const ConfigurationView& view, const std::string& path, const ::QuestData::QuestTimeFrame& frame) {
    if (frame.timeFrame_case() == 0) view.Broken(path, "a group of quests has a timeFrame");
    // The rules below concern season frames alone. Leaving here also keeps a group without any
    // frame from being reported a second time for an empty season.
    if (!frame.has_questtimeframeseason()) return;
    const auto& season = frame.questtimeframeseason();
    if (season.refreshrate() < 1) view.Broken(path, "the quests of a season change after a day or more");
    if (!IsBattlePass(view, season.eventid())) view.Broken(path, "there is no battle pass '" + season.eventid() + "'");
}

void CheckQuests(const ConfigurationView& view) {
    std::set<std::string> groups;
    // Lives outside the loop over groups, so a quest id must be unique across all groups and not
    // just within its own.
    std::set<std::string> quests;
    for (int i = 0; i < view.configuration.questgroups_size(); ++i) {
        const auto& group = view.configuration.questgroups(i);
        const std::string path = ElementPath("questGroups", i);
        if (!groups.insert(group.id()).second) view.Broken(path, "there is already a group " + group.id());
        CheckTimeFrame(view, path, group.timeframe());
        for (int j = 0; j < group.quests_size(); ++j) {
            const auto& quest = group.quests(j);
            const std::string questPath = ElementPath(path + "/quests", j);
            if (!quests.insert(quest.id()).second) view.Broken(questPath, "there is already a quest " + quest.id());
            // A quest without a goal reads as goal type 0 and is caught by the same test.
            if (quest.goal().goaltype() == 0 || quest.goal().targetcount() < 1) {
                view.Broken(questPath, "a quest has a goal with a targetCount");
            }
            for (int k = 0; k < quest.requirements_size(); ++k)
                CheckRequirement(view, ElementPath(questPath + "/requirements", k), quest.requirements(k));
        }
    }
}

// --- Shop ----------------------------------------------------------------------------------------------------------

/// An end of a group is no offer, and these would look for one.
bool LooksOffersUp(const ::Shop::ShopCategoryData_ShopItemPickerData& picker) {
    return picker.has_unownedshopitempicker() || picker.has_canownshopitempicker() ||
           picker.has_inapppurchaseshopitempicker() || picker.has_maxcountshopitempicker() ||
           picker.has_restrictionsshopitempicker() || picker.has_dailydealshopitempicker();
}

/// The stages by which a shelf chooses its offers, one after the other.
void CheckStages(const ConfigurationView& view, const std::string& shelf, const ::Shop::ShopCategoryData& category) {
    bool hasEnded = false;
    for (int i = 0; i < category.shopitempickerdatas_size(); ++i) {
        const auto& picker = category.shopitempickerdatas(i);
        const std::string path = ElementPath(shelf + "/shopItemPickerDatas", i);
        if (hasEnded && LooksOffersUp(picker)) view.Broken(path, "this stage comes before the end of a group");
        // Updated after the test, so that it tells of earlier stages only, and never reset. With
        // an end of a group at stage 1, a stage at 2 or later that looks offers up is reported,
        // while one at 0 is fine.
        hasEnded |= picker.has_endgroupshopitempicker();
        // An accessor for a picker that is not set gives an empty default message, so all four
        // lists can be walked without asking which kind of stage this is.
        for (const auto* ids : {&picker.allshopitempicker().shopitemids(), &picker.datedshopitempicker().shopitemids(),
                                &picker.bundleshopitempicker().shopitemids(),
                                &picker.specialoffershopitempicker().specialoffershopitemids()}) {
            for (const std::string& id : *ids) {
                const auto offer = view.configuration.shopitemdatas().find(id);
                if (offer == view.configuration.shopitemdatas().end()) {
                    view.Broken(path, "there is no shop item '" + id + "'");
                } else if (offer->second.debittradeitems().empty()) {
                    view.Broken(path, "the shop item '" + id + "' has no price, which stands in debitTradeItems");
                }
            }
        }
    }
}

void CheckShop(const ConfigurationView& view) {
    for (const auto& [id, item] : view.configuration.shopitemdatas()) {
        // Written like the key of a map entry in PlaceTree. The fields lie under "/value", because
        // protobuf treats a map entry as a message with a key and a value.
        const std::string path = "shopItemDatas[" + id + "]";
        if (item.id() != id) view.Broken(path, "a shop item has its key as id");
        CheckDate(view, path + "/value/startDate", item.startdate());
        CheckDate(view, path + "/value/endDate", item.enddate());
        if (item.credittradeitems().empty()) view.Broken(path, "a shop item gives something, its creditTradeItems");
        for (const auto& gift : item.credittradeitems())
            CheckGift(view, path + "/value/creditTradeItems", gift.metaid());
    }
    const auto& shelves = view.configuration.shopcategorydatas4();
    for (int i = 0; i < shelves.size(); ++i)
        CheckStages(view, ElementPath("shopCategoryDatas4", i), shelves[i]);
}

}  // namespace

void CheckSeasons(const ConfigurationView& view) {
    for (int i = 0; i < view.configuration.eventdatas_size(); ++i) {
        CheckEvent(view, ElementPath("eventDatas", i), view.configuration.eventdatas(i));
    }
    CheckQuests(view);
    CheckShop(view);
}

void CheckSeasonsFollowEachOther(const ConfigurationView& view) {
    // An open end becomes "9999", which sorts behind the dates of all earlier years. An open start
    // needs no such care, since an empty text sorts before everything.
    const auto endOf = [](const Event& event) { return event.enddate().empty() ? "9999" : event.enddate(); };
    const auto& events = view.configuration.eventdatas();
    for (int i = 0; i < events.size(); ++i) {
        const Event& season = events[i];
        if (!season.has_battlepassdisplay()) continue;
        const std::string path = ElementPath("eventDatas", i);
        if (season.startdate() >= endOf(season))
            view.Broken(path, "the season " + season.id() + " ends before it starts");
        // Looks only at earlier events, so each pair is compared once and the overlap is reported
        // at the later one in the list.
        for (int j = 0; j < i; ++j) {
            const Event& other = events[j];
            if (!other.has_battlepassdisplay()) continue;
            // Two seasons are apart when one starts no earlier than the other ends. The end itself
            // does not belong to a season, so the next may start at the very same second.
            if (season.startdate() >= endOf(other) || other.startdate() >= endOf(season)) continue;
            view.Broken(path, "the season " + season.id() + " runs at the same time as " + other.id());
            // One overlap is enough: a season is reported once, even if it collides with several.
            break;
        }
    }
}

}  // namespace zandrel
