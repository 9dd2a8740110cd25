#pragma once

#include <functional>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/PointerListener.h"
#include "schema/Types.h"

namespace zandrel {

class AddressableCharacterAnimation;

/// A guardian or an ability among all others: what is missing stands there as a dark shape, and how to get it.
class CollectionCard : public ClientManagerBehaviour, public PointerListener {
public:
    void Show(MetaID item, bool isLocked, bool isChosen, std::function<void()> clicked);

    /// The mouse is over it, or a finger.
    Signal<> Pointed;
    void OnPointerEnter(PointerEvent&) override { Pointed.Raise(); }

protected:
    static constexpr Vector2 BAR{132, 22};

    /// Fills `place`.
    virtual void AddPicture(SceneObject& place, MetaID item, bool isLocked);
    /// In the middle of `place`: how far the player has come with it.
    virtual void AddProgress(SceneObject& place, MetaID item) = 0;

private:
    void AddSigns(MetaID item, bool isChosen);
    void AddLock(SceneObject& picture, SceneObject& line, MetaID item);
};

/// In the look that the player has chosen, with its rank.
class CharacterCardUI_NEW final : public CollectionCard {
public:
    /// One guardian moves, the others stand still.
    void SetIsCurrentPage(bool isCurrentPage) const;

private:
    void AddPicture(SceneObject& place, MetaID item, bool isLocked) override;
    void AddProgress(SceneObject& place, MetaID item) override;

    AddressableCharacterAnimation* characterAnimation = nullptr;  // none for who is missing
};

/// With its upgrade points.
class AbilityCardUI_NEW final : public CollectionCard {
private:
    void AddProgress(SceneObject& place, MetaID item) override;
};

}  // namespace zandrel
