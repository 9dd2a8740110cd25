#pragma once

#include <cstdint>

namespace zandrel {

enum class KeyType : std::uint8_t { REGULAR = 0, VICTORY = 1, BONUS = 2 };

/// Keys of one kind: those that the player holds, and a pool that fills by itself and is earned in matches.
struct KeyInventory {
    KeyType keyType;
    std::int64_t keyGrantTime;  // ms from one grant to the next
    int keyGrantAmount;
    int keysForChest;
    int maxUnearnedKeys;

    int unearnedKeys = 0;
    int earnedKeys = 0;
    std::int64_t nextGrantSeconds = 0;  // from now
    std::int64_t lastGrantTime = 0;     // ms since 1970; 0: never
    int recentlyGrantedUnearnedKeys = 0;

    bool IsChestRedeemable() const { return earnedKeys >= keysForChest; }
    bool IsPoolFull() const { return unearnedKeys >= maxUnearnedKeys; }

    /// Fills the pool with what is due. False when nothing was.
    bool GrantDueKeys(std::int64_t nowSeconds);
    /// How many whole grants have passed since the last one.
    double GrantsSince(std::int64_t nowSeconds) const;
};

}  // namespace zandrel
