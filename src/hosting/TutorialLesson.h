#pragma once

#include <cstdint>
#include <vector>

namespace zandrel {

class ZandrelManager;

/// Stands in for the client's tutorial, which fills the empty tutorial match: a bot learns, and a few enemies that do
/// not come back wait for it. The match itself has no end; it is left when nobody is left to fight.
class TutorialLesson {
public:
    explicit TutorialLesson(ZandrelManager& match);

    bool IsOver() const;

private:
    ZandrelManager& match;
    std::vector<std::uint16_t> enemies;
};

}  // namespace zandrel
