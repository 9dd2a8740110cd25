#pragma once

#include "client/app/ClientManager.h"
#include "engine/scene/Vector2.h"
#include "schema/Types.h"

namespace zandrel {

/// Shows an emote on an image, which keeps the size that it had, or the emote's share of it.
class EmoteButton final : public ClientManagerBehaviour {
public:
    /// To an object with an `Image`.
    static EmoteButton& Add(SceneObject& icon);

    /// `UNINITIALIZED` hides the picture.
    void Initialize(MetaID newEmoteMetaID);

private:
    MetaID emoteMetaID = MetaID::UNINITIALIZED;
    Vector2 usualSize;
};

}  // namespace zandrel
