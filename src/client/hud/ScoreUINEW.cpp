/*
 * Fills one line of a leaderboard with values and measures how wide it would like to be. The
 * templates set the pointers and grounds first; SetValues may then be called again and again, as
 * it sets afresh what each use of the line can change. The same code serves the small and the
 * large line, which differ in what they leave unset.
 */
#include "client/hud/ScoreUINEW.h"

#include <algorithm>
#include <cmath>

#include "engine/figures/FigureImage.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Style.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

/// Up to that width it gives way to nothing else in its line.
void KeepWhole(const Text& text, float widest) {
    // With a limit of 56, a name 40 wide keeps its 40, while one 90 wide is sure of 56 and may be
    // cut beyond that.
    text.object.Get<LayoutSize>().leastWidth = std::min(text.PreferredWidth(), widest);
}

void SetNumber(Text* text, int number, const Color& color) {
    if (!text) return;
    text->SetText(std::to_string(number));
    text->color = color;
}

}  // namespace

float ScoreUINEW::WholeWidth() const {
    const auto& row = object.Get<RowLayout>();
    // Three gaps are the padding at both ends and one between place and score; each name brings
    // another.
    float width = positionText->object.Parent()->Rect().Width() + scoreText->PreferredWidth() + 3 * row.spacing;
    for (const Text* name : playerNameTexts) {
        if (name->object.IsActive()) width += name->PreferredWidth() + row.spacing;
    }
    return std::ceil(width);
}

void ScoreUINEW::SetValues(const Values& values) {
    crown->SetActive(values.hasCrown);
    positionText->object.SetActive(!values.hasCrown);
    // Only an opaque own ground calls for dark letters; a faint one leaves the usual colours
    // readable.
    const bool isOnGold = values.isOwn && ownGround.a == 1;
    SetNumber(positionText, values.position, isOnGold ? style::DARK_TEXT : style::FAINT_TEXT);
    constexpr float FACE = 44;
    constexpr float FACE_IN_TEAM = 32;
    const float face = values.players.size() > 1 ? FACE_IN_TEAM : FACE;
    // Players beyond the texts that exist are not shown, and texts without a player are switched
    // off.
    for (std::size_t index = 0; index < playerNameTexts.size(); ++index) {
        const bool isThere = index < values.players.size();
        playerNameTexts[index]->object.SetActive(isThere);
        if (index < faces.size()) faces[index]->object.SetActive(isThere);
        if (!isThere) continue;
        const Player& player = values.players[index];
        playerNameTexts[index]->SetText(player.name);
        if (shortName > 0) KeepWhole(*playerNameTexts[index], shortName);
        playerNameTexts[index]->color = isOnGold ? style::DARK_TEXT : values.color;
        if (index >= faces.size()) continue;
        faces[index]->object.Rect().SetSize({face, face});
        faces[index]->SetDrawing(player.picture);
    }
    SetNumber(scoreText, values.score, isOnGold ? style::DARK_TEXT : style::TEXT);
    if (shortName > 0) KeepWhole(*scoreText, scoreText->PreferredWidth());
    SetNumber(builtText, values.built, isOnGold ? style::DARK_TEXT : style::TEXT);
    ground->color = values.isOwn ? ownGround : usualGround;
}

}  // namespace zandrel
