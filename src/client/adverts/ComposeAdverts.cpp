/*
 * Puts both advert managers into `hub.adverts` and then offers the lobby two prompts. The prompts
 * keep a reference to the hub and look the manager up at each call, so `lobbyUIManager` must exist
 * beforehand and the hub must outlive them.
 */
#include "client/adverts/AdvertDialogs.h"
#include "client/adverts/Adverts.h"
#include "client/adverts/RewardedAdManager.h"
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void ComposeAdverts(GameManager& hub) {
    hub.adverts->rewardedAdManager = hub.Make<RewardedAdManager>(hub);
    hub.adverts->matchEndRewardedAdChestManager = hub.Make<MatchEndRewardedAdChestManager>(hub);
    LobbyPrompts& prompts = hub.lobbyUIManager->prompts;
    prompts.Offer(LobbyPrompt::KEYS_REFILL, [&hub] { return ShowKeysRefillDialogIfNeeded(hub); });
    prompts.Offer(LobbyPrompt::MATCH_END_CHEST, [&hub] {
        return hub.adverts->matchEndRewardedAdChestManager->ShowMatchEndRewardedAdChestDialogIfNeeded();
    });
}

}  // namespace zandrel
