#pragma once

#include "client/app/ClientManager.h"
#include "engine/scene/Vector2.h"
#include "schema/Types.h"

namespace zandrel {

/// Shows an emote on an image, which keeps the size that it had, or the emote's share of it. What a host has at the
/// emote's addresses takes the place of the picture that came with the game.
class EmoteButton final : public ClientManagerBehaviour {
public:
    /// To an object with an `Image`.
    static EmoteButton& Add(SceneObject& icon);

    void Initialize(MetaID newEmoteMetaID);

    void OnCreated() override;

private:
    void Show();

    MetaID emoteMetaID = MetaID::UNINITIALIZED;
    Vector2 usualSize;
    bool isCreated = false;
};

}  // namespace zandrel
