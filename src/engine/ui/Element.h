#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/SizeWish.h"
#include "engine/ui/Surroundings.h"

namespace zandrel {

class Canvas;
class Graphic;
class LayoutGroup;

/// A part of an interface. It fills the rectangle of its object, which lies below one with a `Canvas`.
class Element : public Component {
public:
    Element();
    ~Element() override;

    /// Changes how its object and everything below is shown and used.
    virtual void Surround(Surroundings&) const {}
    /// Says how large it would like to be where a layout group asks.
    virtual void Wish(LayoutAxis, SizeWish&) const {}
    /// The same, after all others on its object have said it.
    virtual void Insist(LayoutAxis, SizeWish&) const {}

    // Itself, when it is one.
    virtual const Graphic* AsGraphic() const { return nullptr; }
    virtual LayoutGroup* AsLayoutGroup() { return nullptr; }

    RectTransform& rect;

protected:
    /// Its size may change, also where nobody looks: see `IsFar`.
    void Wake() const;

private:
    Ref<SceneObject> owner;  // may go before an element that was destroyed alone
};

/// It lies so far outside of the scroll view around it that nothing is drawn, touched or arranged there.
bool IsFar(const SceneObject& object);
/// What an object has from all above it, itself included.
Surroundings SurroundingsOf(const SceneObject& object);
/// The nearest one, from the object upwards; none when there is none.
Canvas* CanvasOf(const SceneObject& object);

}  // namespace zandrel
