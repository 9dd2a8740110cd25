#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"

namespace zandrel {

/// Components that run and share one callback, by the priority of their class, then in the order of their making. What
/// joins during a walk is called from the next one on; what leaves is not called any more.
class CallList {
public:
    void Join(Component& component) {
        joined.push_back({component.componentClass->priority, component.number, component.ticket, &component});
    }

    template <class Call>
    void Walk(Call&& call) {
        Settle();
        for (std::size_t place = 0; place < entries.size(); ++place) {
            if (entries[place].Runs()) call(*entries[place].component);
        }
    }

    /// Forgets all that have left. Called before the memory of components goes.
    void DropGone();

private:
    struct Entry {
        int priority;
        std::uint64_t number;
        std::uint64_t ticket;
        Component* component;

        bool Runs() const { return component->ticket == ticket; }
        bool operator<(const Entry& other) const {
            return priority != other.priority ? priority < other.priority : number < other.number;
        }
    };

    /// Puts those that joined into their places.
    void Settle();

    std::vector<Entry> entries;
    std::vector<Entry> joined;
};

}  // namespace zandrel
