/*
 * Turns the sorted scores of the match into lines of a leaderboard and shows them. PlayerLines,
 * TeamLines, CampLines and PlacesAtDeath read the shared leaderboard and build plain values, and
 * ShowLines puts such values into scene objects that it keeps and uses again. During a match Show
 * picks players or teams and may cut the list; ShowPlaces draws the final table in full. Where the
 * score is the place at death, the final table follows a path of its own, which merges teammates
 * into one line.
 */
#include "client/hud/ScoreList.h"

#include <algorithm>
#include <map>

#include "client/app/GameManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/ItemPictures.h"
#include "engine/scene/SceneObject.h"
#include "rules/match/SharedGameManager.h"
#include "rules/match/SharedLeaderboardManager.h"

namespace zandrel {

namespace {

constexpr Color OWN_TEAM = Color::Hex(0x7FD0FF);
constexpr Color OTHER_TEAM = Color::Hex(0xFF8D80);

/// While the match goes on equal scores share the better rank: 1, 2, 2, 4. At its end whoever had it first is better.
template <class Entries>
std::vector<int> RanksOf(const Entries& entries, bool isOver) {
    // Entries must come sorted, since each is compared with its neighbour alone. With scores 9, 7,
    // 7, 5 the third takes over rank 2 from the one before, and the fourth gets index 3 + 1 = 4.
    std::vector<int> ranks;
    for (std::size_t index = 0; index < entries.size(); ++index) {
        const bool isTie = !isOver && index > 0 && entries[index].score == entries[index - 1].score;
        ranks.push_back(isTie ? ranks.back() : static_cast<int>(index) + 1);
    }
    return ranks;
}

/// Only the server knows which of two equal scores came first.
void PlaceAmongEqual(std::vector<ScoreUINEW::Values>& values, int ownPlace) {
    const auto own = std::ranges::find(values, true, &ScoreUINEW::Values::isOwn);
    // A place of 0 or one beyond the list changes nothing, nor does a list without an own line.
    const bool isPlace = ownPlace > 0 && static_cast<std::size_t>(ownPlace) <= values.size();
    if (own == values.end() || !isPlace) return;
    const auto place = values.begin() + ownPlace - 1;
    // Only lines of the same score may trade places; otherwise the order by score would break.
    if (place->score != own->score) return;
    // Rotating moves the own line and keeps the order of those it passes. With the own line B in
    // A, B, C, D and place 4, the result is A, C, D, B; the other branch moves it up in the same
    // way.
    own < place ? std::rotate(own, own + 1, place + 1) : std::rotate(place, own, own + 1);
    // Position and crown travelled along with the lines, so both are given out anew from the top.
    for (std::size_t index = 0; index < values.size(); ++index) {
        values[index].position = static_cast<int>(index) + 1;
        values[index].hasCrown = index == 0;
    }
}

}  // namespace

bool ScoreList::ShowsTeams() const {
    // With red and blue teams the list stays one of single players, and PlayerLines tells the
    // teams apart by colour.
    return gameManager.teamSize > 1 && !Shared().ShouldScoresBePlayerRankOnDeath() && !Shared().HasRedAndBlueTeams();
}

std::size_t ScoreList::Show(std::size_t mostLines) {
    const std::vector<ScoreUINEW::Values> values =
        ShowsTeams() ? TeamLines(mostLines, false) : PlayerLines(mostLines, false);
    ShowLines(values);
    return values.size();
}

std::optional<ScoreUINEW::Values> ScoreList::OwnLine() const {
    // A limit of 0 asks for the whole list, so the rank is found however far down the own line is.
    const std::vector<ScoreUINEW::Values> values = ShowsTeams() ? TeamLines(0, false) : PlayerLines(0, false);
    const auto own = std::ranges::find(values, true, &ScoreUINEW::Values::isOwn);
    return own == values.end() ? std::nullopt : std::optional(*own);
}

bool ScoreList::KnowsPlaces() const {
    if (!Shared().ShouldScoresBePlayerRankOnDeath()) return Shared().ShouldLeaderboardBeVisible();
    const std::vector<LeaderBoardScore> scores = Shared().sharedLeaderBoardManager->GetSortedScores();
    // In this kind of match the score is the place itself, so a 1 at the front means that a winner
    // is known.
    return !scores.empty() && scores.front().score == 1;
}

void ScoreList::ShowPlaces(int ownPlace) {
    // These lines already carry the place at death as their position, so there are no ties to
    // settle with the own place.
    if (Shared().ShouldScoresBePlayerRankOnDeath()) return ShowLines(PlacesAtDeath());
    std::vector<ScoreUINEW::Values> values = ShowsTeams() ? TeamLines(0, true) : PlayerLines(0, true);
    PlaceAmongEqual(values, ownPlace);
    ShowLines(values);
}

void ScoreList::ShowLines(const std::vector<ScoreUINEW::Values>& values) {
    // Lines are added but not removed: after 5 values and then 3, two lines stay in the list,
    // switched off, until they are needed again.
    while (lines.size() < values.size())
        lines.push_back(&object.Child(model).Get<ScoreUINEW>());
    // Forgotten first, because this time there may be no own line, or it may be another object.
    ownLine = nullptr;
    for (std::size_t index = 0; index < lines.size(); ++index) {
        lines[index]->object.SetActive(index < values.size());
        if (index >= values.size()) continue;
        lines[index]->SetValues(values[index]);
        if (values[index].isOwn) ownLine = &lines[index]->object;
    }
}

float ScoreList::WholeWidth() const {
    float width = 0;
    for (const ScoreUINEW* line : lines) {
        // Spare lines still hold old texts and must not widen the result.
        if (line->object.IsActive()) width = std::max(width, line->WholeWidth());
    }
    return width;
}

std::vector<ScoreUINEW::Values> ScoreList::CampLines(bool isOwnCamp) const {
    std::vector<ScoreUINEW::Values> values;
    for (const LeaderBoardScore& score : Shared().sharedLeaderBoardManager->GetSortedScores()) {
        const std::uint16_t team = gameManager.metagameManager->GetTeamIDForPlayer(score.playerID);
        if ((team == LocalTeam()) != isOwnCamp) continue;
        // The position counts within the camp: the best of each camp gets 1, whatever the other
        // camp has scored.
        values.push_back({
            .position = static_cast<int>(values.size()) + 1,
            .players = {Describe(score.playerID)},
            .color = ColorOf(team),
            .score = score.score,
            .isOwn = gameManager.IsLocalPlayerID(score.playerID),
        });
    }
    return values;
}

std::vector<ScoreUINEW::Values> ScoreList::PlayerLines(std::size_t mostLines, bool isOver) const {
    const std::vector<LeaderBoardScore> scores = Shared().sharedLeaderBoardManager->GetSortedScores();
    const std::vector<int> ranks = RanksOf(scores, isOver);
    // Without a local player -1 stands for nobody, and the list then starts at the top.
    const int localID = gameManager.localPlayer ? gameManager.localPlayer->ServerObjectID() : -1;
    const auto own = std::find_if(scores.begin(), scores.end(),
                                  [localID](const LeaderBoardScore& score) { return score.playerID == localID; });
    const std::size_t count = mostLines == 0 ? scores.size() : std::min(scores.size(), mostLines);
    std::size_t first = 0;
    if (own != scores.end()) {
        const auto place = static_cast<std::size_t>(own - scores.begin());
        // Shifts the window just far enough for the own line to be its last. With 5 lines and the
        // own one at index 7, it starts at 7 + 1 - 5 = 3 and shows indices 3 to 7. It cannot run
        // past the end, as it stops at an existing entry.
        first = place < count ? 0 : place + 1 - count;
    }
    std::vector<ScoreUINEW::Values> values;
    for (std::size_t index = first; index < first + count; ++index) {
        const LeaderBoardScore& score = scores[index];
        const bool isTeamGame = gameManager.teamSize > 1 || Shared().HasRedAndBlueTeams();
        values.push_back({
            .position = ranks[index],
            .players = {Describe(score.playerID)},
            .color = isTeamGame ? ColorOf(gameManager.metagameManager->GetTeamIDForPlayer(score.playerID)) : WHITE,
            .score = score.score,
            .built = score.itemsBuilt,
            .isOwn = score.playerID == localID,
            .hasCrown = index == 0,
        });
    }
    return values;
}

std::vector<ScoreUINEW::Values> ScoreList::TeamLines(std::size_t mostLines, bool isOver) const {
    const SharedLeaderboardManager& board = *Shared().sharedLeaderBoardManager;
    const std::vector<TeamScore> teams = board.GetSortedTeamScores();
    const std::vector<int> ranks = RanksOf(teams, isOver);
    // The map is sorted by player ID, so the names in a line keep their order when the scores of
    // teammates change.
    std::map<int, int> players;  // and what they have built; also those who have left: their team keeps its place
    for (const LeaderBoardScore& score : board.GetSortedScores())
        players[score.playerID] = score.itemsBuilt;
    std::vector<ScoreUINEW::Values> values;
    for (std::size_t index = 0; index < teams.size(); ++index) {
        const std::uint16_t team = teams[index].teamID;
        ScoreUINEW::Values line{.position = ranks[index], .color = ColorOf(team), .score = teams[index].score};
        line.isOwn = team == LocalTeam();
        line.hasCrown = index == 0;
        for (const auto& [id, numBuilt] : players) {
            if (gameManager.metagameManager->GetTeamIDForPlayer(id) != team) continue;
            line.players.push_back(Describe(id));
            line.built += numBuilt;
        }
        // A team for which no player was found is left out, while the others keep the ranks they
        // got above.
        if (!line.players.empty()) values.push_back(std::move(line));
    }
    if (mostLines == 0 || values.size() <= mostLines) return values;
    // The last line is kept for the own team.
    const auto own = std::find_if(values.begin(), values.end(), [](const auto& line) { return line.isOwn; });
    // The limit is at least 1 here, as 0 has returned above. With 3 lines and the own team sixth,
    // it swaps with the third and keeps its rank, so the lines may read 1, 2, 6.
    const auto last = values.begin() + static_cast<std::ptrdiff_t>(mostLines) - 1;
    if (own != values.end() && own > last) std::iter_swap(own, last);
    values.resize(mostLines);
    return values;
}

std::vector<ScoreUINEW::Values> ScoreList::PlacesAtDeath() const {
    const SharedLeaderboardManager& board = *Shared().sharedLeaderBoardManager;
    const int localID = gameManager.localPlayer ? gameManager.localPlayer->ServerObjectID() : -1;
    std::vector<ScoreUINEW::Values> values;
    // Grows together with the values, so that an index found in one is valid in the other.
    std::vector<std::uint16_t> teams;  // of the lines
    for (const LeaderBoardScore& score : board.GetSortedScores()) {
        const std::uint16_t team = gameManager.metagameManager->GetTeamIDForPlayer(score.playerID);
        const auto known = std::ranges::find(teams, team);
        // Players without a team share the same ID but do not belong together, so each of them
        // gets a line.
        const bool isTeammate =
            gameManager.teamSize > 1 && team != SharedGameManager::NO_TEAM_ID && known != teams.end();
        const auto place = isTeammate ? static_cast<std::size_t>(known - teams.begin()) : values.size();
        if (!isTeammate) {
            // The position comes from the first member met in the sorted scores; those who follow
            // add to the line without changing it.
            values.push_back({.position = score.score, .hasCrown = score.score == 1});
            teams.push_back(team);
        }
        ScoreUINEW::Values& line = values[place];
        line.players.push_back(Describe(score.playerID));
        // Here the shown score is the sum of eliminations: teammates with 3 and 2 make a line with
        // 5.
        line.score += score.kills;
        line.built += score.itemsBuilt;
        line.isOwn = line.isOwn || score.playerID == localID;
    }
    // Coloured last, because any member can make the line the own one.
    for (ScoreUINEW::Values& line : values)
        line.color = gameManager.teamSize <= 1 ? WHITE : line.isOwn ? OWN_TEAM : OTHER_TEAM;
    return values;
}

ScoreUINEW::Player ScoreList::Describe(int serverID) const {
    return {gameManager.GetPlayerNameFromID(serverID), DrawingOfPlayer(gameManager, serverID)};
}

Color ScoreList::ColorOf(std::uint16_t team) const {
    return team == LocalTeam() ? OWN_TEAM : OTHER_TEAM;
}

std::uint16_t ScoreList::LocalTeam() const {
    // Goes by the player being watched, so for a spectator the colours follow whoever is on the
    // screen.
    const PlayerHandler* watched = gameManager.GetPlayerBeingWatched();
    if (!watched) return SharedGameManager::NO_TEAM_ID;
    return gameManager.metagameManager->GetTeamIDForPlayer(watched->ServerObjectID());
}

}  // namespace zandrel
