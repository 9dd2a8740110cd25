/*
 * Keeps the tree of a scene: an object owns its children and components through unique pointers,
 * and the scene owns the roots. Siblings picks the owning list by the parent pointer, so an object
 * must leave its old list before that pointer changes and enter the new one after it. Building and
 * destroying are passed on to the scene, and its Refresh is called once a change to the object's
 * own state has been made.
 */
#include "engine/scene/SceneObject.h"

#include <algorithm>

#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"

namespace zandrel {

SceneObject::SceneObject(Scene& owner, std::string objectName)
    : scene(owner), transform(*this), name(std::move(objectName)) {}

SceneObject::~SceneObject() {
    // Those made last go first: they may know the others.
    while (!children.empty())
        children.pop_back();
    // The children are gone by now, so a child's component could still reach those of its parent
    // while it was destroyed.
    while (!components.empty())
        components.pop_back();
}

SceneObject& SceneObject::Child(std::string childName) {
    return scene.Adopt(this, std::move(childName));
}

SceneObject& SceneObject::Child(const Template& model) {
    return scene.Build(this, model);
}

void SceneObject::Attach(std::unique_ptr<Component> component, const ComponentClass& componentClass) {
    // Class and number are set before Refresh gets the component. The numbers rise across the
    // whole scene in the order of attaching.
    component->componentClass = &componentClass;
    component->number = ++scene.lastNumber;
    components.push_back(std::move(component));
    scene.Refresh(*components.back());
}

void SceneObject::SetActive(bool activate) {
    if (active == activate) return;
    active = activate;
    scene.Refresh(*this);
}

// An object is not below itself, so SetParent has to check that case separately.
bool SceneObject::IsBelow(const SceneObject& other) const {
    const SceneObject* above = parent;
    while (above && above != &other)
        above = above->parent;
    return above != nullptr;
}

SceneObject::Family& SceneObject::Siblings() const {
    return parent ? parent->children : scene.roots;
}

// Of five siblings, those at 0, 4, 1, 3 and 2 are looked at in turn. A result equal to the number
// of siblings means that the object is not among them.
std::size_t SceneObject::SiblingIndex() const {
    // From both ends: those that leave are mostly the oldest or the newest of many.
    const Family& siblings = Siblings();
    for (std::size_t first = 0, last = siblings.size(); first < last; ++first) {
        if (siblings[first].get() == this) return first;
        if (siblings[--last].get() == this) return last;
    }
    return siblings.size();
}

void SceneObject::SetSiblingIndex(std::size_t index) {
    Family& siblings = Siblings();
    const std::size_t before = SiblingIndex();
    if (before >= siblings.size()) return;  // destroyed
    const auto from = siblings.begin() + static_cast<std::ptrdiff_t>(before);
    // An index that is too large means the last place, which MakeLastSibling relies on. The list
    // cannot be empty here, so size() - 1 does not wrap.
    const auto to = siblings.begin() + static_cast<std::ptrdiff_t>(std::min(index, siblings.size() - 1));
    // Only the siblings between the two places shift, by one: in A B C D, moving A to 2 gives B C
    // A D, and moving D to 1 gives A D B C.
    from < to ? std::rotate(from, from + 1, to + 1) : std::rotate(to, from, from + 1);
}

// The object must still be among its siblings, as the place found is dereferenced. The parent
// pointer keeps its old value.
std::unique_ptr<SceneObject> SceneObject::Detach() {
    Family& siblings = Siblings();
    const auto place = siblings.begin() + static_cast<std::ptrdiff_t>(SiblingIndex());
    std::unique_ptr<SceneObject> self = std::move(*place);
    siblings.erase(place);
    return self;
}

void SceneObject::SetParent(SceneObject* newParent, Keep keep) {
    if (condemned || newParent == parent) return;
    // A parent from the object's own subtree would close a loop of ownership. The check comes
    // before Detach, so a refused move changes nothing.
    if (newParent && (newParent == this || newParent->IsBelow(*this) || newParent->condemned)) {
        throw std::logic_error("'" + name + "' cannot be moved below '" + newParent->name + "'");
    }
    std::unique_ptr<SceneObject> self = Detach();
    if (keep == Keep::WORLD) {
        // MoveBelow sets the parent itself, because it has to read the old parent's placement
        // first.
        transform.MoveBelow(newParent);
    } else {
        parent = newParent;
        transform.MarkChanged();
    }
    Siblings().push_back(std::move(self));
    FindSortingGroup();
    scene.Refresh(*this);
}

void SceneObject::SetSortingGroup(SortingGroup* own) {
    sortingGroup = own;
    FindSortingGroup();
}

void SceneObject::FindSortingGroup() {
    // The parent's group wins over the object's own, so of nested groups the outermost one sorts
    // everything below it.
    SortingGroup* const found = parent && parent->sortedWith ? parent->sortedWith : sortingGroup;
    if (found == sortedWith) return;
    sortedWith = found;
    for (const auto& child : children)
        child->FindSortingGroup();
}

void SceneObject::Condemn() {
    condemned = true;
    EndUse();
    for (const auto& component : components)
        component->EndUse();
    for (const auto& child : children)
        child->Condemn();
}

// Searches depth first: a match below the first child is found before a second child of the same
// name.
SceneObject* SceneObject::FindChild(std::string_view wanted) const {
    for (const auto& child : children) {
        if (child->name == wanted) return child.get();
        if (SceneObject* found = child->FindChild(wanted)) return found;
    }
    return nullptr;
}

RectTransform& SceneObject::Rect() {
    if (!rect) {
        // Read before the rectangle exists, since LocalPosition answers from the rectangle as soon
        // as there is one.
        const Vector2 position = transform.LocalPosition().Flat();
        rect = std::make_unique<RectTransform>(*this);
        rect->SetAnchoredPosition(position);
        transform.MarkChanged();
    }
    return *rect;
}

void SceneObject::Destroy() {
    scene.Destroy(*this, false);
}

void SceneObject::DestroyChildren() {
    if (IsDestroyed()) return;  // so are they, and go with it
    // Ends only because each Destroy takes the last child out of the list.
    while (!children.empty())
        children.back()->Destroy();
}

void SceneObject::DestroyNow() {
    scene.Destroy(*this, true);
}

}  // namespace zandrel
