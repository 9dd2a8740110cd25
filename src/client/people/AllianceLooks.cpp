/*
 * Adds a shield before rays to a column, and a coin with the founding price to a button that
 * already has a label. The price is read from the game configuration at the moment it is added, so
 * a later change of the configuration does not reach the button.
 */
#include "client/people/AllianceLooks.h"

#include "client/app/GameManager.h"
#include "client/app/StringFormatManager.h"
#include "client/startup/ClientConfigManager.h"
#include "client/ui/BasicButton.h"
#include "engine/scene/RectTransform.h"
#include "engine/ui/ElementMask.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

SceneObject& AddAllianceCrest(SceneObject& column, float height) {
    constexpr float LEAST_HEIGHT = 40;
    constexpr float RAYS = 560;
    SceneObject& crest = column.Child("Crest");
    crest.Add<LayoutSize>(std::nullopt, height).leastHeight = LEAST_HEIGHT;
    // The rays are a square of 560 and reach far beyond a crest of, say, 220. The mask cuts them
    // off, or they would cover the neighbours in the column.
    crest.Add<ElementMask>();
    auto& rays = AddRectangle(crest, "Rays", {RAYS, RAYS}).Add<Image>("treasure/rays");
    rays.color = Hsv(style::BLUE + 20, 0.6, 1).WithAlpha(0.3F);
    rays.catchesPointer = false;
    SceneObject& shield = crest.Child("Shield");
    shield.Rect().Stretch(0, 4, 0, 4);
    auto& image = shield.Add<Image>("icons/alliance");
    image.keepsAspect = true;
    image.catchesPointer = false;
    return crest;
}

void AddAlliancePrice(BasicButton& button) {
    constexpr float COIN = 46;
    constexpr float MIDDLE = 0.52F;
    const GameManager& hub = GameManager::Of(button.scene);
    button.label.rect.SetAnchors({0, 0}, {MIDDLE, 1});
    button.label.style.align = TextAlign::RIGHT;
    // The coin's centre lies 46 / 2 + 12 = 35 right of the dividing line, so it covers 12 to 58.
    // The price begins at 46 + 18 = 64, which leaves 6 between them.
    Image& coin = AddImage(button.object, "Coin", "items/coins", {MIDDLE, 0.5F}, {COIN / 2 + 12, 3}, {COIN, COIN});
    // The coin lies on top of the button and would otherwise take the presses meant for it.
    coin.catchesPointer = false;
    Text& price = AddTitle(button.object, "", style::BUTTON_TEXT_SIZE);
    price.SetText(hub.stringFormatManager->FormatInt(hub.configManager->gameConfig.alliancePrice));
    price.style.align = TextAlign::START;
    price.rect.SetAnchors({MIDDLE, 0}, {1, 1});
    price.rect.SetOffsetMin({COIN + 18, 9});
    price.rect.SetOffsetMax({-8, -4});
}

}  // namespace zandrel
