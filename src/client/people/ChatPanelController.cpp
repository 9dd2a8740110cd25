/*
 * Keeps the list of chat channels in step with the player's team, alliance and friends, and counts
 * what is unread in each. Events from the backend and the alliances add, replace or remove
 * ChatData entries, each of which has a list entry on the screen and, unless it is a placeholder,
 * an open channel. The vector is sorted, and the entries on the screen follow the same order.
 * Unread counts compare message times with the saved view times, so those must be read before a
 * channel can count as new or a badge can show anything.
 */
#include "client/people/ChatPanelController.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/app/TimeManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/ChatGroupController.h"
#include "client/people/ChatIO.h"
#include "client/people/ChatManager.h"
#include "client/people/MutedPlayers.h"
#include "client/people/People.h"
#include "client/people/PlayerDisc.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "engine/scene/Scene.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

// Stands in for the channel path while the player has no such group. An entry with this path gets
// no chatIO, and that is how other methods tell it from a real channel.
std::string PlaceholderPath(ChatCategory category) {
    return category == ChatCategory::Team ? "placeholder_Team" : "placeholder_Alliance";
}

const char* DisplayStringOf(ChatCategory category) {
    return category == ChatCategory::Team ? "Social/AllianceType/Team" : "Social/AllianceType/Alliance";
}

/// The others of a team; of an alliance its name.
std::string HintOf(const AllianceDoc& doc, ChatCategory category, const std::string& ownId) {
    if (category == ChatCategory::Alliance) return doc.allianceName;
    std::string names;
    for (const AllianceMember& member : doc.members) {
        // With the player, Bo and Cy joined and Di only invited, this gives "Bo, Cy". The comma is
        // put before a name only if another came earlier.
        if (member.HasJoined() && member.playerId != ownId) names += (names.empty() ? "" : ", ") + member.playerName;
    }
    // A player who is still alone in the team sees its name instead of an empty hint.
    return names.empty() ? doc.allianceName : names;
}

}  // namespace

// With minus infinity as the last time, any wait measured from it is already over before the first
// message.
ChatPanelController::ChatPanelController() : _lastSendTime(-std::numeric_limits<double>::infinity()) {
    Build();
}

ChatPanelController::~ChatPanelController() = default;

// The subscriptions are kept in `news`, since the panel listens while it is closed, too. The call
// at the end catches up with a sign-in that happened before anyone listened here.
void ChatPanelController::Init() {
    DrovanBackendService& backend = *gameManager.backendService;
    AllianceManager& alliances = *gameManager.people->allianceManager;
    news.push_back(backend.onAuthStateChanged.Subscribe([this] { InitOnAuthChange(); }));
    // The next player on this machine must not find the words of the one who left, neither in the
    // field nor waiting to be sent.
    news.push_back(backend.PlayerLeft.Subscribe([this] {
        unsent = {};
        messageInput->SetText("");
    }));
    news.push_back(backend.UserDataLoaded.Subscribe([this](const DataWrapper&) { OnUserDataLoaded(); }));
    news.push_back(backend.socialConnectionStatusChanged.Subscribe(
        [this](const std::string& playerId, const auto&) { ShowPresence(playerId); }));
    news.push_back(alliances.Listeners(AllianceType::TEAM).AllianceDataUpdated.Subscribe([this](const auto* doc) {
        OnGroup(ChatCategory::Team, doc);
    }));
    news.push_back(alliances.Listeners(AllianceType::ALLIANCE).AllianceDataUpdated.Subscribe([this](const auto* doc) {
        OnGroup(ChatCategory::Alliance, doc);
    }));
    news.push_back(
        alliances.Listeners(AllianceType::FRIENDS_LIST).AllianceDataUpdated.Subscribe([this](const auto* doc) {
            OnFriends(doc);
        }));
    // Muting changes both which messages count as unread and what the open channel shows, so both
    // are renewed.
    news.push_back(gameManager.people->mutedPlayers->onUserMuteChanged.Subscribe([this] {
        ReloadChatMessages();
        UpdateAllBadges();
    }));
    // Only a change between small and large needs another layout. Other changes of size leave the
    // objects, and what is selected, alone.
    news.push_back(gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](auto...) {
        if (isSmall != gameManager.screenManager->IsScreenSmall()) Rebuild();
    }));
    news.push_back(gameManager.lumoLocalization.OnLocalizationChanged.Subscribe([this] { Rebuild(); }));
    InitOnAuthChange();
}

void ChatPanelController::Show() {
    UIController::Show();
    viewTimes.DropChanges();
    // The hint of a friend who is away is an age worked out when it was set, so it has gone stale
    // while the panel was closed.
    for (const auto& data : _chatData)
        ShowPresence(data->friendId);
    SelectSomething();
}

void ChatPanelController::Hide() {
    // Comes before the save, so that what the player has just read is part of it. A placeholder
    // has no chatIO and nothing to mark as read.
    if (_selectedChatGroupData && _selectedChatGroupData->chatIO) ViewChatPath(*_selectedChatGroupData);
    UIController::Hide();
    SaveViewTimes();
    UpdateTotalUnreadMessageCount();
}

// --- Channels --------------------------------------------------------------------------------------------------------

void ChatPanelController::InitOnAuthChange() {
    // Nothing of the previous player may stay. The loop ends because RemoveChatGroup erases the
    // entry whose path it is given.
    while (!_chatData.empty())
        RemoveChatGroup(_chatData.back()->chatPath);
    viewTimes = {};
    known.clear();
    ShowRightPanel(nullptr);
    // If the data has come already, UserDataLoaded may not be raised again for this player, so the
    // work is done here.
    if (gameManager.backendService->IsUserDataLoaded()) OnUserDataLoaded();
}

void ChatPanelController::OnUserDataLoaded() {
    const AllianceManager& alliances = *gameManager.people->allianceManager;
    // Comes first: NoteNewChannels, which the calls below lead to, does nothing until the view
    // times are loaded.
    viewTimes.Read(gameManager.backendService->accountDetailsScriptData);
    OnGroup(ChatCategory::Team, alliances.GetAllianceDoc(AllianceType::TEAM));
    OnGroup(ChatCategory::Alliance, alliances.GetAllianceDoc(AllianceType::ALLIANCE));
    OnFriends(alliances.GetAllianceDoc(AllianceType::FRIENDS_LIST));
    NoteNewChannels();
    UpdateAllBadges();
}

// The result belongs to _chatData and is valid until RemoveChatGroup erases it. Moving the entry
// within the vector does not harm it, since the ChatData itself lives on the heap.
ChatData* ChatPanelController::Find(const std::string& path) const {
    const auto found = std::ranges::find(_chatData, path, &ChatData::chatPath);
    return found == _chatData.end() ? nullptr : found->get();
}

void ChatPanelController::OnGroup(ChatCategory category, const AllianceDoc* doc) {
    known.insert(category);
    const std::string path = doc ? ChatManager::GenerateChatPath(category, doc->allianceId) : PlaceholderPath(category);
    const auto before = std::ranges::find(_chatData, category, &ChatData::category);
    // Must be asked before the removal below, which clears _selectedChatGroupData.
    const bool wasSelected = before != _chatData.end() && before->get() == _selectedChatGroupData;
    // A different path means another group, or a change between a group and its placeholder. With
    // the same path, as when a member joins, the entry stays and only its hint is renewed.
    if (before != _chatData.end() && (*before)->chatPath != path) RemoveChatGroup((*before)->chatPath);
    ChatData* data = Find(path);
    if (!data) {
        data = &AddChatGroup(category, path, Translate(object, DisplayStringOf(category)));
        if (doc) OpenChannel(*data, doc->allianceId);
        NoteNewChannels();
    }
    data->hint =
        doc ? HintOf(*doc, category, gameManager.backendService->GetPlayerID())
            : Translate(object, category == ChatCategory::Team ? "Social/CreateTeam" : "ChatPanel/FindAlliance");
    data->chatGroupController->SetHint(data->hint);
    // The selected entry was replaced by another of the same category, so the new one takes over
    // the selection. When nothing was removed, _selectedChatGroupData is still set and this is
    // skipped.
    if (wasSelected && !_selectedChatGroupData && IsActive()) data->chatGroupController->Select();
}

void ChatPanelController::OnFriends(const AllianceDoc* doc) {
    known.insert(ChatCategory::Friend);
    const std::string ownId = gameManager.backendService->GetPlayerID();
    std::set<std::string> friendPaths;
    // No document counts as an empty list, which removes all friend channels below. If A and B had
    // channels and the document now names B and C, B is kept, C is added and A goes.
    for (const AllianceMember& member : doc ? doc->members : std::vector<AllianceMember>()) {
        if (!member.HasJoined() || member.playerId == ownId) continue;
        const std::string identifier = ChatManager::GenerateCompositeIdIdentifier(ownId, member.playerId);
        const std::string path = ChatManager::GenerateChatPath(ChatCategory::Friend, identifier);
        friendPaths.insert(path);
        if (Find(path)) continue;
        ChatData& data = AddChatGroup(ChatCategory::Friend, path, member.playerName);
        // Must be set before ShowPresence, which looks for the entry by friendId.
        data.friendId = member.playerId;
        ShowPresence(member.playerId);
        OpenChannel(data, identifier);
    }
    NoteNewChannels();
    // The paths are collected first because RemoveChatGroup erases from _chatData, which would
    // break a loop running over it.
    std::vector<std::string> gone;
    for (const auto& data : _chatData) {
        if (data->category == ChatCategory::Friend && !friendPaths.contains(data->chatPath))
            gone.push_back(data->chatPath);
    }
    for (const std::string& path : gone)
        RemoveChatGroup(path);
    if (!_selectedChatGroupData && IsActive()) SelectSomething();
}

ChatData& ChatPanelController::AddChatGroup(ChatCategory category, const std::string& path,
                                            const std::string& displayString) {
    ChatData& data = *_chatData.emplace_back(std::make_unique<ChatData>());
    data.category = category;
    data.chatPath = path;
    data.displayString = displayString;
    // The list entry has to exist before MoveToPlace, which sets its position among its siblings.
    CreateEntry(data);
    MoveToPlace(data);
    return data;
}

void ChatPanelController::OpenChannel(ChatData& data, const std::string& identifier) {
    data.chatIO = gameManager.people->chatManager->CreateChatIO(data.category, identifier, false);
    data.chatIO->SubscribeToMessages(
        true, [this](const ChatMessage& message, const std::string& path) { OnMessageReceived(message, path); },
        [this](const ChatMessage& message, const std::string& path) { OnMessageRemoved(message, path); });
    UpdateBadge(data);
}

// Serves new channels and Rebuild alike. Hint and unread count live in ChatData, so a fresh entry
// can show them at once.
void ChatPanelController::CreateEntry(ChatData& data) {
    auto& entry = chatGroupContainer->Child(ChatGroupController::LOOK).Get<ChatGroupController>();
    entry.Init(data.displayString, data.category, data.chatPath);
    entry.SetHint(data.hint);
    entry.UpdateNewMessageCount(data.unreadMessageCount);
    entry.Selected.Add([this](const std::string& path) { OnChatGroupSelected(path); });
    data.chatGroupController = &entry;
}

void ChatPanelController::RemoveChatGroup(const std::string& path) {
    const auto found = std::ranges::find(_chatData, path, &ChatData::chatPath);
    if (found == _chatData.end()) return;
    // The pointer does not own the entry and would dangle after the erase.
    if (found->get() == _selectedChatGroupData) _selectedChatGroupData = nullptr;
    (*found)->chatGroupController->object.Destroy();
    // The callers pass a reference to the chatPath of the very entry that goes, so `path` must not
    // be read after this.
    _chatData.erase(found);
    UpdateTotalUnreadMessageCount();
}

/// For another language or another screen.
void ChatPanelController::Rebuild() {
    if (object.IsDestroyed()) return;  // the next client has chosen its language before this one was gone
    const std::string written = messageInput->GetText();
    // These point to objects that are about to be destroyed.
    messageViews.clear();
    object.DestroyChildren();
    Build();
    for (const auto& data : _chatData) {
        // A friend's entry shows the player's name, which needs no translation.
        if (data->category == ChatCategory::Team || data->category == ChatCategory::Alliance)
            data->displayString = Translate(object, DisplayStringOf(data->category));
        CreateEntry(*data);
        ShowPresence(data->friendId);
    }
    if (IsActive()) SelectSomething();
    messageInput->SetText(written);  // with the focus, or the first key would replace it
}

/// Whatever has changed about it, the others are still in their order.
void ChatPanelController::MoveToPlace(const ChatData& moved) {
    const auto from = std::ranges::find(_chatData, &moved, &std::unique_ptr<ChatData>::get);
    // The entry is taken out before the search, since lower_bound needs the rest to be sorted and
    // this one may be out of place.
    std::unique_ptr<ChatData> data = std::move(*from);
    _chatData.erase(from);
    const auto comesBefore = [](const auto& one, const auto& other) { return one->CompareTo(*other) < 0; };
    const auto place = std::ranges::lower_bound(_chatData, data, comesBefore);
    // Place in the vector and place among the siblings are the same number: an entry that belongs
    // after one other gets 1. It is set before the insert, which moves `data` away and makes
    // `place` invalid.
    data->chatGroupController->object.SetSiblingIndex(static_cast<std::size_t>(place - _chatData.begin()));
    _chatData.insert(place, std::move(data));
}

void ChatPanelController::ShowPresence(const std::string& playerId) {
    const auto found = std::ranges::find(_chatData, playerId, &ChatData::friendId);
    const auto* status = gameManager.backendService->GetUserConnectionStatus(playerId);
    // Teams and alliances have an empty friendId, so an empty playerId would match the first of
    // them. Rebuild passes such ids and relies on this check.
    if (playerId.empty() || found == _chatData.end() || !status) return;
    // The literal and the string meet in a temporary std::string, which the reference keeps alive
    // to the end of the method. Someone online gets this text translated, someone offline an age,
    // or nothing if last_changed is not above 0.
    const std::string& activity = status->activity.empty() ? "Lobby/PlayerStatus/Online" : status->activity;
    (*found)->hint = status->IsOnline()         ? Translate(object, activity)
                     : status->last_changed > 0 ? gameManager.timeManager->ToAgeString(status->last_changed)
                                                : "";
    (*found)->chatGroupController->SetHint((*found)->hint);
    (*found)->chatGroupController->disc->ShowPresence(playerId);
}

// --- What is unread --------------------------------------------------------------------------------------------------

int ChatPanelController::GetNumberOfUnreadChatMessages(const ChatData& data) const {
    const auto viewed = viewTimes.Of(data.chatPath);
    // Without loaded times, or in a channel not noted yet, nothing counts as unread; otherwise a
    // whole history would light up as new.
    if (!viewTimes.IsLoaded() || !viewed) return 0;
    const MutedPlayers& muted = *gameManager.people->mutedPlayers;
    return static_cast<int>(std::ranges::count_if(data.chatMessages, [&](const ChatMessage& message) {
        // With a view time of 100 and messages at 90, 100, 120 and 130, the last from a muted
        // player, this counts one. The comparison is strict because ViewChatPath notes the time of
        // the last message itself.
        return message.timestamp > *viewed && !muted.Contains(message.senderId);
    }));
}

void ChatPanelController::UpdateBadge(ChatData& data) {
    data.unreadMessageCount = GetNumberOfUnreadChatMessages(data);
    data.chatGroupController->UpdateNewMessageCount(data.unreadMessageCount);
    UpdateTotalUnreadMessageCount();
}

void ChatPanelController::UpdateAllBadges() {
    // UpdateBadge reports the total each time, so listeners hear sums in which later channels
    // still have their old counts. The last one is right.
    for (const auto& data : _chatData)
        UpdateBadge(*data);
}

void ChatPanelController::UpdateTotalUnreadMessageCount() {
    int total = 0;
    for (const auto& data : _chatData)
        total += data->unreadMessageCount;
    TotalNewMessagesCountChanged.Raise(total);
}

/// By the clock that the messages go by: the one of this machine may differ, and serves only where there is none yet.
void ChatPanelController::ViewChatPath(ChatData& data) {
    // Takes the last message for the newest. An empty channel that already has a view time keeps
    // it.
    if (!data.chatMessages.empty()) {
        viewTimes.Note(data.chatPath, data.chatMessages.back().timestamp);
    } else if (!viewTimes.Of(data.chatPath)) {
        viewTimes.Note(data.chatPath, gameManager.timeManager->UnixSecondsNow());
    }
    UpdateBadge(data);
}

/// What was said before the player came into a channel counts as read. It is saved at once: the first words of a new
/// friend may come while the player is away.
void ChatPanelController::NoteNewChannels() {
    // Before the times are loaded a missing one says nothing, and each channel would look new.
    if (!viewTimes.IsLoaded()) return;
    bool isNew = false;
    for (const auto& data : _chatData) {
        if (!data->chatIO || viewTimes.Of(data->chatPath)) continue;
        ViewChatPath(*data);
        isNew = true;
    }
    // One save covers all the channels noted in this pass.
    if (isNew) SaveViewTimes();
}

/// A channel counts as gone only once it is known who the player's company is.
void ChatPanelController::SaveViewTimes() {
    constexpr double SECONDS_BETWEEN_SAVES = 3;
    // Set on each save, whatever caused it, so the wait starts again from the latest one.
    nextSave = gameManager.GetClock().Seconds() + SECONDS_BETWEEN_SAVES;
    // Once the alliance has been heard of, the path of one the player has left is found under no
    // entry and counts as gone. A friend's path is kept as long as Friend is not in `known`, since
    // that list may still be on its way.
    const auto isGone = [this](const std::string& path) {
        if (Find(path)) return false;
        return std::ranges::any_of(known, [&](ChatCategory category) {
            return path.starts_with(ChatManager::GenerateChatPath(category, ""));
        });
    };
    // The reply can change the view times, and the counts depend on them.
    const auto saved = [this](const DataWrapper& reply) {
        viewTimes.Correct(reply);
        UpdateAllBadges();
    };
    viewTimes.Save(*gameManager.backendService, isGone, WhileOpen(saved));
}

}  // namespace zandrel
