#pragma once

#include <array>
#include <optional>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/app/FrameOrder.h"
#include "core/Ref.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class SpriteRenderer;

/// What a lesson points out in the arena: a light to step into, with a trail that leads there, and whom to fight.
class TutorialMarks final : public ClientManagerBehaviour {
public:
    static constexpr int PRIORITY = frame_order::SCREENS;

    void ShowGoal(Vector2 place, bool showArrowOffscreen);
    /// Who comes nearer needs no arrow overhead.
    void ShowEnemy(Vector2 place, bool staysThere);
    void Clear();
    /// Where the player is to look: what has an arrow, or else who comes to fight.
    std::optional<Vector2> Spot() const;
    bool HasArrow() const { return !arrows.empty(); }
    std::optional<Vector2> NearestEnemy() const;

    void OnFrame() override;

private:
    struct Arrow {
        SceneObject* object;
        Vector2 place;
    };
    void AddArrow(Vector2 place);
    void PointThere(Vector2 place) const;
    void ShowTrail();

    SpriteRenderer* goal = nullptr;
    std::vector<Arrow> arrows;
    std::vector<SpriteRenderer*> trail;
};

}  // namespace zandrel
