#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "accounts/Eventuals.h"
#include "client/app/ClientManager.h"
#include "core/Routine.h"
#include "core/Signal.h"

namespace zandrel {

enum class UIState;

/// What a player can be asked or told on arrival in the lobby, in this order.
enum class LobbyPrompt {
    REGISTRATION_REWARD,
    MOBILE_LOGIN_REWARD,
    TRACKING,
    ALLIANCE_NEWS,
    REWARDS_TO_CLAIM,
    ABILITY_SCROLLS,
    CHARACTER_SCROLLS,
    META_LEVEL_BUNDLE,
    KEYS_REFILL,
    BATTLE_PASS_MARKETING,
    MATCH_END_CHEST,
    SURVEY,
    NOTIFICATIONS,
    RATING,
};

/// Shows them one after the other, each of them only when the one before is done:
///
///     hub.lobbyUIManager->prompts.Offer(LobbyPrompt::RATING, [&ratings] { return ratings.ShowIfNeeded(); });
///
/// Who offers one answers `NullEventual::Instance()` while there is nothing to show.
class LobbyPrompts final : public ClientManager {
public:
    using Supplier = std::function<EventualPointer()>;

    explicit LobbyPrompts(GameManager& hub);

    /// One for each prompt.
    void Offer(LobbyPrompt prompt, Supplier supplier) { suppliers[prompt] = std::move(supplier); }

    /// Happens on arrival, when the last panel was closed, and when the account or a result has come; nothing outside
    /// of the lobby. Whoever has a dialog open is not disturbed: they come when it is closed. Nor is who is ready in a
    /// team, whose match may begin at any moment. What comes while a round of prompts goes on, such as a gift, is shown
    /// after it.
    void ShowDelayedPrompts(UIState previousState);
    /// Those that had to wait, unless they still have to.
    void ShowPostponed();

    /// Whoever only passes through the lobby on this way, into the next match, is not stopped by them there. Who stays
    /// after all sees them then.
    void ShowAfter(const std::function<void()>& way);

private:
    void Begin(const std::function<bool(LobbyPrompt)>& isDue);
    /// A match may begin while the player is busy with the one before.
    EventualPointer WhileInLobby(EventualPointer prompt) const;
    Routine ShowLateGifts();
    bool MustWait() const;
    bool IsDue(LobbyPrompt prompt, UIState previousState) const;

    std::map<LobbyPrompt, Supplier> suppliers;
    std::shared_ptr<SequentialEventuals> running;
    std::optional<UIState> postponedFrom;
    bool hasNews = false;  // since the round began
    RoutineHandle lateGifts;
    bool isOnTheWay = false;
    std::vector<Subscription> occasions;
};

}  // namespace zandrel
