#include "client/hud/ScoreUINEW.h"

#include "engine/figures/FigureImage.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

void SetNumber(Text* text, int number) {
    if (text) text->SetText(std::to_string(number));
}

}  // namespace

void ScoreUINEW::SetValues(const Values& values) {
    const bool leads = values.position == 1 && values.hasCrown;
    crown->SetActive(leads);
    positionText->object.SetActive(!leads);
    SetNumber(positionText, values.position);
    for (std::size_t index = 0; index < nameTexts.size(); ++index) {
        const bool isThere = index < values.players.size();
        nameTexts[index]->object.SetActive(isThere);
        if (index < faces.size()) faces[index]->object.SetActive(isThere);
        if (!isThere) continue;
        const Player& player = values.players[index];
        nameTexts[index]->SetText(player.name);
        nameTexts[index]->color = values.color;
        if (index < faces.size()) faces[index]->SetDrawing(player.picture);
    }
    SetNumber(scoreText, values.score);
    SetNumber(builtText, values.built);
    ground->color = values.isOwn ? ownGround : usualGround;
}

}  // namespace zandrel
