#pragma once

#include <functional>

#include "core/Signal.h"
#include "engine/scene/Component.h"
#include "schema/Types.h"

namespace zandrel {

/// The item of the catalogue that an object stands for. Widgets on it and below show it, whenever it changes.
class MetaIDItem final : public Component {
public:
    explicit MetaIDItem(MetaID shown = MetaID::UNINITIALIZED) : metaID(shown) {}

    MetaID Get() const { return metaID; }
    void Set(MetaID id) {
        if (id == metaID) return;
        metaID = id;
        MetaIDChanged.Raise(id);
    }
    /// Calls the listener at once when there is an item already.
    [[nodiscard]] Subscription Follow(std::function<void(MetaID)> listener) {
        if (metaID != MetaID::UNINITIALIZED) listener(metaID);
        return MetaIDChanged.Subscribe(std::move(listener));
    }

private:
    Signal<MetaID> MetaIDChanged;
    MetaID metaID;
};

}  // namespace zandrel
