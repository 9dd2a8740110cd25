#pragma once

#include "client/app/ClientManager.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Vector2.h"
#include "schema/Messages.h"

namespace zandrel {

/// Shows an emote or a mark on the `Image` of its object. What a host has at the item's addresses takes the place of
/// the picture that came with the game.
class CosmeticPicture final : public ClientManagerBehaviour {
public:
    CosmeticPicture();

    /// Whether a host may have anything for it.
    static bool HasAddress(const ::ConfigData::ConfigData& item);
    /// `usual` came with the game. Returns how large it is to be, as a share of the usual size.
    Vector2 Show(const ::ConfigData::ConfigData& item, const SpritePtr& usual) const;
};

}  // namespace zandrel
