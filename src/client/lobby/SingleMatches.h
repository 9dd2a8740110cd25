#pragma once

#include <optional>
#include <string>

#include "client/app/ClientManager.h"
#include "client/metagame/ModeInformation.h"
#include "core/Signal.h"

namespace zandrel {

/// Matches of something else than what the player has chosen, which is chosen again in the next lobby:
/// `hub.singleMatches->RvBMatch()`.
class SingleMatches final : public ClientManagerBehaviour {
public:
    void HoldTheGoldMatch() { Play({NetworkRoomMode::HOLD_THE_GOLD, 2, ""}); }
    void RvBMatch() { Play({NetworkRoomMode::RVB, 4, ""}); }
    /// Without a stage: the next one that the player has not won yet.
    void DefenseMatch(const std::string& stageId);
    /// Alone, on a map that teaches something.
    void LoadTutorialMap(const std::string& mapFileName);
    void OnTutorialFinished();

    void OnCreated() override;

private:
    void Play(const ModeInformation& mode);

    std::optional<ModeInformation> chosen;  // while something else is played
    Subscription states;
};

}  // namespace zandrel
