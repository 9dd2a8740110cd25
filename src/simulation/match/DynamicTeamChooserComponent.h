#pragma once

#include <string>

#include "simulation/match/ITeamChooser.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

/// Forms teams while players come: together by name, alone on request, the others where there is room.
class DynamicTeamChooserComponent : public IOComponent, public ITeamChooser {
public:
    const IReadOnlyServerTeamData* ChooseTeam(std::uint16_t serverObjectID, bool isServerAIPlayer,
                                              const std::string& teamName) override;
    void PlaceOnTeam(PlayerComponent& player) override;
    bool IsTeamValid(const PlayerComponent& player) const override;
    int CountPlacesForBots() const override;

private:
    const IReadOnlyServerTeamData* JoinNamedTeam(std::uint16_t serverObjectID, const std::string& teamName);
    const IReadOnlyServerTeamData* CreateTeam(const std::string& key);
    const IReadOnlyServerTeamData* FindExistingTeamWithSpace(bool isServerAIPlayer) const;
    std::string GenerateUniqueTeamName();
};

}  // namespace zandrel
