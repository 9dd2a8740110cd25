#pragma once

#include <type_traits>

namespace zandrel {

class KessBody;

/// A test whether to keep a body, for a query or a collision. It refers to its callable and copies nothing, so a filter
/// made from a lambda is for the call that it is passed to. Those named here and those of `Bind` may be stored.
class KessBodyFilter {
public:
    /// Keeps every body.
    KessBodyFilter() = default;

    template <class Callable>
    requires(!std::is_same_v<Callable, KessBodyFilter>) KessBodyFilter(const Callable& callable)
        : context(&callable), test([](const void* called, const KessBody& body) {
              return static_cast<bool>((*static_cast<const Callable*>(called))(body));
          }) {}

    /// The stored filter would outlive the callable.
    template <class Callable>
    requires(!std::is_same_v<Callable, KessBodyFilter>) KessBodyFilter& operator=(const Callable&) = delete;

    template <auto Method, class Owner>
    static KessBodyFilter Bind(const Owner& owner) {
        KessBodyFilter filter;
        filter.context = &owner;
        filter.test = [](const void* called, const KessBody& body) {
            return (static_cast<const Owner*>(called)->*Method)(body);
        };
        return filter;
    }

    // Named after what they reject.
    static KessBodyFilter FilterAll();
    static KessBodyFilter FilterStatic();
    static KessBodyFilter FilterDynamic();

    bool operator()(const KessBody& body) const { return !test || test(context, body); }

private:
    const void* context = nullptr;
    bool (*test)(const void*, const KessBody&) = nullptr;
};

}  // namespace zandrel
