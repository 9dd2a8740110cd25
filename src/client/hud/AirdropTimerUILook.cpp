/*
 * Lays out the countdown as a single pill, in a row that shrinks to fit it.
 */
#include "client/hud/AirdropTimerUI.h"
#include "client/hud/InfoPill.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/LineLayout.h"

namespace zandrel {

void AirdropTimerUI::Build() {
    auto& row = object.Add<RowLayout>();
    row.fitsWidth = row.fitsHeight = true;
    pill = &InfoPill::Add(object, "objects/ingame-chest-airdrop", Color::Hex(0x24495A));
}

}  // namespace zandrel
