/*
 * Lists the requests a developer can send to the backend by button, each with a label, the
 * function's name and a recipe for its payload. A recipe runs only when it is called with a
 * Caller, from which it takes the user, the free argument and the passwords. Recipes that need
 * nothing of the caller are built with Always, and those that need the admin password go through
 * WithPassword.
 */
#include "client/developer/BackendFunctions.h"

#include "accounts/FirebaseUserInfo.h"
#include "core/Text.h"

namespace zandrel {

namespace {

using Json = BackendFunction::Json;
using Caller = BackendFunction::Caller;

// Shared by PlayerMatchResult and GetPlayerDetails, which also both send serverObjectID 2, so that
// the two speak of the same player in the same match.
constexpr const char* SAMPLE_GAME = "6f1c2f0e-3d2b-4a55-9b0e-5a7d1c9e8f42";

// Works on its own copy of the payload and replaces a password that is already in it. The member
// is added even when the password is empty.
Json WithPassword(const Caller& caller, Json payload) {
    payload["password"] = caller.adminPassword;
    return payload;
}

/// Somebody of four people and six bots who came in first.
Json SampleResult(const Caller& caller) {
    // The numbers have to agree with the totals below: 1353.6 + 1090.0 + 0.0 gives the 2443.6 of
    // damageDone.
    const auto used = [](int type, int uses, double damage) {
        return Json{{"abilityType", type}, {"numUses", uses}, {"numDrops", 0}, {"damageDone", damage}};
    };
    Json result{{"unixStartTime", 1576712952},
                {"characterType", 8},
                {"numKills", 2},
                {"numDeaths", 1},
                {"killedByAbility", 23},
                {"timeSurvived", 80.27201},
                {"damageDone", 2443.6},
                {"rank", 1.0},
                {"displayRank", 1},
                {"numPlayers", 4},
                {"numBots", 6},
                {"numItemsBuilt", 1},
                {"teamSize", 2},
                {"abilitiesUsed",
                 {{"WATER_ELEMENTAL", used(10, 3, 1353.6)},
                  {"MECHANIC_MELEE", used(60, 13, 1090.0)},
                  {"THUNDERCLAP", used(64, 1, 0.0)}}},
                {"xDeathPosition", 6.6},
                {"yDeathPosition", 15.9},
                {"mapTemplateFile", "TileMap_Royale_39x39_overgrownGardens_breakables"}};
    // These members are sent as zeros and not left out. The loop overwrites, so a member named
    // here must get its real value after it, not in the list above.
    for (const char* member :
         {"templateID", "leftMatchEarly", "modeID", "numMedalsAdded", "metaXPAdded", "numChestKeysGranted",
          "numVictoryKeysGranted", "unearnedChestKeys", "unearnedVictoryKeys", "grantedUnearnedChestKeys",
          "grantedUnearnedVictoryKeys", "lastChestKeyGrantTime", "lastVictoryKeyGrantTime", "earnedChestKeys",
          "earnedVictoryKeys", "eventID"}) {
        result[member] = 0;
    }
    result["serverObjectID"] = 2;
    result["userID"] = caller.user.userID;
    result["photonGameID"] = SAMPLE_GAME;
    result["type"] = 27;
    return WithPassword(caller, std::move(result));
}

/// What is no number is none.
Json ObjectToUpgrade(const Caller& caller) {
    // Without an argument the payload is an empty object; with one it always has an ObjectType:
    // "12" gives 12, and "abc" gives 0.
    if (caller.other.empty()) return Json::object();
    return {{"ObjectType", ParseNumber<int>(caller.other).value_or(0)}};
}

/// The same for everybody.
std::function<Json(const Caller&)> Always(Json payload) {
    // The payload is moved into the closure once and copied out at each call, so a caller may
    // change what it gets without spoiling the next request.
    return [payload = std::move(payload)](const Caller&) { return payload; };
}

}  // namespace

const std::vector<BackendFunction>& AllBackendFunctions() {
    // Built at the first call and kept until the program ends, so references to its entries stay
    // valid. An entry may have an empty payload function, as GetConfigData does; test it before
    // calling, since an empty std::function throws.
    static const std::vector<BackendFunction> ALL{
        {"AdminUpdate AllItems", "AdminUpdate",
         [](const Caller& caller) {
             // Takes the grant password, and so cannot use WithPassword, which puts in the admin
             // one.
             return Json{{"password", caller.grantPassword}, {"userID", caller.user.userID}};
         }},
        {"AdminUpdate 99,103", "AdminUpdate",
         [](const Caller& caller) {
             // Calls the same backend function as the entry above, but with the admin password and
             // a pc member; only the label tells the two apart.
             return WithPassword(caller, {{"userID", caller.user.userID}, {"pc", "99,103"}});
         }},
        {"PlayerMatchResult", "PlayerMatchResult", SampleResult, true},
        {"GetPlayerDetails", "GetPlayerDetails",
         [](const Caller& caller) {
             return WithPassword(caller, {{"usedObjectIDs", {99, 50}},
                                          {"serverObjectID", 2},
                                          {"userID", caller.user.userID},
                                          {"photonGameID", SAMPLE_GAME}});
         },
         true},
        {"SetProfileSettings", "SetProfileSettings",
         Always({{"settings", {{"skinSelection", {{"character", 8}, {"skin", 0}}}}}})},
        {"ErrorReport", "ErrorReport", Always({{"stackTrace", "testStackTrace"}, {"sc", "Null Reference Exception"}})},
        {"FeedbackRecommend", "FeedbackRecommend",
         [](const Caller& caller) {
             return Json{
                 {"userName", caller.user.userName}, {"recommendValue", 1}, {"feedbackText", "This game rocks!"}};
         }},
        {"ReadNews", "SaveUserData", Always({{"newsVersion", 2}})},
        {"GetConfigData", "GetConfigData", {}},
        {"RequestOpenChest", "RequestOpenChest", Always({{"ChestType", 1}})},
        {"UpgradeObject*", "UpgradeObject", ObjectToUpgrade},
        {"GetTotalLeaderboardRanks", "GetLeaderboardRanks", Always({{"characterID", 0}})},
        {"GetZaroLeaderboardRanks", "GetLeaderboardRanks", Always({{"characterID", 8}})},
        {"AddTestLeaderboardData", "AddTestLeaderboardData",
         [](const Caller& caller) { return WithPassword(caller, Json::object()); }},
        {"ClaimInboxItem*", "ClaimInboxItem",
         [](const Caller& caller) {
             // The free argument goes out as the text it is, even when empty, and is not parsed as
             // in ObjectToUpgrade.
             return Json{{"itemID", caller.other}};
         }},
        {"PurchaseItem*", "PurchaseItem",
         [](const Caller& caller) {
             return Json{{"itemType", "skin"}, {"itemID", caller.other}};
         }},
        {"AdminCopyUser*", "AdminCopyUser",
         [](const Caller& caller) {
             // Copies towards the signed-in user: the free argument names the account that is
             // read, and the caller's own is the one written to.
             return WithPassword(caller, {{"userIDTo", caller.user.userID}, {"userIDFrom", caller.other}});
         }},
        {"ResetUser", "ResetUser",
         [](const Caller& caller) {
             return WithPassword(caller, {{"userID", caller.user.userID}});
         }},
        {"GetActiveShopItems", "GetActiveShopItems", Always(Json::object())},
    };
    return ALL;
}

}  // namespace zandrel
