/*
 * Draws progress towards a level as a filled bar with a badge and a count, or shows a plain number
 * in its place. The setters only store values and then go through Refresh, which derives the
 * texts, the fill and the visible half from them. The last of SetLevelAndNextXP and SetSolidNumber
 * to be called decides which half is seen. SetAmount keeps that choice, so the level's bounds
 * should be set before the amount.
 */
#include "client/rewards/LevelProgressController.h"

#include <cmath>
#include <string>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/StringFormatManager.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Text.h"
#include "rules/configuration/GameData.h"

namespace zandrel {

LevelProgressController::LevelProgressController(Vector2 size, const Color& color) {
    bar = &AddProgressBar(object, size, color);
    countText = &AddLabel(bar->object, "", size.y * 0.52F);
    countText->outline = style::OUTLINE;
    countText->rect.Stretch(0, -4, 0, -4);

    const float badgeSize = size.y * 1.5F;
    SceneObject& badge = AddRectangle(bar->object, "Level", {badgeSize, badgeSize});
    badge.Rect().SetAnchors({0, 0.5F});
    sign = &badge.Add<Image>("interface/diamond");
    sign->color = style::MARK;
    levelText = &AddTitle(badge, "", size.y * 0.66F);
    levelText->rect.Stretch(0, 4, 0, 0);

    // A sibling of the bar rather than its child, since Refresh hides the bar while this number is
    // shown.
    solidText = &AddTitle(object, "", size.y);
    solidText->rect.SetSize(size);
}

void LevelProgressController::SetSign(std::string_view picture) {
    sign->sprite = scene.sprites.Find(picture);
    // White takes away the tint that the diamond needed, so the picture keeps its own colours.
    sign->color = WHITE;
}

void LevelProgressController::SetLevelAndNextXP(int currentLevel, int pointsForNextLevel, int pointsForPreviousLevel) {
    isSolid = false;
    level = currentLevel;
    endsAt = pointsForNextLevel;
    beganAt = pointsForPreviousLevel;
    Refresh();
}

void LevelProgressController::SetSolidNumber(int number) {
    isSolid = true;
    SetAmount(static_cast<float>(number));
}

void LevelProgressController::SetAmount(float newAmount) {
    currentAmount = newAmount;
    Refresh();
}

void LevelProgressController::SetXPAmount(float experience, bool isAnimating) {
    const bool isReached = experience >= static_cast<float>(endsAt);
    // Bounds are looked up again at the first amount, at the end of the level, or below its
    // beginning. Between 100 and 200, going from 150 to 180 keeps them, while 200 or 90 does not.
    if (!isSolid && (currentAmount == 0 || isReached || experience < static_cast<float>(beganAt))) {
        if (isAnimating && isReached) CelebrateLevel();
        level = GameData::GetMetaLevelForXP(static_cast<std::int64_t>(experience));
        beganAt = static_cast<int>(GameData::GetXPRequiredForLevel(level));
        endsAt = static_cast<int>(GameData::GetXPRequiredForLevel(level + 1));
    }
    SetAmount(experience);
}

void LevelProgressController::CelebrateLevel() {
    // Ends a punch that is still running, so that the next one starts from the sign's resting
    // scale.
    CompleteTweens(sign->object);
    PunchScale(sign->object, {0.4F, 0.4F}, 0.8F, 1, 0);
    gameManager.audioManager->PlaySound(SoundType::PROGRESS_BAR_FILL);
}

void LevelProgressController::Refresh() {
    object.SetActive(true);
    bar->object.SetActive(!isSolid);
    solidText->object.SetActive(isSolid);
    if (isSolid) return solidText->SetText(std::to_string(static_cast<int>(std::floor(currentAmount))));
    levelText->SetText(level > 0 ? std::to_string(level) : "");
    const StringFormatManager& formats = *gameManager.stringFormatManager;
    const std::string count = formats.FormatInt(static_cast<int>(currentAmount));
    countText->SetText(endsAt > 0 ? count + "/" + formats.FormatInt(endsAt) : count);
    const auto length = static_cast<float>(endsAt - beganAt);
    // From 100 to 300, an amount of 150 fills a quarter. Without a positive length the bar stays
    // empty, which also avoids dividing by zero.
    bar->SetFilled(length > 0 ? (currentAmount - static_cast<float>(beganAt)) / length : 0);
}

}  // namespace zandrel
