// What a player has, wears and earns.

#include <algorithm>

#include "ConfigData.pb.h"

#include "backend/GameRules.h"
#include "backend/Office.h"
#include "backend/functions/GameFunctions.h"
#include "backend/matches/MatchRewards.h"
#include "core/Clock.h"
#include "protocol/Json.h"
#include "protocol/MatchReport.h"
#include "rules/configuration/ConfigurationManager.h"

namespace zandrel {

namespace {

constexpr std::size_t MOST_SLOTS = 4;

// --- What is worn --------------------------------------------------------------------------------------------------

Json SetProfileSettings(FunctionCall& call) {
    const Json selection = ObjectOf(ObjectOf(call.data, "settings"), "skinSelection");
    const std::int64_t skin = NumberOf(selection, "skin", 0, UINT8_MAX);
    Json& guardian = call.OwnAccount().GuardianOf(static_cast<MetaID>(NumberOf(selection, "character", 1, UINT16_MAX)));
    const Json& owned = guardian["skins"];
    if (std::find(owned.begin(), owned.end(), skin) == owned.end()) throw Refusal("NotAllowed");
    guardian["selectedSkin"] = skin;
    return Json::object();
}

/// 0 is an empty slot.
void CheckWearable(FunctionCall& call, std::int64_t number) {
    const auto item = static_cast<MetaID>(number);
    const auto& entry = call.office.rules.Configuration().GetConfigData(item);
    const bool isEverybodys = entry.emotedata().isdefaultemote() || entry.tombstonedata().isdefaulttombstone();
    if (number != 0 && !isEverybodys && !call.OwnAccount().Owns(item)) throw Refusal("NotAllowed");
}

Json SlotsOf(FunctionCall& call, const char* name) {
    Json slots = ListOf(call.data, name, MOST_SLOTS);
    for (const Json& item : slots) {
        const bool isItem = item.is_number_integer() && item >= 0 && item <= UINT16_MAX;
        if (!isItem) throw RequestError(400, "Backend/Malformed");
        CheckWearable(call, item.get<std::int64_t>());
    }
    return slots;
}

/// Also of a guardian whom the player does not have yet.
Json& LoadoutOf(FunctionCall& call) {
    const std::int64_t guardian = NumberOf(call.data, "guardianMetaId", 1, UINT16_MAX);
    if (!call.office.rules.Configuration().IsCharacter(static_cast<MetaID>(guardian))) throw Refusal("NotAllowed");
    return call.OwnAccount().document["characterLoadout"][std::to_string(guardian)];
}

Json& PlayerLoadoutOf(FunctionCall& call) {
    return call.OwnAccount().document["characterLoadout"]["player"];
}

Json SetEquippedMarks(FunctionCall& call) {
    LoadoutOf(call)["equippedMarks"] = SlotsOf(call, "guardianMarks");
    if (Has(call.data, "playerMarks")) PlayerLoadoutOf(call)["equippedMarks"] = SlotsOf(call, "playerMarks");
    return Json::object();
}

Json SetEquippedEmotes(FunctionCall& call) {
    LoadoutOf(call)["equippedEmotes"] = SlotsOf(call, "guardianEmotes");
    PlayerLoadoutOf(call)["equippedEmotes"] = SlotsOf(call, "playerEmotes");
    return Json::object();
}

Json SetEquippedTombstone(FunctionCall& call) {
    const std::int64_t tombstone = NumberOf(call.data, "tombstoneMetaId", 0, UINT16_MAX);
    CheckWearable(call, tombstone);
    LoadoutOf(call)["equippedTombstone"] = tombstone;
    return Json::object();
}

// --- What is earned ------------------------------------------------------------------------------------------------

/// Results of matches on a player's own machine have names, so that none is paid twice. A client sends one after the
/// other, and repeats only the last.
bool IsBooked(Account& account, const std::string& resultID) {
    constexpr std::size_t MOST_KNOWN = 20;  // an account may play on several machines
    if (resultID.empty()) return false;
    Json& known = account.notes["offlineResults"];
    if (std::ranges::find(known, Json(resultID)) != known.end()) return true;
    known.push_back(resultID);
    if (known.size() > MOST_KNOWN) known.erase(known.begin());
    return false;
}

/// The first matches of somebody new are always played alone. What else comes from another machine may be made up.
bool IsWorthSomething(FunctionCall& call, const PlayerMatchResult& result) {
    const Json& tried = call.office.rules.Numbers().at("abConfig");
    const int numBeginnersMatches = std::stoi(tried.at("initial_num_bot_matches_mobile").get<std::string>());
    const Json& played = call.OwnAccount().state.at("matchmakingState").at("numBotMatchesPlayed");
    return call.isLocal || (result.modeID == NetworkGameMode::ROYALE_MODE && played < numBeginnersMatches);
}

/// A match on the player's own machine. Nobody can prove it, and nobody else loses by it. Results of online matches
/// come from the server that plays them, never from here.
Json BookOfflineMatch(FunctionCall& call) {
    Json played = call.data;
    const Json isOffline = played["isOffline"];  // clients write it as a text
    if (isOffline != "true" && isOffline != true) throw Refusal("NotAllowed");
    played["isOffline"] = true;
    PlayerMatchResult result = ReadMatchReport(played.dump());
    result.photonGameID = "offline";
    result.userID = call.uid;
    Account& account = call.OwnAccount();
    if (IsBooked(account, OptionalText(call.data, "resultID"))) {
        return {{"lastMatchResult", account.document["lastMatchResult"]}};
    }
    const Worth worth = IsWorthSomething(call, result) ? Worth::AS_PLAYED : Worth::NOTHING;
    PayForMatch(call.OwnBelongings(), std::move(result), {}, worth);
    Json& botMatches = account.state["matchmakingState"]["numBotMatchesPlayed"];
    botMatches = botMatches.get<int>() + 1;
    call.changes.UserState(account, "matchmakingState");
    return {{"lastMatchResult", account.document["lastMatchResult"]}};
}

constexpr GameFunction ITEM_FUNCTIONS[] = {
    {"SetProfileSettings", SetProfileSettings},
    {"SetEquippedMarks", SetEquippedMarks},
    {"SetEquippedEmotes", SetEquippedEmotes},
    {"SetEquippedTombstone", SetEquippedTombstone},
    {"PlayerMatchResult", BookOfflineMatch, Caller::SIGNED_IN, true},
};

}  // namespace

std::span<const GameFunction> ItemFunctions() {
    return ITEM_FUNCTIONS;
}

}  // namespace zandrel
