#pragma once

#include "client/app/ClientManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Style.h"

namespace zandrel {

class Image;
class ProgressBar;
class Text;

/// A level, and how far it is to the next one; or a plain number where nothing is to be reached.
class LevelProgressController final : public ClientManagerBehaviour {
public:
    explicit LevelProgressController(Vector2 size, const Color& color = Hsv(style::GREEN, 0.7, 0.8));

    /// The amounts at which the level ends and began. The last level ends at 0, which means never.
    void SetLevelAndNextXP(int currentLevel, int pointsForNextLevel, int pointsForPreviousLevel);
    void SetSolidNumber(int amount);
    void Hide() { object.SetActive(false); }
    /// Instead of the diamond of a level.
    void SetSign(std::string_view picture);

    // These keep the level.
    void SetAmount(float newAmount);
    void Add(float points) { SetAmount(currentAmount + points); }

    /// Experience of the player, whose level follows. Each one that a moving amount reaches is seen and heard.
    void SetXPAmount(float experience, bool isAnimating);
    void CelebrateLevel();

private:
    void Refresh();

    Image* sign = nullptr;
    Text* levelText = nullptr;
    Text* countText = nullptr;
    Text* solidText = nullptr;
    ProgressBar* bar = nullptr;
    float currentAmount = 0;
    int level = 0;
    int endsAt = 0;
    int beganAt = 0;
    bool isSolid = false;
};

}  // namespace zandrel
