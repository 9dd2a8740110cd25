#pragma once

#include <cstdint>

#include "engine/draw/Sprite.h"
#include "engine/ui/Graphic.h"

namespace zandrel {

class TeamTowers;

/// One mark for each tower of a team. It shows how much of the tower is left, flashes when it is hit, and breaks with
/// it.
class TeamCrystalHealthDisplay final : public Graphic {
public:
    explicit TeamCrystalHealthDisplay(const TeamTowers& allTowers);

    std::uint16_t teamID = 0;
    /// The first tower stands on the right.
    bool isMirrored = false;

    void Draw(QuadList& quads, float alpha) const override;

private:
    void DrawPart(QuadList& quads, const Rectangle& place, float share, const Color& paint) const;

    const TeamTowers& towers;
    SpritePtr whole;
    SpritePtr broken;
};

}  // namespace zandrel
