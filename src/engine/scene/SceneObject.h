#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/Ref.h"
#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

namespace zandrel {

class RectTransform;
class SortingGroup;
class Template;

/// A thing in a scene: a place, children in their order, and components that make it do something. Its parent owns it,
/// or the scene. Whoever keeps one beyond the current call keeps a `Ref`.
class SceneObject final : public Referable {
public:
    enum class Keep { LOCAL, WORLD };
    enum class Finding { ALL, ACTIVE };

    SceneObject(Scene& owner, std::string objectName);
    ~SceneObject();
    SceneObject(const SceneObject&) = delete;
    SceneObject& operator=(const SceneObject&) = delete;

    // Building

    /// Makes a new child, the last one.
    SceneObject& Child(std::string childName);
    /// Makes a copy of a template as the last child. `OnCreated` and `OnEnabled` of all its components have run when
    /// this returns, unless this object is inactive.
    SceneObject& Child(const Template& model);
    template <class T, class... Args>
    T& Add(Args&&... args);

    // Activity

    /// Its own flag, and whether all its parents are active, too.
    bool IsActive() const { return active; }
    bool IsActiveInHierarchy() const { return activeInHierarchy; }
    /// An inactive object gets no frames, no input and no drawing, and its routines end for good. Its events, direct
    /// calls and tweens go on. The callbacks run inside this call.
    void SetActive(bool activate);

    // Family

    SceneObject* Parent() const { return parent; }
    const std::vector<std::unique_ptr<SceneObject>>& Children() const { return children; }
    std::size_t NumChildren() const { return children.size(); }
    SceneObject& ChildAt(std::size_t index) const { return *children.at(index); }
    bool IsBelow(const SceneObject& other) const;

    /// Becomes the last child of the new parent; with none, a root of the scene.
    void SetParent(SceneObject* newParent, Keep keep = Keep::WORLD);

    /// Siblings stand in an order, which is the drawing order of interface elements.
    std::size_t SiblingIndex() const;
    void SetSiblingIndex(std::size_t index);
    void MakeFirstSibling() { SetSiblingIndex(0); }
    void MakeLastSibling() { SetSiblingIndex(static_cast<std::size_t>(-1)); }

    // Finding. `T` may be a class of components, a base of some, or an interface. None when there is none.

    template <class T>
    T* Find() const;
    /// For a component that must be there.
    template <class T>
    T& Get() const;
    /// The enabled ones of this object.
    template <class T>
    std::vector<T*> FindEnabled() const;
    /// From this object upwards.
    template <class T>
    T* FindInParents() const;
    /// From this object downwards, in the order of the hierarchy.
    template <class T>
    T* FindBelow(Finding finding = Finding::ACTIVE) const;
    template <class T>
    std::vector<T*> FindAllBelow(Finding finding = Finding::ACTIVE) const;
    /// Calls `visit(T&)` for each of them; it must not change the tree.
    template <class T, class Visit>
    void ForEachBelow(Finding finding, Visit&& visit) const;
    /// A descendant by its name, inactive ones included.
    SceneObject* FindChild(std::string_view wanted) const;

    // The end

    /// Disables the object and everything below and takes it out of the scene: no find, no layout, no count and no
    /// `Ref` sees it when this returns. `OnDestroyed` is called and the memory freed at the end of the frame.
    void Destroy();
    /// Calls `OnDestroyed` inside this call, too, and until that is done a `Ref` still sees the object. For tearing
    /// down a whole client. The memory is freed at once unless the scene is at work.
    void DestroyNow();
    /// Each `Destroy` takes a child out of `Children`; this takes all.
    void DestroyChildren();
    bool IsDestroyed() const { return condemned; }

    /// The rectangle of an interface element; made at the first call.
    RectTransform& Rect();
    RectTransform* FindRect() const { return rect.get(); }

    /// With whom its pictures are sorted; none for those that stand for themselves.
    SortingGroup* SortedWith() const { return sortedWith; }
    /// Called by the group itself.
    void SetSortingGroup(SortingGroup* own);

    Scene& scene;
    Transform transform;
    std::string name;
    std::string tag;
    /// What it is a copy of; none when it was put together by hand. A further copy is `parent.Child(*object.model)`.
    const Template* model = nullptr;

private:
    friend class Scene;
    friend class Transform;

    using Family = std::vector<std::unique_ptr<SceneObject>>;

    void Attach(std::unique_ptr<Component> component, const ComponentClass& componentClass);
    Family& Siblings() const;
    /// Takes the object out of its siblings.
    std::unique_ptr<SceneObject> Detach();
    void Condemn();
    void FindSortingGroup();

    SceneObject* parent = nullptr;
    Family children;
    std::vector<std::unique_ptr<Component>> components;
    std::unique_ptr<RectTransform> rect;
    SortingGroup* sortingGroup = nullptr;  // its own
    SortingGroup* sortedWith = nullptr;
    bool active = true;
    bool activeInHierarchy = false;
    bool building = false;  // a template is at work: nothing below runs yet
    bool condemned = false;
};

/// The object that a component is being made for, while its constructor runs.
class ComponentBirth {
public:
    explicit ComponentBirth(SceneObject& owner) : before(std::exchange(current, &owner)) {}
    ~ComponentBirth() { current = before; }
    static SceneObject& Owner() {
        if (!current) throw std::logic_error("A component is made with SceneObject::Add");
        return *current;
    }

private:
    static inline thread_local SceneObject* current = nullptr;
    SceneObject* before;
};

template <class T, class... Args>
T& SceneObject::Add(Args&&... args) {
    static_assert(std::is_base_of_v<Component, T>);
    std::unique_ptr<T> made;
    {
        const ComponentBirth birth(*this);
        made = std::make_unique<T>(std::forward<Args>(args)...);
    }
    T& component = *made;
    Attach(std::move(made), ComponentClass::Of<T>());
    return component;
}

template <class T>
T* SceneObject::Find() const {
    for (const auto& component : components) {
        if (T* found = dynamic_cast<T*>(component.get())) return found;
    }
    return nullptr;
}

template <class T>
T& SceneObject::Get() const {
    if (T* found = Find<T>()) return *found;
    throw std::logic_error("'" + name + "' has no " + std::string(CLASS_NAME<T>));
}

template <class T>
std::vector<T*> SceneObject::FindEnabled() const {
    std::vector<T*> all;
    for (const auto& component : components) {
        T* found = component->IsEnabled() ? dynamic_cast<T*>(component.get()) : nullptr;
        if (found) all.push_back(found);
    }
    return all;
}

template <class T>
T* SceneObject::FindInParents() const {
    for (const SceneObject* object = this; object; object = object->parent) {
        if (T* found = object->Find<T>()) return found;
    }
    return nullptr;
}

template <class T>
T* SceneObject::FindBelow(Finding finding) const {
    if (finding == Finding::ACTIVE && !activeInHierarchy) return nullptr;
    if (T* found = Find<T>()) return found;
    for (const auto& child : children) {
        if (T* found = child->FindBelow<T>(finding)) return found;
    }
    return nullptr;
}

template <class T, class Visit>
void SceneObject::ForEachBelow(Finding finding, Visit&& visit) const {
    if (finding == Finding::ACTIVE && !activeInHierarchy) return;
    for (const auto& component : components) {
        if (T* found = dynamic_cast<T*>(component.get())) visit(*found);
    }
    for (const auto& child : children)
        child->ForEachBelow<T>(finding, visit);
}

template <class T>
std::vector<T*> SceneObject::FindAllBelow(Finding finding) const {
    std::vector<T*> all;
    ForEachBelow<T>(finding, [&all](T& found) { all.push_back(&found); });
    return all;
}

}  // namespace zandrel
