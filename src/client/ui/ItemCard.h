#pragma once

#include <string_view>

#include "engine/scene/SceneObject.h"
#include "schema/Types.h"

namespace zandrel {

class MetaIDItem;
class Text;

/// Anything that a player can have, on the ground of its rarity: its picture, and below that its name or how many.
struct ItemCard {
    /// `Set` shows another item.
    MetaIDItem& item;
    /// Instead of its name, such as "+450".
    void SetAmount(std::string_view amount) const;

    Text& name;
    Text& amount;
};

/// A guardian's or ability's level stands on the corner as soon as the player owns it. It becomes a button by
/// `card.item.object.Add<Button>()`.
ItemCard AddItemCard(SceneObject& parent, MetaID item, Vector2 size = {192, 214});

/// Behind a picture that fills a place of this height; and a shadow below it.
void AddLight(SceneObject& place, float height);
/// The level that the player has brought it to, on the corner of a card.
void AddLevelSign(SceneObject& card);
/// On the corner of a card that the player has not looked at yet.
SceneObject& AddNewSign(SceneObject& card);

}  // namespace zandrel
