#pragma once

#include <string>

#include "schema/Messages.h"

namespace zandrel {

class GameManager;

/// What an offer is called: one thing by its own name, more of it by how many.
std::string NameOfOffer(const GameManager& hub, const ::Shop::ShopItemData& offer);

/// Otherwise a number stands on its card.
bool NamesItsCount(const ::Shop::ShopItemData& offer);

/// Whose look or scrolls it sells. Empty for whatever else.
std::string WhomItIsFor(const GameManager& hub, const ::Shop::ShopItemData& offer);

/// How many the player really gets: a refill brings only the keys that their matches lack.
int CountToGet(const GameManager& hub, const ::Shop::TradeItem& item);

/// The level that somebody or something in a bundle has from the start; 0 when it is the usual one.
int GetInstantUpgradeLevel(const GameManager& hub, const ::Shop::ShopItemData& offer);

bool IsFree(const ::Shop::ShopItemData& offer);

}  // namespace zandrel
