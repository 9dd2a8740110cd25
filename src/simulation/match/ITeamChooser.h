#pragma once

#include <cstdint>
#include <string>

namespace zandrel {

class IReadOnlyServerTeamData;
class PlayerComponent;

/// Decides on which team a new player plays.
class ITeamChooser {
public:
    virtual ~ITeamChooser() = default;

    /// None when there is no place.
    virtual const IReadOnlyServerTeamData* ChooseTeam(std::uint16_t serverObjectID, bool isServerAIPlayer,
                                                      const std::string& teamName) = 0;
    virtual void PlaceOnTeam(PlayerComponent& player) = 0;
    virtual bool IsTeamValid(const PlayerComponent& player) const = 0;
    /// Beside people.
    virtual int CountPlacesForBots() const { return 0; }
};

}  // namespace zandrel
