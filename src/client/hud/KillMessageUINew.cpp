/*
 * Builds and fills one line of the list of kills. It holds the parts for both forms, names with a
 * weapon and a whole sentence, and `ShowIndividualTextObjects` switches between them, makes the
 * line visible and sets when it ends. The line doesn't watch the time itself: its owner compares
 * `end` and calls `Hide`.
 */
#include "client/hud/KillMessageUINew.h"

#include "engine/scene/Scene.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr double SECONDS_SHOWN = 5;

Text& AddKillWords(SceneObject& parent) {
    Text& words = AddLabel(parent, "");
    words.style.wraps = false;
    words.outline = style::OUTLINE;
    return words;
}

}  // namespace

KillMessageUINew& KillMessageUINew::Add(SceneObject& parent) {
    constexpr float ICON_SIZE = 27;
    SceneObject& made = parent.Child("Kill");
    auto& row = made.Add<RowLayout>(6);
    row.padding = {12, 1.5F, 12, 1.5F};
    auto& ground = made.Add<Image>("interface/pill");
    ground.color = style::EDGE.WithAlpha(0.74F);
    ground.borderPixelsPerUnit = 1.8F;
    ground.catchesPointer = false;
    auto& line = made.Add<KillMessageUINew>();
    // Lets the list fade ground, texts and picture together through one value.
    line.group = &made.Add<ElementGroup>();
    // The order of these calls is the order in the row: killer, weapon, victim.
    line.name1Text = &AddKillWords(made);
    line.killImage = &AddRectangle(made, "Weapon", {ICON_SIZE, ICON_SIZE}).Add<Image>();
    line.name2Text = &AddKillWords(made);
    line.fullText = &AddKillWords(made);
    line.killImage->keepsAspect = true;
    line.killImage->catchesPointer = false;
    return line;
}

void KillMessageUINew::ShowIndividualTextObjects(bool isActive) {
    name1Text->object.SetActive(isActive);
    name2Text->object.SetActive(isActive);
    killImage->object.SetActive(isActive);
    // The opposite of the other three, so a reused line shows nothing of its former kind.
    fullText->object.SetActive(!isActive);
    object.SetActive(true);
    // Counted anew at each use: filled at 100, the line ends at 105.
    end = scene.time.now + SECONDS_SHOWN;
}

void KillMessageUINew::ShowNames(const Name& killer, const SpritePtr& weapon, const Name& victim) {
    name1Text->SetText(killer.text);
    name1Text->color = killer.color;
    name2Text->SetText(victim.text);
    name2Text->color = victim.color;
    killImage->sprite = weapon;
    ShowIndividualTextObjects(true);
}

void KillMessageUINew::ShowSentence(std::string_view sentence) {
    fullText->SetText(sentence);
    ShowIndividualTextObjects(false);
}

void KillMessageUINew::Hide() {
    object.SetActive(false);
}

}  // namespace zandrel
