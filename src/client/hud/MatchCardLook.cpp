/*
 * Builds the parts of the match card: a column with a row of four pills and the mode's name
 * beneath. It fills the pointers that the rest of MatchCard, and users of its public pills,
 * dereference without a check.
 */
#include "client/hud/InfoPill.h"
#include "client/hud/MatchCard.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void MatchCard::Build() {
    constexpr Color VIOLET = Color::Hex(0x4B1A7D);
    constexpr Color QUIET = Color::Hex(0x1D3F4E);
    auto& column = object.Add<ColumnLayout>(4);
    // The card takes its size from its content, so it changes with the pills and the name shown.
    column.fitsWidth = column.fitsHeight = true;
    SceneObject& row = object.Child("Row");
    row.Add<RowLayout>(style::GAP);
    survivors = &InfoPill::Add(row, "icons/players", QUIET);
    rank = &InfoPill::Add(row, "icons/crown", QUIET);
    zone = &InfoPill::Add(row, "icons/skull", VIOLET);
    roundTimer = &InfoPill::Add(row, "icons/timer", QUIET);
    modeNameText = &AddTitle(object, "", 17);
    modeNameText->style.wraps = false;
}

}  // namespace zandrel
