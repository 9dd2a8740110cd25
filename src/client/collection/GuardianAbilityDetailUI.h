#pragma once

#include <functional>
#include <string>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "engine/draw/Color.h"
#include "engine/scene/SceneObject.h"
#include "schema/Messages.h"
#include "schema/Types.h"

namespace zandrel {

class AddressableCharacterAnimation;
class BasicButton;
class DataWrapper;
class LevelBadgeUI;
class LumoLocalizedText;
class MetaIDItem;
class QuestsButton;
class RankBadgeUI_NEW;
class ScrollsRewardedAd;
class SkinsPanelUI;
class Text;
struct ItemStat;

/// Everything about one guardian or ability: what it does now and with the next level, how it gets there, its looks,
/// and the button that takes it into the next match.
class GuardianAbilityDetailUI final : public ClientManagerBehaviour {
public:
    GuardianAbilityDetailUI();
    void OnCreated() override;

    /// `selected` is called once the player has chosen it for play.
    void Show(MetaID item, bool isLocked, std::function<void()> selected);
    /// Whoever is shown next wears what the player has chosen for them, not what was tried on.
    void Leave() { metaID = MetaID::UNINITIALIZED; }

    /// Where a list may put something of its own, beside the picture.
    SceneObject* showcase = nullptr;
    /// Shows what it is called.
    LumoLocalizedText* title = nullptr;

private:
    void Build();
    void BuildShowcase();
    void BuildStage();
    void BuildFacts(SceneObject& sheet);
    void BuildUpgrade(SceneObject& column);
    void BuildButtons(SceneObject& column);
    /// Returns the label with its amount.
    Text& AddStat(const ItemStat& stat, bool isNarrow);

    void ShowTexts();
    void ShowStats();
    void ShowCost();
    void ShowUpgrade();
    void ShowUpgradeText(const char* id, const Color& color);
    void HideUpgradeText();
    /// They take the room of the words below them while there are none.
    void FitFacts() const;

    void OnSkinSelected(int skin);
    bool HasSkin() const;

    void RefreshSelectButton();
    bool IsGiftForPhones() const;

    void OnUpgradeButtonClicked();
    void OnUpgraded(const DataWrapper& reply);
    void OnSelectButtonClicked();
    void ReportChoice(const char* kind, const std::string& name) const;
    void OnPurchaseButtonPressed();

    bool IsGuardian() const { return guardian != ObjectType::UNINITIALIZED; }

    MetaID metaID = MetaID::UNINITIALIZED;
    ObjectType guardian = ObjectType::UNINITIALIZED;  // none for an ability
    int skinId = 0;
    bool isSelectable = false;
    ScrollsRewardedAd* pointsForAdvert = nullptr;
    bool isUpgradeConfirmed = false;
    bool animatesUpgrade = false;  // the next time that it is shown
    std::function<void()> selectCallback;

    // Laid out by `Build`.
    MetaIDItem* item = nullptr;
    AddressableCharacterAnimation* figure = nullptr;
    SceneObject* abilityPicture = nullptr;
    SkinsPanelUI* skinsPanel = nullptr;
    SceneObject* facts = nullptr;
    Text* className = nullptr;
    Text* description = nullptr;
    Text* flavorText = nullptr;
    RankBadgeUI_NEW* rankBadgeUI = nullptr;
    SceneObject* itemCost = nullptr;
    SceneObject* statList = nullptr;
    SceneObject* upgradeRow = nullptr;
    Text* currentLevelText = nullptr;
    Text* nextLevelText = nullptr;
    SceneObject* nextLevelObject = nullptr;
    LevelBadgeUI* levelBadgeUI = nullptr;
    BasicButton* upgradeButton = nullptr;
    Text* upgradeText = nullptr;
    QuestsButton* questButton = nullptr;
    BasicButton* selectButton = nullptr;
    BasicButton* purchaseButton = nullptr;
    Text* lockedText = nullptr;
    Text* downloadOnMobile = nullptr;
    Subscription purchases;
};

}  // namespace zandrel
