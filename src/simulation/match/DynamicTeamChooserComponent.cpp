/*
 * Finds a team for a player in two steps: ChooseTeam picks or creates one, and PlaceOnTeam later
 * puts the player on the team whose id the player's object carries by then. An empty request leads
 * to a team with space or a new one, a request with the solo prefix to a new team, and other text
 * to a named team. The prefix stays in the team's name, where the search for space and the count
 * of bot places read it again. The teams themselves live in the server's team manager, and this
 * class keeps no state.
 */
#include "simulation/match/DynamicTeamChooserComponent.h"

#include <algorithm>
#include <array>
#include <fmt/format.h>

#include "core/LoggerBase.h"
#include "rules/match/TeamNames.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

// No entry may begin with the SOLO_TEAM or NAMED_TEAM prefix, or a generated team would be taken
// for one of those kinds.
constexpr std::array COOL_TEAM_NAMES{"PEGASUS", "HYDRA", "DRAGON", "PHOENIX",     "DJINN",   "GARGOYLE", "BASILISK",
                                     "CHIMERA", "TROLL", "SPHINX", "LYCANTHROPE", "GRYPHON", "MINOTAUR", "BANSHEE"};

}  // namespace

const IReadOnlyServerTeamData* DynamicTeamChooserComponent::ChooseTeam(std::uint16_t serverObjectID,
                                                                       bool isServerAIPlayer,
                                                                       const std::string& teamName) {
    if (teamName.empty()) {
        const IReadOnlyServerTeamData* existing = FindExistingTeamWithSpace(isServerAIPlayer);
        return existing ? existing : CreateTeam(GenerateUniqueTeamName());
    }
    // Only the prefix matters. The rest of the text is ignored, and the key is built from the
    // object id, so id 17 gives the prefix followed by 17.
    if (!teamName.starts_with(SOLO_TEAM)) return JoinNamedTeam(serverObjectID, teamName);
    // Bots may have stayed in the team of somebody who had this id before.
    const std::string key = fmt::format("{0}{1}", SOLO_TEAM, serverObjectID);
    return Zandrel().serverTeamManager->GetTeam(key) ? CreateTeam(GenerateUniqueTeamName()) : CreateTeam(key);
}

const IReadOnlyServerTeamData* DynamicTeamChooserComponent::JoinNamedTeam(std::uint16_t serverObjectID,
                                                                          const std::string& teamName) {
    const ServerTeamManagerV2& teams = *Zandrel().serverTeamManager;
    // The prefix keeps requested names apart from generated ones: asking for HYDRA07 does not lead
    // into a generated team of that name.
    const std::string key = fmt::format("{0}{1}", NAMED_TEAM, teamName);
    const IReadOnlyServerTeamData* team = teams.GetTeam(key);
    if (!team) return CreateTeam(key);
    if (team->PlayerComponents().size() >= teams.TeamSize()) {
        Log().Warn(
            "TEAMS: DynamicTeamChooser ChooseTeam cannot add player {0} because team is full, TeamName: {1} TeamSize: "
            "{2}",
            serverObjectID, team->TeamName(), teams.TeamSize());
        return nullptr;
    }
    // A team made by CreateTeam has its key as password and matches here. One with another
    // password gives null, as a full team does.
    return team->Password() == key ? team : nullptr;
}

// The exact name is the password.
const IReadOnlyServerTeamData* DynamicTeamChooserComponent::CreateTeam(const std::string& key) {
    return Zandrel().serverTeamManager->CreateTeam(key, key, true, 0);
}

const IReadOnlyServerTeamData* DynamicTeamChooserComponent::FindExistingTeamWithSpace(bool isServerAIPlayer) const {
    const ServerTeamManagerV2& teams = *Zandrel().serverTeamManager;
    // With one place per team no search is made, and ChooseTeam creates a team at once.
    if (teams.TeamSize() <= 1) return nullptr;
    for (const auto& [teamID, team] : teams.TeamIDToServerTeamDatas()) {
        // Named teams are skipped for people and bots alike, solo teams only for people.
        if (team->TeamName().starts_with(NAMED_TEAM)) continue;
        if (team->TeamName().starts_with(SOLO_TEAM) && !isServerAIPlayer) continue;
        // Bots make room for people.
        const auto& members = team->PlayerComponents();
        // In a team of 4 with 2 people and 2 bots, a bot counts 4 taken places and finds no room.
        // A person counts 2 and is let in, which works because PlaceOnTeam then exchanges a bot.
        const auto numTaken = std::count_if(members.begin(), members.end(), [&](const PlayerComponent* member) {
            return isServerAIPlayer || !member->isServerAIPlayer;
        });
        if (numTaken < teams.TeamSize()) return team.get();
    }
    return nullptr;
}

std::string DynamicTeamChooserComponent::GenerateUniqueTeamName() {
    // Bounds the search, so that it ends even when each name tried is taken.
    constexpr int TRIES = 1000;
    Random& generator = Zandrel().unsyncedRNG;
    std::string name;
    for (int tried = 0; tried < TRIES; ++tried) {
        const char* base = generator.Pick(COOL_TEAM_NAMES);
        // Pads the number to two digits, so 7 gives a name such as HYDRA07.
        name = fmt::format("{0}{1:02}", base, generator.Int(1, 100));
        if (!Zandrel().serverTeamManager->GetTeam(name)) return name;
    }
    return name;
}

void DynamicTeamChooserComponent::PlaceOnTeam(PlayerComponent& player) {
    ServerTeamManagerV2& teams = *Zandrel().serverTeamManager;
    // The object's teamID must have been set before this call; with an unknown id the player is
    // put on no team.
    const IReadOnlyServerTeamData* team = teams.GetTeam(player.gameObject->teamID);
    if (!team) return;
    const auto& members = team->PlayerComponents();
    const auto bot = std::find_if(members.begin(), members.end(),
                                  [](const PlayerComponent* member) { return member->isServerAIPlayer; });
    // A bot does not push out another bot, and a person does so only if the team has one.
    if (player.isServerAIPlayer || bot == members.end()) return teams.AddPlayerToTeam(player, false);
    // Taken before the exchange, which may change the member list and leave the iterator invalid.
    PlayerComponent& replaced = **bot;
    teams.ReplacePlayerOnTeam(replaced, player, true);
    // Last, because the bot's object is still needed for the exchange and for its id.
    Zandrel().objectManager->RemovePlayerObject(replaced.gameObject->serverObjectID, false);
}

int DynamicTeamChooserComponent::CountPlacesForBots() const {
    const ServerTeamManagerV2& teams = *Zandrel().serverTeamManager;
    int places = 0;
    for (const auto& [teamID, team] : teams.TeamIDToServerTeamDatas()) {
        const auto numPeople =
            static_cast<int>(std::ranges::count(team->PlayerComponents(), false, &PlayerComponent::isServerAIPlayer));
        // Bots already on a team are not subtracted, so this is the total number of bots wanted,
        // not of those still missing. With teams of 4, one person alone adds 3 and three people
        // add 1; a team without people adds nothing.
        if (numPeople > 0 && !team->TeamName().starts_with(NAMED_TEAM)) places += teams.TeamSize() - numPeople;
    }
    return places;
}

bool DynamicTeamChooserComponent::IsTeamValid(const PlayerComponent& player) const {
    return Zandrel().serverTeamManager->IsMember(player);
}

}  // namespace zandrel
