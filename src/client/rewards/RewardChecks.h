#pragma once

#include <string>

#include "accounts/Eventuals.h"
#include "client/app/ClientManager.h"
#include "client/app/TokenParameters.h"
#include "core/Ref.h"
#include "schema/Types.h"

namespace zandrel {

class DataWrapper;
class DialogContent;
struct OpenChestModel;
struct RewardInboxItem;

/// What waits for the player on arrival in the lobby: gifts, what was won, and points that belong to nobody yet. Each
/// check answers `NullEventual` when there is nothing.
class RewardChecks final : public ClientManager {
public:
    explicit RewardChecks(GameManager& hub);

    EventualPointer StartCheckForRewardsToClaim();
    /// Shows the first one that waits, and then perhaps all others.
    void ClaimFirstRewardItem(
        bool claimsNext, IEventual::Completed completed = [] {});
    EventualPointer StartCheckForMobileLoginReward();
    EventualPointer StartCheckForRegistrationReward();
    /// Scrolls for abilities or guardians; `source` names where they came from.
    EventualPointer StartCheckForUnassignedScrolls(MetaID scrolls, const std::string& source);

    /// The plural from two on.
    static std::string ChooseSingularOrPlural(int value, const std::string& singular, const std::string& plural) {
        return value < 2 ? singular : plural;
    }
    /// With the number: "1 key", "5 keys".
    static std::string InlineSingularOrPlural(int value, const std::string& singular, const std::string& plural) {
        return std::to_string(value) + " " + ChooseSingularOrPlural(value, singular, plural);
    }

private:
    std::string Text(const std::string& id, const TokenParameters& tokens = {}) const;
    bool CanClaim() const;
    void ShowReward(const RewardInboxItem& item, std::function<void()> closed);
    /// What is in chests does not count at home before they are seen; none: all of it counts.
    void HoldBack(const OpenChestModel* chests) const;
    /// Says what it is for and opens the chests of a reply; ends at once when there are none.
    void ShowGift(const DataWrapper& reply, const std::string& title, const std::string& message,
                  bool isForRegistration, const IEventual::Completed& completed);

    Ref<DialogContent> shownReward;
};

}  // namespace zandrel
