#pragma once

#include <string>

#include "client/app/ClientManager.h"
#include "client/ui/BooleanValue.h"
#include "engine/scene/SceneObject.h"
#include "schema/Messages.h"
#include "schema/Types.h"

namespace zandrel {

class BasicButton;
class Text;

/// With a film on it: what one gets for watching an advert.
BasicButton& AddAdvertButton(SceneObject& place, const std::string& words);

/// After a match, as many keys as it has brought, within limits. It is hidden until `Offer` finds that it may be.
class KeysRewardedAd final : public ClientManagerBehaviour {
public:
    KeysRewardedAd();

    void Offer(int keysOfMatch);

private:
    void CheckToShowRewardedAd();

    BasicButton& button;
    Text& limitTip;
    int keysToGrant = 0;
};

/// Points for the guardian or ability that the player looks at. It is hidden until `Offer` finds that it may be.
class ScrollsRewardedAd final : public ClientManagerBehaviour {
public:
    ScrollsRewardedAd();

    void Offer(MetaID item, bool isOwned);

private:
    void CheckToShowRewardedAd();
    void OnWatched();

    BasicButton& button;
    Text& limitTip;
    MetaID shownItem = MetaID::UNINITIALIZED;
};

/// One more quest for today.
class NewQuestRewardedAd final : public ClientManagerBehaviour {
public:
    NewQuestRewardedAd();

private:
    void OnWatched() const;
};

/// True while the advert that an offer asks for can still be watched today.
class ShopItemIsRewardedAdPurchasable final : public BooleanValue {
public:
    explicit ShopItemIsRewardedAdPurchasable(const ::Shop::ShopItemData& offer);
};

/// Another deal in place of one that was bought today.
class DailyDealRefreshRewardedAd final : public ClientManagerBehaviour {
public:
    explicit DailyDealRefreshRewardedAd(std::string offerID);

    /// Once a day for each.
    static bool IsOffered(GameManager& hub, const std::string& offerID);

private:
    void ShowRewardedAd() const;
    void OnWatched() const;

    std::string dealID;
};

}  // namespace zandrel
