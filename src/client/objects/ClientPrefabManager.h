#pragma once

#include <cstdint>

#include "client/app/ClientManager.h"
#include "schema/Types.h"

namespace zandrel {

class Template;

/// Which template stands for a kind of object.
class ClientPrefabManager final : public ClientManager {
public:
    using ClientManager::ClientManager;

    /// None, and an error in the log, for a kind that has no look.
    const Template* GetPrefabFromObjectType(ObjectType type, std::uint16_t extraBits) const;
    /// The template that all projectiles share unless they have one of their own.
    const Template& GetBulletPrefab(ObjectType type) const;
};

}  // namespace zandrel
