/*
 * Decides whether the player may chat, names the paths of channels and creates them. The rights
 * come from the account state and from ChatRights, while the accepted warning and the count of
 * rude messages lie in the player prefs. Callers go through OpenChat, which puts the first-time
 * warning before the chat when it has not been accepted yet. ChatIO raises the count through
 * IncrementSwearsThisSession.
 */
#include "client/people/ChatManager.h"

#include <algorithm>
#include <array>
#include <utility>

#include "UserState.pb.h"

#include "accounts/DrovanBackendService.h"
#include "accounts/UserStateManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/TimeManager.h"
#include "client/people/ChatIO.h"
#include "client/people/ChatRights.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogManager.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"

namespace zandrel {

namespace {

// Indexed by the value of ChatCategory, so the order must stay that of the enum. Renaming an entry
// changes the path and so leads to another channel.
constexpr std::array CATEGORY_NAMES{"None", "Game", "Team", "Alliance", "Friend"};
constexpr std::size_t ID_LETTERS = 15;  // no two accounts share them

}  // namespace

ChatManager::ChatManager(GameManager& hub) : ClientManager(hub) {
    // The prefs hold the count, so it is set to 0 here to begin anew with each manager.
    ClearSwearsThisSession();
}

std::unique_ptr<ChatIO> ChatManager::CreateChatIO(ChatCategory category, const std::string& identifier,
                                                  bool ignoreMutedSenders, std::uint32_t messageLimit,
                                                  bool isOffline) const {
    return std::make_unique<ChatIO>(gameManager, GenerateChatPath(category, identifier), ignoreMutedSenders,
                                    messageLimit, isOffline);
}

std::string ChatManager::GenerateChatPath(ChatCategory category, const std::string& identifier) {
    // Team with the identifier "abc" gives "chat/Team/abc".
    return std::string("chat/") + CATEGORY_NAMES.at(static_cast<std::size_t>(category)) + "/" + identifier;
}

std::string ChatManager::GenerateCompositeIdIdentifier(const std::string& userIdA, const std::string& userIdB) {
    // Sorting makes the result independent of who asks: "b" and "a" give "a_b", just as "a" and
    // "b" do. The full ids are compared before they are cut.
    const auto& [first, second] = std::minmax(userIdA, userIdB);
    return first.substr(0, ID_LETTERS) + "_" + second.substr(0, ID_LETTERS);
}

bool ChatManager::LacksOnlyName() const {
    return LacksOnlyNameToChat(gameManager);
}

bool ChatManager::IsChatDisabled() const {
    // The namespace is needed, as the bare name would find this method and not the free function.
    return zandrel::IsChatDisabled(gameManager);
}

bool ChatManager::IsChatBanned() const {
    const std::int64_t end = gameManager.userStateManager->State().banstate().chatbanexpirationseconds();
    // The state holds seconds and ChatBanData milliseconds, hence the factor. Without a ban the
    // field is 0, which has long expired.
    return !ChatBanData{end * 1000}.isExpired(gameManager.timeManager->UnixMillisecondsNow());
}

bool ChatManager::HadFirstTimeChatWarning() const {
    return gameManager.playerPrefsManager->GetPrefInt(PlayerPrefKey::HAD_FIRST_TIME_CHAT_WARNING) > 0;
}

void ChatManager::DisplayFirstTimeWarningDialog(std::function<void()> accepted) const {
    const SceneObject& hub = gameManager.object;
    const SceneObject& dialog = gameManager.dialogManager->ShowOneButton(
        Translate(hub, "Chat/FirstTimeWarningTitle"), Translate(hub, "Chat/FirstTimeWarningMessage"),
        Translate(hub, "Generic/Accept"), [prefs = gameManager.playerPrefsManager, accepted = std::move(accepted)] {
            // The acceptance is stored before `accepted` runs, so a chat opened from there already
            // finds the warning as accepted. `accepted` is called unchecked and must not be empty.
            prefs->SetPrefInt(PlayerPrefKey::HAD_FIRST_TIME_CHAT_WARNING, 1);
            accepted();
        });
    const auto* accept = dialog.FindBelow<BasicButton>(SceneObject::Finding::ACTIVE);
    if (accept) hub.scene.System<Interface>().SetFocus(&accept->button);
}

void ChatManager::OpenChat(std::function<void()> open) const {
    // `open` runs either right now or later from the dialog, so what it captures must last until
    // then.
    HadFirstTimeChatWarning() ? open() : DisplayFirstTimeWarningDialog(std::move(open));
}

int ChatManager::IncrementSwearsThisSession() const {
    PlayerPrefsManager& prefs = *gameManager.playerPrefsManager;
    // Steps by one and returns the new count, which CheckForSwearsAndPunish needs, as it compares
    // with exact numbers.
    const int count = prefs.GetPrefInt(PlayerPrefKey::SWEARS_THIS_SESSION) + 1;
    prefs.SetPrefInt(PlayerPrefKey::SWEARS_THIS_SESSION, count);
    return count;
}

void ChatManager::ClearSwearsThisSession() const {
    gameManager.playerPrefsManager->SetPrefInt(PlayerPrefKey::SWEARS_THIS_SESSION, 0);
}

}  // namespace zandrel
