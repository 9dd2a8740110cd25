#pragma once

#include <unordered_map>

#include "schema/Types.h"
#include "simulation/runtime/OPool.h"
#include "simulation/runtime/ServerManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

/// One pool of objects for each type that the configuration defines.
class ServerObjectPoolManager : public ServerManager {
public:
    explicit ServerObjectPoolManager(ZandrelManager& manager);

    OPool<ZandrelObject>* GetPool(ObjectType type);
    bool HasPool(ObjectType type) const;
    /// Warns when unusually many objects of the type wait to be used again.
    void CheckPoolCount(ObjectType type);

private:
    std::unordered_map<int, OPool<ZandrelObject>> pools;
};

}  // namespace zandrel
