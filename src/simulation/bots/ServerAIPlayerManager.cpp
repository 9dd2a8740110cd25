/*
 * Keeps the number of bots in a match at a target and decides who they are. Each adjustment counts
 * bots and people, derives the target from the mode, the time and the wished number, then creates
 * or removes the difference. New bots get a type, a character, an ability and a name, mostly by
 * random draws. The character draw relies on two parallel lists, roles and rising thresholds,
 * which must be filled together. ResetState clears the used names and draws a new royale size.
 */
#include "simulation/bots/ServerAIPlayerManager.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>

#include "core/LoggerBase.h"
#include "core/Rounding.h"
#include "core/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/players/PlayerLoadout.h"
#include "rules/players/SharedPlayerComponent.h"
#include "simulation/bots/ServerPlayerAIComponent.h"
#include "simulation/match/ITeamChooser.h"
#include "simulation/match/MatchRoom.h"
#include "simulation/match/ServerTeamManagerV2.h"
#include "simulation/players/PlayerComponent.h"
#include "simulation/replication/ObjectNetworkHandler.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"

namespace zandrel {

namespace {

constexpr const char* BOT_NAMES_FILE = "GameData/botnames.txt";
// Used for each team when no number of bots is wished for.
constexpr int NUM_PER_SIDE = 5;
// People and bots together: three people leave one place for a bot.
constexpr int NUM_DEFENDERS = 4;
/// Whom somebody meets who plays for the first time, and wins one in five times.
constexpr int NUM_IN_FIRST_MATCH = 7;
/// Seconds before the room closes during which a royale fills up.
constexpr float TIME_OF_FILLING = 60;

/// The characters that bots play.
constexpr std::array AI_PLAYER_ROLES{ObjectType::WIZARD,       ObjectType::ARCHER,    ObjectType::WARRIOR,
                                     ObjectType::ICE_PRINCESS, ObjectType::NINJA,     ObjectType::ROGUE,
                                     ObjectType::AZTEC,        ObjectType::MECHANIC,  ObjectType::SHAMAN,
                                     ObjectType::FALCONER,     ObjectType::ALCHEMIST, ObjectType::REAPER};

}  // namespace

ServerAIPlayerManager::ServerAIPlayerManager(ZandrelManager& manager) : ServerManager(manager) {
    if (const auto text = zandrelManager.LoadResourceTextFile(BOT_NAMES_FILE)) {
        // What follows the last line is no name.
        for (const std::string_view name : Split(*text, '\n')) {
            if (!name.empty()) botNames.emplace_back(name);
        }
    } else {
        Log().Error("Error reading bot name list. Server will fallback to generated ids.");
    }
    // The rarer a character, the fewer bots play it.
    int total = 0;
    // Each role adds its weight to a running total, which becomes its threshold. Weights 3, 2 and
    // 1 give the thresholds 3, 5 and 6.
    roles.assign(AI_PLAYER_ROLES.begin(), AI_PLAYER_ROLES.end());
    for (const ObjectType role : roles) {
        // Below 0 for a rarity that only a later version knows.
        total += std::max(0, static_cast<int>(RarityType::LEVEL6) + 1 - static_cast<int>(Data().GetRarityType(role)));
        aiPlayerRoleWeightThresholds.push_back(total);
    }
}

// Gives all characters the same chance: each threshold is the index of its role, so with three
// roles the draw goes from 0 to 2 and each number hits its own role. Both lists are cleared first
// to keep them parallel.
void ServerAIPlayerManager::PlayAllCharacters() {
    roles.clear();
    aiPlayerRoleWeightThresholds.clear();
    for (const auto& [type, character] : Data().characters) {
        aiPlayerRoleWeightThresholds.push_back(static_cast<int>(roles.size()));
        roles.push_back(type);
    }
}

void ServerAIPlayerManager::ResetState() {
    usedBotNames.clear();
    lastEnsureCorrectNumberOfAIPlayersTime = 0;
    randNumAIPlayersForRoyale =
        Shared().simpleRNG.GetIntFromInclusiveRange(MIN_NUM_AI_PLAYERS_FOR_ROYALE, MAX_NUM_AI_PLAYERS_FOR_ROYALE);
}

// --- How many ------------------------------------------------------------------------------------------------------

void ServerAIPlayerManager::SetNumberOfBots(int numBots) {
    // Kept at 0 or above, because clamp needs an upper bound that is not below the lower one. With
    // 10 places and 4 people a wish for 8 becomes 6. A stored 0 later counts as no wish.
    const int room = std::max(zandrelManager.matchRoom->NumPlaces() - zandrelManager.GetCountOfHumanPlayers(), 0);
    Shared().roomProperties.numBots = static_cast<std::uint16_t>(std::clamp(numBots, 0, room));
}

int ServerAIPlayerManager::CountPeople() const {
    return zandrelManager.GetCountOfHumanPlayers() + numStandIns;
}

int ServerAIPlayerManager::EnsureCorrectNumberOfAIPlayers() {
    const NetworkGameState state = Shared().currentGameState;
    const bool isOpen = state == NetworkGameState::WAITING_FOR_PLAYERS ||
                        (state == NetworkGameState::PLAYING && Shared().IsDefenseMode());
    // Players that come and go lead back here.
    if (!isOpen || ensureCorrectNumberOfAIPlayersIsRunning) return 0;
    ensureCorrectNumberOfAIPlayersIsRunning = true;
    int changed = 0;
    // The flag is reset after this call. An exception that got past it would leave the flag set,
    // and all later adjustments would return at once.
    Guard(Log(), "ServerAIPlayerManager", [&] { changed = AdjustNumberOfBots(); });
    ensureCorrectNumberOfAIPlayersIsRunning = false;
    return changed;
}

int ServerAIPlayerManager::AdjustNumberOfBots() {
    lastEnsureCorrectNumberOfAIPlayersTime = zandrelManager.serverTime;
    // Such a room is left alone altogether: bots that are already in it are not removed either.
    if (Shared().isPrivateRoom && !zandrelManager.includeBots) return 0;
    if (zandrelManager.networkRoomMode == NetworkRoomMode::RVB) {
        const int wished = Shared().roomProperties.numBots;
        // An odd wish is rounded down, so 7 gives 3 for each side. This number includes the people
        // of the team.
        const int numPerSide = wished != 0 ? wished / 2 : NUM_PER_SIDE;
        return EnsureCorrectNumberOfAIPlayersForTeam(numPerSide, SharedGameManager::LUMA_TEAM_ID) +
               EnsureCorrectNumberOfAIPlayersForTeam(numPerSide, SharedGameManager::SOLA_TEAM_ID);
    }
    std::vector<int> botIDs;
    int numHumans = 0;
    for (const auto& [actorNumber, player] : zandrelManager.playerComponents) {
        if (player->isServerAIPlayer) {
            botIDs.push_back(actorNumber);
        } else if (!player->sharedPlayerComponent->IsSpectator()) {
            // Spectators take no bot's place, so they are left out.
            ++numHumans;
        }
    }
    Target target = GetTarget(static_cast<int>(botIDs.size()), numHumans);
    // The mode sets the wish, and the free places limit it. The order matters, as rounding up to
    // whole teams could otherwise exceed the room.
    target.numBots = ToWholeTeams(target.numBots, std::max(zandrelManager.matchRoom->NumPlaces() - numHumans, 0));
    const std::string teamName = Shared().IsDefenseMode()
                                     ? zandrelManager.serverTeamManager->GetNameForTeam(SharedGameManager::LUMA_TEAM_ID)
                                     : std::string();
    return CreateOrRemove(std::move(botIDs), target, teamName);
}

ServerAIPlayerManager::Target ServerAIPlayerManager::GetTarget(int numBots, int numHumans) const {
    const int wished = Shared().roomProperties.numBots;
    // A wished number of 0 means that nobody asked, and the mode's own number holds.
    const auto orWished = [&](int number) { return wished != 0 ? wished : number; };
    switch (zandrelManager.networkRoomMode) {
        case NetworkRoomMode::ROYALE_MODE:
            return GetTargetForRoyale(numBots, numHumans);
        case NetworkRoomMode::DEFENSE:
            // People replace bots one for one here, and a wished number has no influence.
            return {std::max(0, NUM_DEFENDERS - numHumans), true};
        case NetworkRoomMode::ROYALE_TRAINING:
            return {orWished(2), false};
        case NetworkRoomMode::GOLD_TRAINING:
            return {orWished(5), false};
        case NetworkRoomMode::TUTORIAL:
            return {0, false};
        default:
            return {orWished(std::max(0, MAX_NUM_AI_PLAYERS - numHumans)), true};
    }
}

// Few at first; the rest come in the last minute before the room closes, and make whole teams with the people.
ServerAIPlayerManager::Target ServerAIPlayerManager::GetTargetForRoyale(int numBots, int numHumans) const {
    if (zandrelManager.isBotMatch) return {NUM_IN_FIRST_MATCH, false};
    // Seconds until the room closes, not until the mode ends; 0 once it has closed.
    const float remaining =
        std::max(Shared().modeEndTime - zandrelManager.serverTime - zandrelManager.matchRoom->GetCloseRoomTime(), 0.0F);
    if (remaining >= TIME_OF_FILLING) return {3, false};
    int wanted = randNumAIPlayersForRoyale;
    const int teamSize = zandrelManager.serverTeamManager->TeamSize();
    // Rounds people and bots together down to full teams, then takes the people off. With 10
    // wanted, 3 people and teams of 4, 13 becomes 12, which leaves 9 bots. The result can be
    // negative when there are too few for one team; the maximum below absorbs that.
    if (teamSize >= 2) wanted = teamSize * ((wanted + numHumans) / teamSize) - numHumans;
    // Stands after the rounding, so a wished number is taken as it is.
    if (Shared().roomProperties.numBots != 0) wanted = Shared().roomProperties.numBots;
    // The share grows evenly over the last minute: with 15 seconds left and 12 wanted, three
    // quarters or 9 bots should be there.
    const int sofar = RoundHalfToEven((1 - remaining / TIME_OF_FILLING) * static_cast<float>(wanted));
    // Does not go below the bots already present, so the early ones stay while the share is still
    // smaller. The limit of free places is applied later and can still lower it.
    return {std::max(numBots, sofar), true};
}

/// Nobody meets half a team of bots, unless somebody has asked for a number of them. A royale counts its own.
int ServerAIPlayerManager::ToWholeTeams(int numBots, int mostBots) const {
    const int teamSize = zandrelManager.serverTeamManager->TeamSize();
    const bool areWhole = teamSize < 2 || Shared().IsDefenseMode() || Shared().roomProperties.numBots != 0 ||
                          zandrelManager.networkRoomMode == NetworkRoomMode::ROYALE_MODE;
    // In these cases the number is only limited, not rounded.
    if (areWhole || numBots == 0 || !zandrelManager.teamChooser) return std::min(numBots, mostBots);
    const int besidePeople = zandrelManager.teamChooser->CountPlacesForBots();
    // Places beside people are filled first, and the rest is rounded up to teams. With teams of 4,
    // 9 bots and 2 such places, 7 remain and make 2 teams, so 10 bots result if there is room for
    // them.
    const int numTeams = (std::max(numBots - besidePeople, 0) + teamSize - 1) / teamSize;
    // Rounded down, as a team that does not fit completely is not begun. With at most 9 bots in
    // the same example only one team fits, and 6 bots result.
    const int mostTeams = std::max(mostBots - besidePeople, 0) / teamSize;
    return std::min(besidePeople + teamSize * std::min(numTeams, mostTeams), mostBots);
}

int ServerAIPlayerManager::EnsureCorrectNumberOfAIPlayersForTeam(int numPerSide, std::uint16_t teamID) {
    std::vector<int> botIDs;
    int numHumans = 0;
    for (const auto& [actorNumber, player] : zandrelManager.playerComponents) {
        if (player->objectNetworkHandler->teamID != teamID) continue;
        if (player->isServerAIPlayer) {
            botIDs.push_back(actorNumber);
        } else {
            ++numHumans;
        }
    }
    // With 5 for each side and 2 people in this team, 3 bots are wanted.
    return CreateOrRemove(std::move(botIDs), {std::max(0, numPerSide - numHumans), true},
                          Shared().GetPredefinedTeamName(teamID));
}

int ServerAIPlayerManager::CreateOrRemove(std::vector<int> botIDs, const Target& target, const std::string& teamName) {
    // The target must not be negative: more removals than bots would make the resize below fill
    // the list with ids of 0.
    const int difference = target.numBots - static_cast<int>(botIDs.size());
    if (difference > 0) CreateServerAIPlayers(difference, 1, teamName, target.allowSmartBots);
    if (difference < 0) {
        // The highest ids go first. With bots 3, 7 and 5 and a target of 1, the list becomes 7, 5,
        // 3, is cut to two, and bot 3 stays.
        std::sort(botIDs.begin(), botIDs.end(), std::greater<>());
        botIDs.resize(static_cast<std::size_t>(-difference));
        for (const int id : botIDs)
            zandrelManager.objectManager->RemovePlayerObject(id, true);
    }
    // The size of the wanted change; creation can stop earlier when it gets no id.
    return std::abs(difference);
}

// --- Who -----------------------------------------------------------------------------------------------------------

void ServerAIPlayerManager::CreateServerAIPlayers(int numAIPlayersToCreate, int metaLevel, const std::string& teamName,
                                                  bool allowSmartBots) {
    constexpr double PROBABILITY_OF_SKIN = 0.1;
    for (int place = 0; place < numAIPlayersToCreate; ++place) {
        PlayerLoadout loadout;
        loadout.selectedCharacter = GetWeightedRandomAIPlayerType();
        loadout.selectedAbility = SelectRandomAIPlayerAbility();
        // Chosen before the id and the name, since both depend on whether the bot is smart.
        const ServerAIType type = ChooseType(place, allowSmartBots);
        const bool isSmart = type != ServerAIType::DUMB_BOT;
        const std::uint16_t id = zandrelManager.GetNewAIPlayerServerObjectID(isSmart);
        // An id of 0 ends the whole batch; the bots made so far remain.
        if (id == 0) return;
        PlayerAdmission admission;
        admission.actorNumber = id;
        admission.nickName = GetRandomBotName(type, loadout.selectedCharacter, id);
        // The type is tested first, so a dumb bot uses up no number of simpleRNG.
        if (isSmart && Shared().simpleRNG.GetUniform() < PROBABILITY_OF_SKIN) loadout.skinId = 1;
        admission.teamName = teamName;
        admission.isServerAIPlayer = true;
        admission.metaLevel = metaLevel;
        admission.serverAIType = type;
        zandrelManager.objectManager->CreatePlayerObject(admission, loadout);
    }
}

// The order of the tests is the order of precedence: a bot match overrides the teams, and these
// override the permission for smart bots. The place counts within one batch, so each batch of a
// bot match starts with a MEDIUM_RUK.
ServerAIType ServerAIPlayerManager::ChooseType(int place, bool allowSmartBots) {
    if (zandrelManager.isBotMatch) return place == 0 ? ServerAIType::MEDIUM_RUK : ServerAIType::DUMB_BOT;
    if (Shared().HasRedAndBlueTeams()) return ServerAIType::CHANGING_TOVVEL;
    // With simplified controls the random choice below is made even when smart bots are not
    // allowed.
    if (!Shared().useSimplifiedControls && !allowSmartBots) return ServerAIType::DUMB_BOT;
    return ServerPlayerAIComponent::GetRandomServerAIType(Shared().simpleRNG);
}

ObjectType ServerAIPlayerManager::GetWeightedRandomAIPlayerType() {
    // Both ends are included, and there must be at least one threshold. With 3, 5 and 6, a draw of
    // 0 to 3 gives the first role, 4 or 5 the second and 6 the third.
    const int drawn = Shared().simpleRNG.GetIntFromInclusiveRange(0, aiPlayerRoleWeightThresholds.back());
    const auto chosen =
        std::lower_bound(aiPlayerRoleWeightThresholds.begin(), aiPlayerRoleWeightThresholds.end(), drawn);
    return roles[static_cast<std::size_t>(chosen - aiPlayerRoleWeightThresholds.begin())];
}

AbilityType ServerAIPlayerManager::SelectRandomAIPlayerAbility() {
    return Shared().configurationManager->GetAbilityType(
        Data().GetRandomPossibleItemForDroppedItem(ObjectType::DROPPED_ITEM_COMMON));
}

std::string ServerAIPlayerManager::GetRandomBotName(ServerAIType type, ObjectType characterType, int fallbackID) {
    constexpr int TRIES = 1000;
    // These names are not entered in usedBotNames, so the check for repetition below does not
    // cover them.
    if (ServerPlayerAIComponent::IsSmartBot(type)) return Shared().ChooseRandomPlayerName(characterType);
    // The limit ends the search when nearly all names are taken; an empty list goes straight to
    // the fallback.
    for (int tried = 0; tried < TRIES && !botNames.empty(); ++tried) {
        // Drawn from another generator than the rest, so the number of tries does not shift what
        // simpleRNG gives next.
        const std::string& name = zandrelManager.unsyncedRNG.Pick(botNames);
        // The insertion succeeds only for a name not used since the last ResetState; removing a
        // bot here does not free its name.
        if (usedBotNames.insert(name).second) return name;
    }
    return "bot" + std::to_string(fallbackID);
}

}  // namespace zandrel
