#pragma once

#include "engine/scene/SceneObject.h"
#include "schema/Messages.h"

namespace zandrel {

/// What an offer costs, in the middle of a button: a picture of the currency and the amount, or that it is free.
void AddShopCost(SceneObject& button, const ::Shop::ShopItemData& offer);

}  // namespace zandrel
