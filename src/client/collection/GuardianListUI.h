#pragma once

#include <vector>

#include "client/collection/CollectionUI.h"

namespace zandrel {

/// All guardians.
class GuardianListUI final : public CollectionUI {
public:
    static const Template LOOK;

    GuardianListUI();

private:
    std::vector<MetaID> AllItems() const override;
    bool IsUnlocked(MetaID item) const override;
    void AddCard(SceneObject& place, MetaID item) override;
    void OnDetailShown(MetaID item) override;

    void AddCustomization(const char* picture, const char* text, void (*open)(GameManager& hub, MetaID guardian));

    SceneObject* customizationPanel = nullptr;
    MetaID shownGuardian = MetaID::UNINITIALIZED;
};

}  // namespace zandrel
