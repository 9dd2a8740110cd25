#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "schema/Messages.h"
#include "schema/Types.h"

namespace zandrel {

/// Adverts that are watched for a reward. Whoever has shown one asks the backend for the reward, which counts how often
/// a day that may be.
class RewardedAdManager final : public ClientManager {
public:
    explicit RewardedAdManager(GameManager& hub);
    ~RewardedAdManager() override;

    /// The configuration allows them, and there is somebody who can show them.
    bool IsEnabled() const;
    /// Also those that come up by themselves.
    bool MoreRewardedAdsEnabled() const;
    bool IsAdAvailable(const std::string& id) const { return IsEnabled() && GetUsesRemainingTodayForAd(id) != 0; }
    std::uint32_t GetUsesRemainingTodayForAd(const std::string& id) const;
    std::uint32_t GetDailyLimitForAd(const std::string& id) const;
    std::uint32_t GetAdPoints() const;
    const ::GlobalData::RewardedAdValues& Values() const;

    /// The source and the item are for the statistics. What goes wrong is told here; `ended` hears whether the advert
    /// was watched to its end.
    void ShowRewardedAd(const std::string& source, std::optional<MetaID> item, std::function<void(bool)> ended);

private:
    void Serve(int attemptsLeft);
    void End(bool isWatched);
    void Fail(const std::string& error);
    void LogMetric(const std::string& state, const std::string& error = "") const;

    std::string shownSource;
    std::optional<MetaID> shownItem;
    std::function<void(bool)> callback;
    std::vector<Subscription> news;
};

}  // namespace zandrel
