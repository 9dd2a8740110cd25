#pragma once

#include <cstdint>
#include <utility>

namespace zandrel {

/// Base of pooled and destroyable things that others keep a `Ref` to. Belongs to one thread.
class Referable {
public:
    Referable() = default;
    Referable(const Referable&) {}
    Referable& operator=(const Referable&) { return *this; }
    ~Referable() {
        EndUse();
        if (uses) Release(uses);
    }

    /// Every `Ref` handed out so far reads as none from now on. Called when the thing goes back to its pool.
    void EndUse() {
        if (uses) ++uses->number;
    }

private:
    template <class T>
    friend class Ref;

    struct Uses {
        std::uint64_t number = 0;
        std::uint32_t holders = 1;
    };
    static void Release(Uses* uses) {
        if (--uses->holders == 0) delete uses;
    }
    Uses* Hold() const {
        if (!uses) uses = new Uses;
        ++uses->holders;
        return uses;
    }

    mutable Uses* uses = nullptr;  // made with the first `Ref`, kept for all lives of the thing
};

/// A checked handle: reads as none once the thing it was made from has been pooled or destroyed.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* thing) : object(thing) {
        if (!thing) return;
        uses = static_cast<const Referable*>(thing)->Hold();
        number = uses->number;
    }
    Ref(const Ref& other) : object(other.object), uses(other.uses), number(other.number) {
        if (uses) ++uses->holders;
    }
    Ref(Ref&& other) noexcept { Swap(other); }
    Ref& operator=(Ref other) noexcept {
        Swap(other);
        return *this;
    }
    ~Ref() {
        if (uses) Referable::Release(uses);
    }

    T* Get() const { return uses && uses->number == number ? object : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }
    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

private:
    void Swap(Ref& other) noexcept {
        std::swap(object, other.object);
        std::swap(uses, other.uses);
        std::swap(number, other.number);
    }

    T* object = nullptr;
    Referable::Uses* uses = nullptr;
    std::uint64_t number = 0;
};

}  // namespace zandrel
