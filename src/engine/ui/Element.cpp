/*
 * Enters each element in the rectangle of its object, and answers what an object gets from itself
 * and those above it. The rectangle holds plain pointers, so an element must take itself out
 * again.
 */
#include "engine/ui/Element.h"

#include "engine/scene/Scene.h"

namespace zandrel {

Element::Element() : rect(object.Rect()), owner(&object) {
    rect.elements.push_back(this);
    Wake();
}

Element::~Element() {
    // When the object has gone first, rect refers to nothing and must not be touched.
    if (owner) std::erase(rect.elements, this);
}

void Element::Wake() const {
    for (const SceneObject* above = &object; above && above->FindRect(); above = above->Parent())
        above->FindRect()->farFrame = 0;
}

bool IsFar(const SceneObject& object) {
    const RectTransform* rect = object.FindRect();
    // Marked in frame 100, it is far in 100 and 101, but not in 102 unless marked anew; 0 means
    // not far.
    return rect && rect->farFrame != 0 && rect->farFrame + 1 >= object.scene.time.frame;
}

Surroundings SurroundingsOf(const SceneObject& object) {
    Surroundings around = object.Parent() ? SurroundingsOf(*object.Parent()) : Surroundings();
    if (const RectTransform* rect = object.FindRect()) {
        for (const Element* element : rect->elements) {
            if (element->IsActive()) element->Surround(around);
        }
    }
    return around;
}

Canvas* CanvasOf(const SceneObject& object) {
    const SceneObject* above = &object;
    while (above && !(above->FindRect() && above->FindRect()->canvas))
        above = above->Parent();
    return above ? above->FindRect()->canvas : nullptr;
}

}  // namespace zandrel
