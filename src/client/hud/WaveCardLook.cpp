/*
 * Builds the parts of the wave card that its other methods later fill. A single rectangle holds
 * the icon, the state above, and below it the stage's name or the enemies, with the timer at the
 * right.
 */
#include "client/hud/SignGround.h"
#include "client/hud/WaveCard.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void WaveCard::Build() {
    constexpr Vector2 SIZE{262, 80};
    constexpr float ICON = 58;
    constexpr float LEFT = 76;
    constexpr float SKULL = 26;
    auto& ground = object.Add<Image>("interface/tab");
    ground.color = SIGN_GROUND;
    ground.catchesPointer = false;
    auto& row = object.Add<RowLayout>();
    // The card takes its size from its content, which is why changing the padding is enough to
    // make it lower on a phone.
    row.fitsWidth = row.fitsHeight = true;

    SceneObject& wave = AddRectangle(object, "Wave", SIZE);
    // Placed by its middle: 10 + 29 puts it at 39, so it reaches from 10 to 68 and leaves 8 before
    // the words at LEFT.
    AddImage(wave, "Icon", "icons/defense", {0, 0.5F}, {10 + ICON / 2, 0}, {ICON, ICON}).catchesPointer = false;
    stateText = &AddTitle(wave, "", 25);
    stateText->style.align = TextAlign::START;
    stateText->style.smallestSize = style::TEXT_SIZE;
    stateText->rect.Stretch(LEFT, 36, 10, 8);
    stageName = &AddLabel(wave, "");
    stageName->color = style::FAINT_TEXT;
    stageName->style.align = TextAlign::START;
    stageName->style.smallestSize = style::TEXT_SIZE;
    // The 68 kept free at the right is for the timer, whose text is aligned to that side.
    stageName->rect.Stretch(LEFT, 10, 68, 44);
    timerText = &AddTitle(wave, "", 23);
    timerText->color = Hsv(style::GOLD, 0.55, 1);
    timerText->style.align = TextAlign::RIGHT;
    timerText->rect.Stretch(LEFT, 8, 12, 44);

    enemies = &wave.Child("Enemies");
    // The same place as the stage's name, so both must never be active together.
    enemies->Rect().Stretch(LEFT, 10, 68, 44);
    AddImage(*enemies, "Skull", "icons/skull", {0, 0.5F}, {SKULL / 2, 0}, {SKULL, SKULL}).catchesPointer = false;
    numEnemies = &AddLabel(*enemies, "", 20);
    numEnemies->style.align = TextAlign::START;
    // The number begins 6 after the skull, at 32.
    numEnemies->rect.Stretch(SKULL + 6, 0, 0, 0);
}

}  // namespace zandrel
