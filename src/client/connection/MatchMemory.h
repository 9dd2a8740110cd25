#pragma once

#include <cstddef>
#include <memory>
#include <vector>

namespace zandrel {

class Scene;

/// Memory for the next match on this machine, which takes some thirty megabytes within one frame. Systems hand it out
/// page by page, as it is first written, and that would be most of this frame's work.
class MatchMemory {
public:
    explicit MatchMemory(Scene& /*scene*/) {}

    /// A little more of it, as long as some is missing. To be called in each frame before a match.
    void TakePart();
    /// To the program, for whatever is made now.
    void Release();

private:
    std::vector<std::unique_ptr<std::byte[]>> blocks;
};

}  // namespace zandrel
