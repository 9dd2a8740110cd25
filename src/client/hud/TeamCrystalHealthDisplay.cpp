/*
 * Draws a square mark for each tower of teamID from the list that TeamTowers keeps. A mark is a
 * darkened whole sprite with the remaining share painted over it, or the broken sprite once health
 * is zero. Nothing is remembered between draws: health and the time of the last hit are read anew.
 */
#include "client/hud/TeamCrystalHealthDisplay.h"

#include "client/hud/TeamTowers.h"
#include "engine/draw/QuadList.h"
#include "engine/draw/SpriteDrawing.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"

namespace zandrel {

TeamCrystalHealthDisplay::TeamCrystalHealthDisplay(const TeamTowers& allTowers)
    : towers(allTowers), whole(scene.sprites.Find("teams/tower")), broken(scene.sprites.Find("teams/tower-broken")) {
    catchesPointer = false;
}

void TeamCrystalHealthDisplay::Draw(QuadList& quads, float alpha) const {
    constexpr double HIT_SECONDS = 0.25;
    constexpr float GAP = 1.1F;  // from one to the next, as a share of the height
    constexpr float EMPTY = 0.35F;
    const Rectangle area = rect.Area();
    const Vector2 size{area.height, area.height};
    float x = isMirrored ? area.x + area.width - size.x : area.x;
    for (const TeamTowers::Tower& tower : towers.All()) {
        if (tower.teamID != teamID) continue;
        const Rectangle place{x, area.y, size.x, size.y};
        // Moves on before the check for broken towers, so a fallen one keeps its place in the row.
        // With a height of 20 the step is 22, to the left when mirrored.
        x += (isMirrored ? -GAP : GAP) * size.x;
        if (tower.health <= 0) {
            DrawSprite(quads, transform.World(), place, *broken, WHITE.WithAlpha(alpha));
            continue;
        }
        const bool isHit = scene.time.now < tower.hitAt + HIT_SECONDS;
        const Color paint = (isHit ? WHITE : color).WithAlpha(alpha);
        DrawSprite(quads, transform.World(), place, *whole, paint * Color{EMPTY, EMPTY, EMPTY, 1});
        DrawPart(quads, place, tower.health, paint);
    }
}

// From below, as a glass is filled.
void TeamCrystalHealthDisplay::DrawPart(QuadList& quads, const Rectangle& place, float share,
                                        const Color& paint) const {
    // With a share of 0.25 only the lower quarter of the sprite is painted. EndMask has to follow,
    // or later drawing would be masked too.
    quads.MaskInside(transform.World().Bounds({place.x, place.y, place.width, place.height * share}));
    DrawSprite(quads, transform.World(), place, *whole, paint);
    quads.EndMask();
}

}  // namespace zandrel
