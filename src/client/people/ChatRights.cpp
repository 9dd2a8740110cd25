/*
 * Decides whether the player may chat, from the configuration, the age, the player's own setting
 * and the name.
 */
#include "client/people/ChatRights.h"

#include "accounts/DrovanBackendService.h"
#include "client/account/AgeSliderUI.h"
#include "client/app/GameManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

bool MayChatWithName(GameManager& hub) {
    const bool isOffered =
        hub.sharedGameManager->configurationManager->IsFlagEnabled(ConfigurationManager::Flag::ENABLE_CHAT);
    return isOffered && !IsUnder13(hub) && hub.playerPrefsManager->GetPrefInt(PlayerPrefKey::CHAT_DISABLED) == 0;
}

}  // namespace

bool IsChatDisabled(GameManager& hub) {
    return !MayChatWithName(hub) || hub.backendService->GetUserName().empty();
}

// Whoever meets the conditions but has no name gets true here and from IsChatDisabled, so a caller
// can ask for a name instead of refusing.
bool LacksOnlyNameToChat(GameManager& hub) {
    return MayChatWithName(hub) && hub.backendService->GetUserName().empty();
}

}  // namespace zandrel
