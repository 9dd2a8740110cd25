/*
 * Declares the ability panel, which supplies CollectionUI with its items and cards.
 */
#pragma once

#include <vector>

#include "client/collection/CollectionUI.h"

namespace zandrel {

/// All abilities that can be collected.
class AbilityListUI final : public CollectionUI {
public:
    static const Template LOOK;

    AbilityListUI();

private:
    std::vector<MetaID> AllItems() const override;
    bool IsOwned(MetaID item) const override;
    // IsOwned already honours the developer's override, so both questions have one answer here.
    bool IsUnlocked(MetaID item) const override { return IsOwned(item); }
    bool IsChosen(MetaID item) const override;
    void AddCard(SceneObject& place, MetaID item) override;
};

}  // namespace zandrel
