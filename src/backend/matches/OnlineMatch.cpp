/*
 * Runs one online match on the server, between the players' lines, the match itself and the
 * office. Players come in with Add and go with Remove, Advance drives the match through its timer,
 * and the match calls back to send bytes, drop players or hand over results. Results gather in a
 * list until BookResults passes them to the office and brings the answers back to the match. Work
 * in the office goes through the errands, so it must not count on this object still being there.
 */
#include "backend/matches/OnlineMatch.h"

#include <algorithm>
#include <array>
#include <chrono>

#include "backend/Errands.h"
#include "backend/Office.h"
#include "backend/matches/MatchBooks.h"
#include "core/LoggerBase.h"
#include "protocol/Json.h"
#include "protocol/events/DisconnectReason.h"
#include "rules/match/MatchData.h"
#include "system/Secure.h"

namespace zandrel {

namespace {

constexpr int MOST_PERIODS_AT_ONCE = 20;
constexpr auto LONGEST_AT_ONCE = std::chrono::milliseconds(5);  // then the other matches have their turns
constexpr double SECONDS_WITHOUT_PEOPLE = 15;

}  // namespace

// The room is moved into its member, and the timer and the match then read that member instead of
// the emptied parameter. Members are initialised in the order of their declaration, so the room
// has to be declared before both.
OnlineMatch::OnlineMatch(Room theRoom, PlayerLines& playerLines, Office& theOffice, Errands& officeErrands,
                         const ResourceFolder& content)
    : ContentHost(content),
      room(std::move(theRoom)),
      lines(playerLines),
      office(theOffice),
      errands(officeErrands),
      timer(room.creationTime, MOST_PERIODS_AT_ONCE),
      match(*this, room.id, HostedMatch::Place::SERVER) {
    match.StartGame(room.id, room.matchTime / 1000, room.properties);
}

// --- People ----------------------------------------------------------------------------------------------------------

std::optional<int> OnlineMatch::Add(PlayerLines::Id line, const std::string& uid, const PlayerProperties& wish,
                                    const MatchIdentity& identity, bool waitsForNext) {
    // Numbers are never given twice, not even after a failed attempt, so a late call for an old
    // actor can't hit a new one.
    const int actor = ++lastActor;
    HostedPlayer player{.actorNumber = actor,
                        .userID = uid,
                        .nickName = identity.details.userName,
                        .teamName = identity.teamName.empty() ? TeamOfStranger(uid) : identity.teamName,
                        .loadout = PlayerLoadout::FromPlayerProperties(wish),
                        .clientGameVersion = wish.gameVersion};
    // Has to be there before AddPlayer: the callbacks look an actor up here and do nothing for one
    // that is missing.
    players[actor] = {line, uid, identity.details};
    bool isIn = false;
    Guard(office.logger, "OnlineMatch.Add", [&] {
        isIn = match.AddPlayer(player);
        // Who would rather wait for the next match is let into nothing but a waiting area.
        if (isIn || (waitsForNext && wasPlayed) || !MayWatch(uid)) return;
        // The second attempt, as a spectator, after the match has refused a player.
        player.forceSpectateMode = true;
        isIn = match.AddPlayer(player);
    });
    if (!isIn) {
        players.erase(actor);
        return std::nullopt;
    }
    // The player is let in first and then sent away with a reason. Add still returns the actor, so
    // the caller has to treat it as one that came in.
    if (!identity.ownsChoice) match.SendAway(actor, DisconnectReason::UnownedMetaItem);
    if (room.properties.privateRoom && uid == room.creator) match.SetPrivateRoomCreator(actor);
    return actor;
}

/// In a private room without bots people are each other's opponents, unless they have come as a team: the first go to
/// two teams by turns, so that two friends don't win together. Whoever returns belongs where they were.
std::string OnlineMatch::TeamOfStranger(const std::string& uid) {
    static constexpr std::array NAMES{"PEGASUS", "HYDRA",   "DRAGON",   "PHOENIX",
                                      "SPHINX",  "GRYPHON", "BASILISK", "CHIMERA"};
    const RoomProperties& settings = room.properties;
    const bool hasFreeTeams =
        settings.mode == NetworkRoomMode::ROYALE_MODE || settings.mode == NetworkRoomMode::HOLD_THE_GOLD;
    // An empty name means that no team is chosen here.
    if (!settings.privateRoom || settings.bots || settings.teamSize < 2 || !hasFreeTeams) return {};
    const std::size_t place = strangers.size();
    // With a team size of 3, places 0 to 5 go to teams 0 and 1 by turns, then places 6 to 8 form
    // team 2 and 9 to 11 team 3.
    const std::size_t team = place < 2 * settings.teamSize ? place % 2 : place / settings.teamSize;
    // From the ninth team on the names repeat with a number: team 8 is PEGASUS8.
    const std::string name = NAMES[team % NAMES.size()] + (team < NAMES.size() ? "" : std::to_string(team));
    // For an account that is already known try_emplace keeps the old name and drops the one just
    // made.
    return strangers.try_emplace(uid, name).first->second;
}

// Public rooms have no spectators. In private ones a defense is open to all, and other modes
// follow the room's option.
bool OnlineMatch::MayWatch(const std::string& uid) const {
    const SpectateOption option = room.properties.spectateOption;
    const bool isDefense = room.properties.mode == NetworkRoomMode::DEFENSE;  // there is nobody to spy for
    return room.properties.privateRoom && (isDefense || option == SpectateOption::EVERYONE ||
                                           (option == SpectateOption::CREATOR_ONLY && uid == room.creator));
}

void OnlineMatch::Remove(int actor) {
    const auto player = players.find(actor);
    if (player == players.end()) return;
    // A copy, since the entry is erased before the last use.
    const std::string uid = player->second.uid;
    // Asked while the player is still in the match, before the removal can change the answer.
    const bool mayReturn = !uid.empty() && match.CanPlayersReturn();
    match.RemovePlayer(actor);
    // Takes the results of early leavers out of the list before BookResults would book them for
    // good.
    if (mayReturn) KeepResultsUntilEnd();
    BookResults();
    players.erase(player);
    // The same account may already be back under another actor. It then must not leave the room or
    // its team's place there. The old entry is gone by now, so it can't be found by mistake.
    const bool isBack = !uid.empty() && std::any_of(players.begin(), players.end(),
                                                    [&](const auto& other) { return other.second.uid == uid; });
    if (isBack) return;
    AskOffice([id = room.id, uid](Office& asked) {
        asked.rooms.Leave(id, uid);
        asked.teams.LeaveRoom(uid, id);
    });
}

/// Of who went while others play on, and may still come back.
void OnlineMatch::KeepResultsUntilEnd() {
    // Moves the results of those who stayed to the front and gives back the rest. The order within
    // the list may change.
    const auto open = std::ranges::partition(results, [](const auto& result) { return result.leftMatchEarly == 0; });
    if (open.empty()) return;
    AskOffice([kept = std::vector(open.begin(), open.end())](Office& asked) {
        for (const PlayerMatchResult& result : kept)
            KeepOpenResult(asked, result);
    });
    // The errand has its own copy, so these can go.
    results.erase(open.begin(), open.end());
}

// --- Time ------------------------------------------------------------------------------------------------------------

void OnlineMatch::Advance(double seconds) {
    timer.Advance(match, seconds, PausableMatch::Moment::clock::now() + LONGEST_AT_ONCE);
    // Counts only time without a break: one player present sets it back to 0.
    secondsEmpty = players.empty() ? secondsEmpty + seconds : 0;
    BookResults();
}

bool OnlineMatch::IsOver() const {
    // A private room is over as soon as any time has passed without people. Others wait for more
    // than 15 seconds, so that somebody can come back.
    return hasEnded || secondsEmpty > (room.properties.privateRoom ? 0 : SECONDS_WITHOUT_PEOPLE);
}

// Results are collected and booked before the game ends. hasEnded is set before EndGame, so that a
// call to RemoveAllActors from there doesn't take the room for abandoned and delete it.
void OnlineMatch::Close() {
    match.CollectResults();
    BookResults();
    errands.Finish();
    hasEnded = true;
    match.EndGame();
}

// --- What the match asks of its host ---------------------------------------------------------------------------------

LoggerBase& OnlineMatch::Log() {
    return office.logger;
}

std::uint64_t OnlineMatch::GetUnsynchronisedSeed() {
    std::uint64_t seed = 0;
    // The cast keeps a byte of 0x80 or more from being widened as a negative number, which would
    // set all the higher bits.
    for (const char byte : SecureBytes(sizeof seed))
        seed = seed << 8U | static_cast<unsigned char>(byte);
    return seed;
}

// There is one timer, so the handle is always 1 and a second callback replaces the first.
int OnlineMatch::CreateTimer(std::function<void()> callback, int /*periodMilliseconds*/) {
    timer.Set(std::move(callback));
    return 1;
}

void OnlineMatch::StopTimer(int /*handle*/) {
    timer.Set(nullptr);
}

void OnlineMatch::BroadcastEvent(std::span<const int> actors, std::span<const std::uint8_t> bytes) {
    for (const int actor : actors) {
        const auto player = players.find(actor);
        if (player == players.end()) continue;
        bool& hasAnswer = player->second.hasAnswer;
        // Once a line has arrived this stays true. Until then the player's events are dropped, not
        // kept for later.
        hasAnswer = hasAnswer || lines.HasArrived(player->second.line);
        if (hasAnswer) lines.Send(player->second.line, bytes);
    }
}

// Only cuts the line. The entry in players stays until Remove.
void OnlineMatch::RemoveActor(int actorNumber, const std::string& /*reason*/) {
    const auto player = players.find(actorNumber);
    if (player != players.end()) lines.Disconnect(player->second.line);
}

void OnlineMatch::RemoveAllActors(const std::string& /*reason*/) {
    for (const auto& [actor, player] : players)
        lines.Disconnect(player.line);
    // A private room in which people waited too long goes, and their clients forget it, too.
    const bool wasAbandoned = room.properties.privateRoom && !wasPlayed && !players.empty() && !hasEnded;
    // Set only after wasAbandoned has read the old value. A room that ended in the ordinary way is
    // not deleted.
    hasEnded = true;
    if (wasAbandoned) AskOffice([id = room.id](Office& asked) { asked.rooms.DeletePrivate(id); });
}

void OnlineMatch::SetRoomProperties(const PublishedRoom& published) {
    AskOffice(
        [id = room.id, published](Office& asked) { asked.rooms.Publish(id, published.visible, published.maxPlayers); });
}

void OnlineMatch::SendPrivateRoomState(const std::string& /*roomCode*/, NetworkGameState state) {
    // Stays true once play has begun, whatever state follows.
    wasPlayed = wasPlayed || state == NetworkGameState::PLAYING;
}

void OnlineMatch::SendPlayerMatchResult(const PlayerMatchResult& result) {
    // Only gathers. The booking is left to BookResults, which may then take several at once.
    results.push_back(result);
}

// All at once, since each transaction waits for the disk.
void OnlineMatch::BookResults() {
    if (results.empty()) return;
    struct Booking {
        std::vector<PlayerMatchResult> results;
        std::vector<std::string> answers;
    };
    // The exchange empties the list, so that nothing is booked twice and results that arrive
    // meanwhile wait for the next booking. Both steps below share the booking, one to fill in the
    // answers and one to read them.
    const auto booking = std::make_shared<Booking>(Booking{std::exchange(results, {}), {}});
    const auto book = [&asked = office, booking] {
        // Answers are in the order of the results, since they are matched by index later. A result
        // without a user has no account to book to and is its own answer.
        for (const PlayerMatchResult& result : booking->results)
            booking->answers.push_back(result.userID.empty() ? ToJson(result) : BookMatchResult(asked, result));
    };
    // The match may be gone when the answer comes, so life is checked before anything of this
    // object is touched. The logger is captured by itself, so that an error is reported even then.
    const auto tell = [this, &logger = office.logger, isHere = std::weak_ptr(life),
                       booking](const std::exception_ptr& error) {
        if (error) Guard(logger, "OnlineMatch.BookResults", [&] { std::rethrow_exception(error); });
        if (isHere.expired()) return;
        for (std::size_t at = 0; at < booking->results.size(); ++at) {
            const PlayerMatchResult& result = booking->results[at];
            // After an error the answers may be incomplete, so none is read and every result is
            // reported as failed.
            match.NotifyOfPlayerMatchResult(result.serverObjectID, result.userID, !error,
                                            error ? "Backend/NotNow" : booking->answers[at]);
        }
    };
    errands.Run([&asked = office, book] { asked.Do(book); }, tell);
}

// The work may run after this object is gone, so callers capture copies and not this.
void OnlineMatch::AskOffice(std::function<void(Office& asked)> work) {
    errands.Run([&asked = office, work = std::move(work)] { asked.Do([&] { work(asked); }); });
}

// Answers from what Add has stored, without asking the office again.
void OnlineMatch::StartGetPlayerDetailsForPlayer(int actorNumber, const std::string& userID) {
    const auto player = players.find(actorNumber);
    if (player != players.end()) match.StorePlayerDetails(actorNumber, userID, player->second.details);
}

// It comes when the match is over.
void OnlineMatch::LogMatchData(const MatchData& data) {
    // Hands over the fresh results before the ones that have waited. The start is divided as in
    // the constructor, so that it names the same match.
    BookResults();
    AskOffice([id = room.id, start = room.matchTime / 1000, data](Office& asked) {
        BookOpenResults(asked, id, start);
        KeepMatchData(asked, data);
    });
}

}  // namespace zandrel
