#pragma once

#include <functional>
#include <string>

#include "client/app/AllianceType.h"

namespace zandrel {

class DataWrapper;
class GameManager;
class TextField;

/// Why the backend has refused something, in the player's words.
std::string ReasonOf(GameManager& hub, const DataWrapper& reply);

// What several screens do with another player. The callbacks may be none and hear whether it worked, after the player
// was told.

/// Makes a team first where there is none.
void InviteToTeam(GameManager& hub, const std::string& playerName, std::function<void(bool isInvited)> answered);

/// Already, since both sides have asked each other.
bool HasJoined(const GameManager& hub, AllianceType group, const std::string& playerName);
void AskToBeFriends(GameManager& hub, const std::string& playerName, std::function<void(bool isAsked)> answered = {});
/// For somebody whose name the player knows.
void ShowAddFriendDialog(GameManager& hub);
/// Makes a field complete the names of friends and of people met lately who do not belong to the group yet.
void CompleteNames(const GameManager& hub, TextField& field, AllianceType group);

}  // namespace zandrel
