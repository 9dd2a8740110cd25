#pragma once

#include <vector>

#include "client/metagame/ModeInformation.h"
#include "client/ui/DialogContent.h"

namespace zandrel {

/// What can be played, a card for each mode with a button for each size of a team.
class ModeSelectionController final : public DialogContent {
public:
    static const Template LOOK;

    /// Makes the cards.
    void Build();

private:
    void AddCard(SceneObject& row, NetworkRoomMode roomMode, const std::vector<ModeInformation>& modes);
    void ApplyConfig(const ModeInformation& mode);
};

}  // namespace zandrel
