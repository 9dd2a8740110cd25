#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "protocol/NetworkRoomMode.h"
#include "schema/Types.h"

namespace zandrel {

class PrivateRoomLinkManager;
struct CreatePrivateGameModel;

/// What the player may choose to play: which mode the lobby begins with, which stage of a defense comes next, and the
/// dialogs for all of that.
class LobbyModes final : public ClientManager {
public:
    explicit LobbyModes(GameManager& hub);

    /// For who has chosen nothing yet.
    NetworkRoomMode DefaultRoomMode() const;
    /// The first stage of a defense that the player has not won.
    std::string NextStageId() const;
    /// Out of a match and into the next of its kind: practice after practice, and with friends who are in a private
    /// room or a team together with them.
    void PlayAgain();
    /// After a match or a room of somebody else: what the player likes, or else what is offered.
    void TakeOwnMode();
    /// By the owner of the team.
    bool IsModeChosenByOthers() const;
    /// Who takes part in a comparison of controls. Then there is nothing to choose.
    bool PlaysAlone() const { return playsAlone; }

    /// What is not named stays as it was chosen: the mode for `UNINITIALIZED`, the stage, and the size of a team for 0,
    /// as far as such teams are offered.
    void SetModeAndTeamSize(NetworkRoomMode mode, int teamSize, const std::optional<std::string>& stageId);

    /// With a model, for a private game. `whenClosed` may be none.
    void ShowModeSelectionDialog(std::shared_ptr<CreatePrivateGameModel> privateGame = {},
                                 std::function<void()> whenClosed = {});
    void ShowMapSelectionDialog(NetworkGameMode mode, std::shared_ptr<CreatePrivateGameModel> privateGame,
                                std::function<void()> whenClosed);

private:
    void TakeControls();
    void SetDefaultMode();
    void EnsureDesiredModeIsAvailable();
    void TakeNextStage();
    int FindTeamSize(NetworkRoomMode mode) const;

    bool playsAlone = false;
    bool hasDefaultMode = false;  // after all that the backend lets some players try
    std::string takenStageId;     // that the account has named last
    std::vector<Subscription> subscriptions;
};

/// Whom this room's managers are found by: `hub.lobby->modes`.
struct Lobby {
    LobbyModes* modes = nullptr;
    PrivateRoomLinkManager* privateRoomLinkManager = nullptr;
};

}  // namespace zandrel
