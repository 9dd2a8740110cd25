#pragma once

#include <map>
#include <string>
#include <vector>

#include "simulation/match/ITeamChooser.h"
#include "simulation/runtime/IOComponent.h"

namespace zandrel {

/// Spreads players evenly over the teams that the mode configures; who asks for the same name stays together.
class StaticTeamChooserComponent : public IOComponent, public ITeamChooser {
public:
    void UseComponentData(const ::ComponentData::ComponentData& data) override;

    const IReadOnlyServerTeamData* ChooseTeam(std::uint16_t serverObjectID, bool isServerAIPlayer,
                                              const std::string& teamName) override;
    void PlaceOnTeam(PlayerComponent& player) override;
    bool IsTeamValid(const PlayerComponent& player) const override;

private:
    std::vector<const IReadOnlyServerTeamData*> serverTeamDatas;
    std::map<std::string, const IReadOnlyServerTeamData*> playerTeamsToServerTeam;
};

}  // namespace zandrel
