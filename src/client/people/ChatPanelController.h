#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "client/people/ChatData.h"
#include "client/people/ChatViewTimes.h"
#include "client/ui/UIController.h"
#include "core/Signal.h"

namespace zandrel {

class BasicButton;
class ChatMessageController;
class ScrollView;
class Text;
class TextField;
struct AllianceDoc;

/// What the player's team, alliance and friends write to each other in the lobby. It listens while it is closed, too,
/// and counts what is unread.
class ChatPanelController final : public UIController {
public:
    static const Template LOOK;

    ChatPanelController();
    ~ChatPanelController() override;

    void Init() override;
    void Show() override;
    void Hide() override;
    void OnFrame() override;

    /// Of all channels together.
    Signal<int> TotalNewMessagesCountChanged;
    void UpdateTotalUnreadMessageCount();

    void OnSendButtonClicked();
    void OnSettingsButtonClicked();
    /// Where alliances are found and founded.
    void OnAllianceButtonClicked();

private:
    // Laid out by `Build`.

    void Build();
    void BuildMessages();

    SceneObject* chatGroupContainer = nullptr;
    SceneObject* rightMessagePanel = nullptr;
    SceneObject* teamPlaceholder = nullptr;
    SceneObject* alliancePlaceholder = nullptr;
    Text* channelName = nullptr;  // in the bar, where the list has pictures only
    Text* emptyHint = nullptr;
    Text* unsentNotice = nullptr;
    ScrollView* messageList = nullptr;
    TextField* messageInput = nullptr;
    BasicButton* sendButton = nullptr;
    bool isSmall = false;

    // Channels

    void InitOnAuthChange();
    void OnUserDataLoaded();
    void OnGroup(ChatCategory category, const AllianceDoc* doc);
    void OnFriends(const AllianceDoc* doc);
    ChatData* Find(const std::string& path) const;
    ChatData& AddChatGroup(ChatCategory category, const std::string& path, const std::string& displayString);
    void OpenChannel(ChatData& data, const std::string& identifier);
    void CreateEntry(ChatData& data);
    void RemoveChatGroup(const std::string& path);
    void MoveToPlace(const ChatData& data);
    void ShowPresence(const std::string& playerId);
    void Rebuild();

    // What is unread

    int GetNumberOfUnreadChatMessages(const ChatData& data) const;
    void UpdateBadge(ChatData& data);
    void UpdateAllBadges();
    void ViewChatPath(ChatData& data);
    void NoteNewChannels();
    void SaveViewTimes();

    // What is said

    void OnMessageReceived(const ChatMessage& message, const std::string& path);
    void OnMessageRemoved(const ChatMessage& message, const std::string& path);
    void OnChatGroupSelected(const std::string& path);
    void SelectSomething();
    void ShowRightPanel(const SceneObject* shown) const;
    void FocusInput() const;
    void TurnInputTo(ChatData& data);
    void ReloadChatMessages();
    void CreateChatMessage(const ChatMessage& message);
    void AddMessageView();
    void ScrollToEnd() { framesToEnd = 3; }
    bool IsAtEnd() const;
    void OnAnswered(std::string text, bool isSent);
    void ShowWhatIsUnsent();
    void Report(const ChatMessageController& reported) const;

    std::vector<std::unique_ptr<ChatData>> _chatData;  // in the order of the list
    ChatData* _selectedChatGroupData = nullptr;
    ChatViewTimes viewTimes;
    double nextSave = 0;           // of them, while the chat is open: the game may end at any moment
    std::set<ChatCategory> known;  // what has been heard of since the player signed in
    std::vector<ChatMessageController*> messageViews;
    std::size_t numShown = 0;  // of them
    int framesToEnd = 0;       // what lies outside is not laid out before it comes near
    double _lastSendTime;
    /// What the player has said last. It stays in the field until it has arrived.
    struct Unsent {
        std::string text;
        std::string chatPath;
        bool hasFailed = false;
    };
    Unsent unsent;
    std::string inputPath;  // of the channel for which the field is
    std::vector<Subscription> news;
};

}  // namespace zandrel
