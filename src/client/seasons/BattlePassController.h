#pragma once

#include "client/seasons/ProgressionController.h"

namespace zandrel {

class AddressableImage;
class BattlePassKeySlider;
class BulletedDialogContent;
class Countdown;
class LumoLocalizedText;
class Text;

/// The season: keys lead from tier to tier. One track of rewards is for everybody, the other for who has bought it.
class BattlePassController final : public ProgressionController {
public:
    static const Template LOOK;
    static constexpr const char* PAID_TRACK_OFFER = "ShopItemBattlePassPremiumTrack";
    static constexpr const char* TIER_OFFER = "ShopItemBattlePassTierUnlock";
    static constexpr const char* BUNDLE_OFFER = "ShopItemBundleBattlePassAndTierUnlocks";
    /// Whether it is one of these.
    static bool SellsSeason(const std::string& offerID);

    BattlePassController();

    void OnCreated() override;
    void SetModel(std::shared_ptr<UIModel> newModel) override;

    /// Names what the second track holds.
    static BulletedDialogContent& ShowInformationAbout(GameManager& hub, const ::EventData::EventData& event);

private:
    void ShowNodes() override;
    int GetProgressValue() const override;
    void Refresh() override;

    void Build();
    void BuildTracks(SceneObject& room);
    void BuildFooter(SceneObject& room);
    void AddTier(int index);
    void AddFinalTier();
    int NextTier() const;
    Vector2 CardSize() const;
    const ::EventData::EventData* PreviousWithRewards() const;

    void OnDayChanged();
    void OnUnlockTierButtonClicked();
    void OnPreviousChestsButtonClicked();

    bool isPrevious = false;             // it was over already when the player came to it
    AddressableImage* banner = nullptr;  // behind the title
    BattlePassKeySlider* keySlider = nullptr;
    SceneObject* buyPaidTrackButton = nullptr;
    SceneObject* paidTrackSign = nullptr;  // when it is bought
    LumoLocalizedText* title = nullptr;
    LumoLocalizedText* seasonText = nullptr;
    Countdown* endsIn = nullptr;
    SceneObject* buyTierButton = nullptr;
    LumoLocalizedText* tierText = nullptr;
    SceneObject* previousChestsButton = nullptr;
    Text* previousCount = nullptr;
    /// The number of a tier is lit as soon as its reward can be taken.
    struct TierNumber {
        SceneObject& milestone;
        const NodeBehavior& reward;
    };
    std::vector<TierNumber> tierNumbers;
    std::vector<Subscription> changes;
};

}  // namespace zandrel
