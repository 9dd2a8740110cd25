#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/metagame/ModeRotationManager.h"

namespace zandrel {

class BasicButton;
class Image;
class LumoLocalization;
class Text;

/// One way to play, as a button of the mode dialog: a mode with a size of team.
class NetworkRoomConfig final : public ClientManagerBehaviour {
public:
    /// Above the button stands for how long it is still offered.
    NetworkRoomConfig(BasicButton& pressed, Text& timeLeft, NetworkRoomMode mode, int size);

    /// Looks anew whether it is offered today. With `forceAvailable` it can be chosen at any time.
    void Setup(bool forceAvailable);
    void ShowChosen(bool isChosen);

    /// How long it is still offered, or when it comes back; empty while it is there every day.
    std::string AvailabilityText() const;

    const NetworkRoomMode roomMode;
    const int teamSize;
    ModeRotationManager::ModeAvailabilityData availability;
    BasicButton& button;

private:
    void PopulateTeamIconContainer();
    void ShowColors() const;

    std::vector<Image*> teamIcons;
    Text& countdown;
    Image* chosenMark = nullptr;
    bool isAlwaysAvailable = false;
};

/// The two largest units at most, such as "2 days 5 hours" or "59 minutes".
std::string NicifyDateTime(LumoLocalization& texts, std::int64_t milliseconds);

/// `name` is the id of a text.
NetworkRoomConfig& AddNetworkRoomConfig(SceneObject& card, NetworkRoomMode mode, int teamSize, const char* name);

}  // namespace zandrel
