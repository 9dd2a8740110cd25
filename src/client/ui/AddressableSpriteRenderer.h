#pragma once

#include "client/ui/AddressableContent.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

/// Gives the `SpriteRenderer` on its object a picture by its address. Until that is there, or when there is none, it
/// keeps the one it has.
class AddressableSpriteRenderer final : public AddressableContent<Sprite> {
public:
    void SetSpriteAddress(const std::string& address) {
        Load(
            address,
            [this](const SpritePtr& loaded) {
                if (auto* shown = object.Find<SpriteRenderer>(); shown && loaded) shown->ShowSprite(loaded);
            },
            [] {});
    }
};

}  // namespace zandrel
