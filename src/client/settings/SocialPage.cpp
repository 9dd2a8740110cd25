/*
 * Builds the social page, with the chat at the top and the notifications below it. The chat part
 * shows one of four things: a way to choose a name, a way to give the age, a hint for those under
 * 13, or the switch for the chat. It is built anew when the sign-in, the name or the account
 * details change. The notifications are built once, and their main switch then shows or hides the
 * topics and can be put back by the notifications manager.
 */
#include "accounts/DrovanBackendService.h"
#include "client/account/AgeSliderUI.h"
#include "client/account/NicknameFirst.h"
#include "client/app/ClientManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/questions/NotificationsManager.h"
#include "client/questions/Questions.h"
#include "client/settings/SettingsPages.h"
#include "client/ui/BasicButton.h"
#include "client/ui/BasicToggle.h"
#include "core/Ref.h"
#include "core/Signal.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Toggle.h"

namespace zandrel {

namespace {

/// What the backend can tell of while the game is closed.
constexpr const char* TOPICS[] = {"maxChestKey", "maxBonusKey", "daily"};

void AddChatSwitch(SceneObject& column, GameManager& hub) {
    PlayerPrefsManager& prefs = *hub.playerPrefsManager;
    Toggle& off = AddBasicToggle(column, Translate(column, "Settings/Social/TurnChatOff"));
    off.SetOnSilently(prefs.GetPrefInt(PlayerPrefKey::CHAT_DISABLED) != 0);
    // The switch is worded as turning the chat off, so on is stored as 1, meaning disabled, and
    // nothing is negated as it is for the sound.
    off.Changed.Add([&prefs](bool isOn) { prefs.SetPrefInt(PlayerPrefKey::CHAT_DISABLED, isOn ? 1 : 0); });
    AddPageHint(column, "Settings/Social/ChatExplanation");
}

/// Others know each other by their names, and the chat is for those who have one and are old enough.
void AddWay(SceneObject& column, const char* hintId, const char* buttonId, std::function<void()> go) {
    constexpr float WIDTH = 380;
    AddPageHint(column, hintId);
    SceneObject& row = column.Child("Ways");
    row.Add<RowLayout>();
    BasicButton& button = AddBasicButton(row, Translate(column, buttonId), style::MAIN_BUTTON);
    button.object.Add<LayoutSize>(WIDTH, std::nullopt);
    button.SetClickCallback(std::move(go));
}

/// Whether somebody can chat depends on who they are, and that can change while the page is there.
class ChatSettings final : public ClientManagerBehaviour {
public:
    void OnCreated() override {
        // This column stays for as long as the page does. Build replaces only the child within it,
        // so the place of the chat above the notifications is kept.
        object.Add<ColumnLayout>(style::GAP).align = LayoutAlign::FILL;
        authChanges = gameManager.backendService->onAuthStateChanged.Subscribe([this] { Build(); });
        nameChanges = gameManager.backendService->onUserNameChanged.Subscribe([this](const std::string&) { Build(); });
        ageChanges = gameManager.backendService->onAccountDetailsReceived.Subscribe([this](const auto&) { Build(); });
        Build();
    }

private:
    void Build() {
        // There is nothing to destroy the first time. Later the old content goes as a whole, since
        // another of the four cases may need quite different parts.
        if (content) content->Destroy();
        content = &object.Child("Content");
        content->Add<ColumnLayout>(style::GAP).align = LayoutAlign::FILL;
        // The order matters: a name is asked for before the age, and IsUnder13 is consulted only
        // once an age is stored. Somebody with neither is thus led through both, one after the
        // other.
        if (gameManager.backendService->GetUserName().empty()) {
            // Nothing is left to do after the name is chosen, as the rebuild is left to
            // onUserNameChanged.
            AddWay(*content, "Settings/Social/NoName", "NicknamePanel/PickANickname",
                   [&hub = gameManager] { WithNickname(hub, [] {}); });
        } else if (!gameManager.playerPrefsManager->prefs.HasKey(AgeSliderUI::KeyOfAge(gameManager))) {
            // The age is looked up in the preferences, which nothing here listens to, so the
            // answer itself has to call Build.
            AddWay(*content, "Settings/Social/TooYoung", "LoginRegister/AgeDialog/HowOldAreYou",
                   [this] { WithAge(gameManager, WhileOpen([this](bool) { Build(); })); });
        } else if (IsUnder13(gameManager)) {
            AddPageHint(*content, "Settings/Social/TooYoung");
        } else {
            AddChatSwitch(*content, gameManager);
        }
    }

    SceneObject* content = nullptr;
    Subscription authChanges;
    Subscription nameChanges;
    Subscription ageChanges;
};

void AddNotifications(SceneObject& column, GameManager& hub) {
    NotificationsManager& notifications = *hub.questions->notifications;
    // Returns before the heading, so that no empty section is left on the page.
    if (!notifications.NotificationsAvailable()) return;
    AddPageHeading(column, "Settings/Social/Notifications");
    Toggle& all = AddBasicToggle(column, Translate(column, "Settings/Social/NotificationsOn"));
    SceneObject& topics = column.Child("Topics");
    topics.Add<ColumnLayout>(style::GAP).align = LayoutAlign::FILL;
    for (const char* topic : TOPICS) {
        // The topic is both the key of the setting and the end of the text's id: "daily" is named
        // by "Settings/Social/daily". A new topic needs a text under such an id.
        Toggle& toggle = AddBasicToggle(topics, Translate(column, std::string("Settings/Social/") + topic));
        toggle.SetOnSilently(notifications.GetNotificationSetting(topic));
        toggle.Changed.Add([&notifications, topic](bool isOn) { notifications.SetNotificationSetting(topic, isOn); });
    }
    // The notifications manager keeps a copy of this and may call it when the page is gone, hence
    // the references that can be checked. Testing the switch is enough, as the topics lie on the
    // same page. Setting it silently keeps this from starting another request.
    const auto show = [shown = Ref<Toggle>(&all), rows = Ref<SceneObject>(&topics)](bool isOn) {
        if (!shown) return;
        shown->SetOnSilently(isOn);
        rows->SetActive(isOn);
    };
    // The first state goes the same way as later ones, so the topics are hidden from the start if
    // notifications are off.
    show(notifications.NotificationsEnabled());
    all.Changed.Add([&notifications, show](bool isOn) {
        // Goes back to the state before the click: if the player switched them on and this is
        // called, the switch is off again and the topics are hidden.
        const auto takeBack = [show, isOn] { show(!isOn); };
        // Has to come before the request. If the manager called `takeBack` at once, showing the
        // new state afterwards would undo it.
        show(isOn);
        isOn ? notifications.EnableNotifications(takeBack) : notifications.DisableNotification(takeBack);
    });
}

}  // namespace

void BuildSocialPage(SceneObject& page) {
    GameManager& hub = GameManager::Of(page.scene);
    SceneObject& column = AddPageList(page);
    AddPageHeading(column, "Settings/Social/Chat");
    column.Child("Chat").Add<ChatSettings>();
    AddNotifications(column, hub);
}

}  // namespace zandrel
