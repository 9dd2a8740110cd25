#pragma once

#include <vector>

namespace zandrel {

/// A building that makes creatures and is told what becomes of them.
class IAIGenerator {
public:
    virtual ~IAIGenerator() = default;

    virtual void RemoveSpawnedAI(int serverObjectID) = 0;
    virtual std::vector<int> GetSpawnedAIServerIDs() const = 0;
};

}  // namespace zandrel
