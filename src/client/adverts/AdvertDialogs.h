#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "accounts/Eventuals.h"
#include "client/app/ClientManager.h"
#include "client/ui/DialogContent.h"
#include "core/Signal.h"

namespace zandrel {

class ProgressBar;
class Text;
struct Template;

/// Offers of which one can be taken; that closes it.
class OffersDialogContent : public DialogContent {
public:
    static const Template LOOK;

    void Show(const std::string& words, const std::vector<std::string>& offerIDs);
    void OnCreated() override;

private:
    Subscription purchases;
};

/// Several adverts a day, one after the other, and a chest for all the points that adverts bring.
class AdRoadDialogContent final : public DialogContent {
public:
    static const Template LOOK;

    void OnCreated() override;

private:
    void AddTier(SceneObject& row, int tier);
    void AddChest();

    Subscription purchases;
};

/// At home. It is only seen where there are adverts.
class AdRoadLobbyButton final : public ClientManagerBehaviour {
public:
    AdRoadLobbyButton();

    void OnFrame() override;

private:
    SceneObject& way;
    SceneObject* watchAdBadge = nullptr;
    SceneObject* chestAvailableBadge = nullptr;
};

/// Once a day, when no keys are left that matches could bring. Whatever shows the dialog counts for that.
EventualPointer ShowKeysRefillDialogIfNeeded(GameManager& hub);
void ShowKeysRefillDialog(GameManager& hub, const std::function<void()>& completed);

/// After a match with others, a few times a day.
class MatchEndRewardedAdChestManager final : public ClientManager {
public:
    explicit MatchEndRewardedAdChestManager(GameManager& hub);

    EventualPointer ShowMatchEndRewardedAdChestDialogIfNeeded();
    /// It counts for today.
    void ShowMatchEndRewardedAdChestDialog(bool isWin, const std::function<void()>& completed);
    int GetTimesShownToday() const;
    std::uint32_t GetShowLimitPerDay() const;

private:
    void ShowMatchEndRewardedAdDialog(const std::function<void()>& completed);

    bool shouldAttemptToShow = false;  // once for each result
    Subscription results;
};

}  // namespace zandrel
