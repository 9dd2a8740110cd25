#pragma once

#include <functional>

#include "client/app/ClientManager.h"
#include "engine/scene/SceneObject.h"
#include "schema/Types.h"

namespace zandrel {

/// A guardian or an ability among all others: what is missing stands there as a dark shape, and how to get it.
class CollectionCard : public ClientManagerBehaviour {
public:
    void Show(MetaID item, bool isLocked, bool isChosen, std::function<void()> clicked);

protected:
    static constexpr Vector2 BAR{132, 22};

    virtual MetaID Picture(MetaID item) const { return item; }
    /// In the middle of `place`: how far the player has come with it.
    virtual void AddProgress(SceneObject& place, MetaID item) = 0;

private:
    void AddSigns(MetaID item, bool isChosen);
    void AddLock(SceneObject& picture, SceneObject& line, MetaID item);
};

/// In the look that the player has chosen, with its rank.
class CharacterCardUI_NEW final : public CollectionCard {
private:
    MetaID Picture(MetaID item) const override;
    void AddProgress(SceneObject& place, MetaID item) override;
};

/// With its upgrade points.
class AbilityCardUI_NEW final : public CollectionCard {
private:
    void AddProgress(SceneObject& place, MetaID item) override;
};

}  // namespace zandrel
