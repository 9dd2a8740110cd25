#include "backend/matches/RoomRequests.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "backend/GameRules.h"
#include "backend/Office.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "protocol/Json.h"
#include "system/net/OwnAddresses.h"

namespace zandrel {

namespace {

constexpr std::size_t MOST_BYTES = 8192;

std::string UserOf(Office& office, const Request& request) {
    const auto user = office.signIns.Find(request.idToken);
    if (!user) throw RequestError(401, "Backend/NotSignedIn");
    office.limits.Count("call " + user->uid, CALLS);
    const Json ban = office.accounts.Load(user->uid).state.at("banState");
    const auto bannedUntil = ban.value("playByYourselfExpirationSeconds", std::int64_t{0});
    if (office.clock.GetUnixTime() < bannedUntil) throw RequestError(403, "Backend/NotAllowed");
    return user->uid;
}

/// Codes let somebody in, so nobody may find one by trying: neither with one account nor with many.
std::string CountGuess(Office& office, const Request& request, const std::string& uid) {
    std::string who = "code " + (request.isLocal ? uid : request.sender);
    office.limits.Count(who, CODES);
    return who;
}

/// What is left of the guesses is looked at before the code is, and friends with the right one use up nothing, however
/// many come. Whoever names a public match is not guessing.
std::optional<Room> FindByCode(Office& office, const Request& request, const std::string& uid,
                               const std::string& code) {
    constexpr std::size_t LENGTH_OF_CODE = std::string_view("us004711").size();
    if (code.size() > LENGTH_OF_CODE) return std::nullopt;
    const std::string who = CountGuess(office, request, uid);
    std::optional<Room> room = office.rooms.FindPrivate(code);
    if (room) office.limits.Uncount(who);
    return room;
}

/// The name by which the asker reaches this machine. With two ways into one network the system sends datagrams from one
/// of its addresses, whichever they typed, and their program drops what comes from another than it was told.
std::string NameFor(const Request& request) {
    if (request.isLocal) return "localhost";
    const std::vector<std::string> own = OwnAddresses();
    if (std::ranges::find(own, request.host) == own.end()) return request.host;
    const std::string answering = AddressTowards(request.sender);
    return answering.empty() ? request.host : answering;
}

/// Where the game server is, as seen by who asks.
std::string AddressFor(const Office& office, const Request& request) {
    const std::string name = NameFor(request);
    return office.gamePort == 0 ? name : name + ":" + std::to_string(office.gamePort);
}

// --- What is believed of a request -----------------------------------------------------------------------------------

/// Also of what is no number.
template <class Number>
Number Limit(Number value, Number most) {
    return value >= 0 ? std::min(value, most) : Number{0};
}

RoomProperties CheckPrivateSettings(const RoomProperties& wish, RoomProperties room, const GameRules& rules) {
    room.privateRoom = true;
    room.matchmakingTier = 1;
    room.bots = wish.bots;
    room.spectateOption = wish.spectateOption;
    if (rules.IsMapOf(room.mode, wish.mapFilename)) room.mapFilename = wish.mapFilename;
    room.numBots = std::min<std::uint16_t>(wish.numBots, 50);
    room.disableRespawning = wish.disableRespawning;
    room.healthMultiplier = Limit(wish.healthMultiplier, 10.0F);
    room.damageMultiplier = Limit(wish.damageMultiplier, 10.0F);
    room.characterLevelOverride = std::min<std::uint8_t>(wish.characterLevelOverride, 10);
    room.abilityLevelOverride = std::min<std::uint8_t>(wish.abilityLevelOverride, 10);
    room.playerSpawningTimeOverride = Limit(wish.playerSpawningTimeOverride, 60.0F);
    return room;
}

ConnectionProperties CheckWish(Office& office, const std::string& uid, ConnectionProperties wish, bool isPrivate) {
    const RoomProperties& asked = wish.properties;
    RoomProperties room;
    room.mode = asked.mode;
    room.teamSize = asked.teamSize;
    room.simplifiedControls = asked.simplifiedControls;
    if (asked.mode == NetworkRoomMode::DEFENSE) room.stageID = asked.stageID;
    if (!office.rules.IsOffered(room)) throw RequestError(400, "Backend/Malformed");
    room.matchmakingTier = office.accounts.Load(uid).state["matchmakingState"]["tier"].get<std::uint8_t>();
    if (isPrivate) {
        room = CheckPrivateSettings(asked, std::move(room), office.rules);
        room.creatorName = office.accounts.NameToShow(uid, asked.creatorName);
    }
    wish.properties = std::move(room);
    return wish;
}

// --- The functions ---------------------------------------------------------------------------------------------------

/// A private room names its owner by the account: names can be taken on for a while by anybody.
Json Describe(const Room& room, const std::string& address) {
    const RoomData data{.appID = "drovan",
                        .appVersion = room.appVersion,
                        .roomID = room.id,
                        .region = Rooms::REGION,
                        .address = address,
                        .maxPlayers = room.maxPlayers,
                        .emptyRoomTtl = room.properties.privateRoom ? 0 : 15000,
                        .visible = room.isVisible,
                        .creationTime = room.creationTime,
                        .properties = room.properties};
    Json reply = Json::parse(ToJson(data));
    if (!room.creator.empty()) reply["creatorID"] = room.creator;
    return reply;
}

Json GetServers(Office& office, const Request& request) {
    return {{"servers", {{{"name", 0}, {"region", Rooms::REGION}, {"address", AddressFor(office, request)}}}}};
}

Json FindRoom(Office& office, const Request& request) {
    const std::string uid = UserOf(office, request);
    auto wish = FromJson<ConnectionProperties>(request.body);
    // The settings of a private room are those it was made with.
    if (wish.roomID.empty() || !FindByCode(office, request, uid, wish.roomID)) {
        // Whoever wants to their friends is not sent to strangers.
        if (wish.properties.privateRoom) throw RequestError(404, "Backend/NotFound");
        wish = CheckWish(office, uid, std::move(wish), false);
    }
    std::vector<std::string> team = office.teams.MembersWith(uid);
    std::erase_if(team, [&](const std::string& member) { return !office.live.IsOnline(member); });
    const Room& room = office.rooms.Find(uid, team, wish);
    Json reply = Describe(room, AddressFor(office, request));
    reply["ticket"] = office.rooms.GiveTicket(uid, room);
    return reply;
}

Json CreateRoom(Office& office, const Request& request) {
    const std::string uid = UserOf(office, request);
    const auto wish = CheckWish(office, uid, FromJson<ConnectionProperties>(request.body), true);
    if (!wish.roomID.empty()) CountGuess(office, request, uid);  // another code tells that somebody has this one
    const std::string code = office.rooms.CreatePrivate(uid, wish);
    office.logger.Info("private room {0} of {1}", code, uid);
    return Describe(office.rooms.FindPrivate(code).value(), AddressFor(office, request));
}

Json GetRoomData(Office& office, const Request& request) {
    const std::string uid = UserOf(office, request);
    const auto room = FindByCode(office, request, uid, TextOf(ParseRequest(request.body), "roomID", 64));
    if (!room) throw RequestError(404, "Backend/NotFound");
    return Describe(*room, AddressFor(office, request));
}

struct RoomFunction {
    const char* name;
    Json (*run)(Office& office, const Request& request);
};

constexpr RoomFunction FUNCTIONS[] = {
    {"GetServers", GetServers},
    {"FindRoom", FindRoom},
    {"CreateRoom", CreateRoom},
    {"GetRoomData", GetRoomData},
};

}  // namespace

Reply AnswerRoomFunction(Office& office, const Request& request, const std::string& name) {
    if (request.body.size() > MOST_BYTES) throw RequestError(413, "Backend/Malformed");
    for (const RoomFunction& function : FUNCTIONS) {
        if (function.name != name) continue;
        return {200, office.Do([&] { return function.run(office, request); }).dump()};
    }
    throw RequestError(404, "Backend/NotFound");
}

}  // namespace zandrel
