#include "client/hud/ScoreUINEW.h"

#include "engine/figures/FigureImage.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Style.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

void SetNumber(Text* text, int number, const Color& color) {
    if (!text) return;
    text->SetText(std::to_string(number));
    text->color = color;
}

}  // namespace

void ScoreUINEW::SetValues(const Values& values) {
    crown->SetActive(values.hasCrown);
    positionText->object.SetActive(!values.hasCrown);
    const bool isOnGold = values.isOwn && ownGround.a == 1;
    SetNumber(positionText, values.position, isOnGold ? style::DARK_TEXT : style::FAINT_TEXT);
    const bool hasRoomForFaces = values.players.size() <= 2;  // beside names that can be read
    for (std::size_t index = 0; index < nameTexts.size(); ++index) {
        const bool isThere = index < values.players.size();
        nameTexts[index]->object.SetActive(isThere);
        if (index < faces.size()) faces[index]->object.SetActive(isThere && hasRoomForFaces);
        if (!isThere) continue;
        const Player& player = values.players[index];
        nameTexts[index]->SetText(player.name);
        nameTexts[index]->color = isOnGold ? style::DARK_TEXT : values.color;
        if (index < faces.size()) faces[index]->SetDrawing(player.picture);
    }
    SetNumber(scoreText, values.score, isOnGold ? style::DARK_TEXT : style::TEXT);
    SetNumber(builtText, values.built, isOnGold ? style::DARK_TEXT : style::TEXT);
    ground->color = values.isOwn ? ownGround : usualGround;
}

}  // namespace zandrel
