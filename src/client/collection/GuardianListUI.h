/*
 * Declares the guardians' page of the collection: the private overrides say what to list and how
 * each item stands, and the class itself adds the marked card and the customization buttons.
 */
#pragma once

#include <vector>

#include "client/collection/CollectionUI.h"
#include "core/Ref.h"

namespace zandrel {

class CharacterCardUI_NEW;

/// All guardians.
class GuardianListUI final : public CollectionUI {
public:
    static const Template LOOK;

    GuardianListUI();

private:
    std::vector<MetaID> AllItems() const override;
    bool IsOwned(MetaID item) const override;
    bool IsUnlocked(MetaID item) const override;
    bool IsChosen(MetaID item) const override;
    void AddCard(SceneObject& place, MetaID item) override;
    void OnDetailShown(MetaID item) override;

    /// Who moves.
    void SetCurrentCard(CharacterCardUI_NEW& card);
    void AddCustomization(const char* picture, const char* text, void (*open)(GameManager& hub, MetaID guardian));

    Ref<CharacterCardUI_NEW> currentCard;
    SceneObject* customizationPanel = nullptr;
    // Written by OnDetailShown and read when a customization button is clicked.
    MetaID shownGuardian = MetaID::UNINITIALIZED;
};

}  // namespace zandrel
