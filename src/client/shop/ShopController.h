#pragma once

#include <optional>
#include <vector>

#include "client/shop/ShopUIModel.h"
#include "core/Signal.h"
#include "schema/Messages.h"

namespace zandrel {

class ChoiceButtons;
class Countdown;
class ScrollView;

/// The shop: all shelves in one road, and a button for each.
class ShopController final : public UIController {
public:
    static const Template LOOK;

    ShopController();

    void OnCreated() override;
    void SetModel(std::shared_ptr<UIModel> newModel) override;
    void Show() override;
    void Hide() override;
    void OnLateFrame() override;

private:
    void Build();
    void RefreshShopItems();
    void ShowShopItems();
    void AddShelf(ShopUIModel::Category category);
    void AddBonusInfo();
    bool IsOffered(const ::Shop::ShopItemData& offer) const;
    void AddItem(const ::Shop::ShopItemData& offer);
    void ShowCategory(ShopUIModel::Category category);
    void FollowRoad();
    void ShowWished();
    void RemoveNewTags();

    ScrollView* road = nullptr;
    ChoiceButtons* tabs = nullptr;
    std::vector<SceneObject*> shelves;  // the beginning of each
    SceneObject* halves = nullptr;      // where the next card of half height belongs
    float shownHeight = 0;
    float placeOnRoad = 0;  // when its shelf was chosen
    bool shouldRefreshShopItems = true;
    std::optional<ShopUIModel::Category> wished;  // by who opened it, until it is shown
    std::vector<Subscription> news;
};

}  // namespace zandrel
