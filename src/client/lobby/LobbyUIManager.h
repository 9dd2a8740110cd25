#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "client/metagame/ModeInformation.h"
#include "core/Signal.h"
#include "schema/Types.h"

namespace zandrel {

enum class UIState;

/// What the player wants to play and as whom, kept from run to run.
class LobbyUIManager final : public ClientManager {
public:
    explicit LobbyUIManager(GameManager& hub);

    /// Those that can be chosen, in the order of the catalogue.
    const std::vector<ObjectType>& Guardians() const { return guardians; }
    void SetDesiredCharacterType(ObjectType character);
    /// The one after it, or with -1 the one before.
    void StepCharacter(int step);

    std::vector<ModeInformation> OfferedModes() const;
    ModeInformation DesiredMode() const;
    void SetDesiredMode(const ModeInformation& mode);
    /// What the owner of the team has chosen, which is not the player's own wish.
    void FollowMode(const ModeInformation& mode);
    void ShowModeSelectionDialog();

    /// Another guardian or mode.
    Signal<> ChoiceChanged;

    void OnPlayReadyButtonHit();

private:
    void ReadPlayerPrefs();
    void ShowConnectionFailed();

    std::vector<ObjectType> guardians;
    Subscription interfaceStates;
};

}  // namespace zandrel
