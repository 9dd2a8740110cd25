#pragma once

#include <vector>

#include "client/ui/UIController.h"
#include "client/ui/UIState.h"
#include "core/Signal.h"
#include "schema/Types.h"

namespace zandrel {

class GuardianAbilityDetailUI;
class LumoLocalizedText;
class ScrollView;
class Text;

/// All that there is of one kind, what the player owns first, and the details of whatever is touched.
class CollectionUI : public UIController {
public:
    void OnCreated() override;
    void Show() override;
    void Hide() override;
    void OnLateFrame() override;
    /// From the details to the cards.
    bool StepBack() override;

    void ShowDetail(MetaID item);

protected:
    struct Kind {
        OverlayState panel;
        const char* title;
        /// Noted in the account when the player has been here.
        const char* seenFlag;
    };

    explicit CollectionUI(const Kind& shownKind);

    /// In the order of their types.
    virtual std::vector<MetaID> AllItems() const = 0;
    virtual bool IsOwned(MetaID item) const = 0;
    /// A developer may have unlocked all of them.
    virtual bool IsUnlocked(MetaID item) const = 0;
    /// For the next match.
    virtual bool IsChosen(MetaID item) const = 0;
    virtual void AddCard(SceneObject& place, MetaID item) = 0;
    /// Whatever this kind has beside the details.
    virtual void OnDetailShown(MetaID /*item*/) {}

    GuardianAbilityDetailUI* detail = nullptr;

private:
    void Build();
    void AddSwitch(SceneObject& bar);
    void HideCountBelowTitle() const;
    void UpdateSwitch() const;
    void UpdateAllCards();
    void HideDetail();
    void NoteVisit() const;

    Kind kind;
    LumoLocalizedText* title = nullptr;
    Text* countText = nullptr;  // how many of all the player has
    SceneObject* kindSwitch = nullptr;
    SceneObject* newBadge = nullptr;  // of the other kind
    Text* newCount = nullptr;
    ScrollView* list = nullptr;
    SceneObject* chosenCard = nullptr;
    MetaID shownItem = MetaID::UNINITIALIZED;  // none while the cards are shown
    float shownWidth = 0;
    std::vector<Subscription> news;
};

}  // namespace zandrel
