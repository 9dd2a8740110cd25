#pragma once

#include <map>
#include <string>

#include "client/app/SoundType.h"
#include "client/rewards/OpenChestModel.h"
#include "client/ui/Closeable.h"
#include "client/ui/UIController.h"
#include "core/Ref.h"
#include "engine/animation/Sequence.h"
#include "engine/draw/Color.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class AudioSource;
class CurrencyChip;
class DataWrapper;
class ElementGroup;
class Image;
class LevelProgressController;
class LumoLocalizedText;
class MetaIDItem;
class Text;

/// Opens chests and shows what is in them, one thing after the other, and at last everything together. A chest that the
/// player has earned is opened by the backend; what a claim or purchase has brought is known already.
class OpenChestUI_NEW final : public UIController {
public:
    static const Template LOOK;

    OpenChestUI_NEW();

    void SetModel(std::shared_ptr<UIModel> newModel) override;
    void Show() override;
    void Hide() override;
    bool StepBack() override;

private:
    enum class OpenChestUIState {
        UNINITIALIZED,
        LOADING,
        CHEST_CLOSED,
        CHEST_OPENING,
        ANIMATING_REWARD,
        SHOWING_REWARD,
        SHOW_SUMMARY,
    };

    /// In the middle of the stage.
    static constexpr Vector2 REWARD_PLACE{0, 96};

    void Build();
    void BuildGround();
    void BuildChest();
    void BuildReward();
    void BuildSummary();
    void BuildControls();
    /// One or two rows of cards stand in the middle; the player scrolls through more.
    void FitSummary(std::size_t numCards);

    // --- Chest by chest ---------------------------------------------------------------------------------------------

    void StartOpenChestContents();
    void RequestOpenChest();
    void OnChestOpened(const DataWrapper& reply);
    void ShowError(const std::string& message);
    void StartRewardAnimation();
    void OpenChest();
    void RevealContents();

    // --- Reward by reward -------------------------------------------------------------------------------------------

    void SelectReward(std::size_t index);
    /// None after the last.
    const InventoryItem* CurrentReward() const;
    /// What the player has not seen arrive does not count yet.
    int StillToCome(MetaID currency) const;
    void ShowBalances();

    void AnimateReward();
    std::string SubtitleOf(MetaID item) const;
    void AnimateAmount(const InventoryItem& shown);
    void PrepareProgress(const InventoryItem& shown);
    void RevealNewItem(const InventoryItem& shown);
    void OnRewardItemArrived(float progress);
    void FinishReward();
    void StopCurrentAnimation();
    void Continue();
    void PrepareSummary();

    // --- What the player does ---------------------------------------------------------------------------------------

    void OnContinueClicked();
    void OnSkipClicked();

    void SetUIState(OpenChestUIState newState);
    void ShowLight(const Color& color);
    void PlayLoop(SoundType sound);
    void LogRegistration(const char* step) const;
    OpenChestModel::OpenChestData& Chest() const { return openChestModel->openChestDatas[openChestIndex]; }
    bool HasChest() const { return Chest().chestType != MetaID::UNINITIALIZED; }

    OpenChestModel* openChestModel = nullptr;
    OpenChestUIState openChestUIState = OpenChestUIState::UNINITIALIZED;
    std::size_t openChestIndex = 0;
    std::size_t rewardBeingShown = 0;
    // Of the current reward, that has not arrived.
    int amountLeft = 0;
    int rewardItemsLeft = 0;
    int progressAmountEnd = 0;
    bool hasShownFirstPurchaseDialog = false;
    Ref<Closeable> spinner;
    Ref<SceneObject> doobers;
    Sequence reveal;

    // Laid out by `Build`.
    Image* ground = nullptr;
    Image* rays = nullptr;
    Image* innerRays = nullptr;
    Image* glow = nullptr;
    SceneObject* stage = nullptr;
    Image* chest = nullptr;
    SceneObject* outOfChest = nullptr;
    SceneObject* reward = nullptr;
    MetaIDItem* rewardItem = nullptr;
    LevelProgressController* progressBar = nullptr;
    ElementGroup* infoPanel = nullptr;
    SceneObject* newSign = nullptr;
    LumoLocalizedText* nameText = nullptr;
    LumoLocalizedText* subtitleText = nullptr;
    Text* amountText = nullptr;
    SceneObject* summary = nullptr;
    SceneObject* cards = nullptr;
    SceneObject* sideButton = nullptr;
    LumoLocalizedText* sideButtonText = nullptr;
    SceneObject* skipButton = nullptr;
    std::map<MetaID, CurrencyChip*> balances;
    AudioSource* loop = nullptr;
};

}  // namespace zandrel
