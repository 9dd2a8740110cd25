/*
 * Sets up the reward checks and registers the panel for opening chests; the hub's rewards and
 * lobbyUIManager must already exist when it is called.
 */
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/rewards/OpenChestUI_NEW.h"
#include "client/rewards/RewardChecks.h"
#include "client/rewards/Rewards.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void ComposeRewards(GameManager& hub) {
    hub.rewards->rewardChecks = hub.Make<RewardChecks>(hub);
    hub.lobbyUIManager->AddPanel({OverlayState::OPEN_CHEST, OpenChestUI_NEW::LOOK, true});
}

}  // namespace zandrel
