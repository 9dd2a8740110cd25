#pragma once

#include "client/app/ClientManager.h"
#include "rules/math/KessVec2.h"

namespace zandrel {

struct DeleteAbilityEvent;

/// A projectile, which flies by itself until the server says where it ended.
class BulletBehavior final : public ClientManagerBehaviour {
public:
    void OnDeletionEventForBullet(const DeleteAbilityEvent& event);
    /// For what bursts where it lies.
    void BulletDestroyed(KessVec2 position);
};

}  // namespace zandrel
