/*
 * Supplies the parts that the pages are put together from: a canvas with a moving backdrop, a grid
 * of titled cards, and stages that hold pieces of the world inside a card. The calls nest, since
 * AddCards returns the parent for AddCard, AddCard the one for AddStage, and AddStage the one for
 * AddSprite. Panels and sprites are drawn on different layers, "Panels" and "Exhibits", whose
 * order is set when the gallery opens.
 */
#include "Cards.h"

#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

/// Drifts slowly.
struct Backdrop : Component {
    void OnFrame() override {
        // The drift runs from 0 to 1 and starts again, once for every 20 that the clock advances.
        // The jump back is a whole tile, so a repeating pattern shows no seam.
        const auto drift = static_cast<float>(std::fmod(scene.time.now * 0.05, 1.0));
        // Counts how often the pattern fits, so that its tiles keep their size on any screen: a
        // width of 1280 gives 10.
        const Vector2 tiles = image->rect.Size() / TILE;
        image->part = {drift, drift, tiles.x, tiles.y};
    }

    static constexpr float TILE = 128;
    // Has to be set before the first frame, because OnFrame uses it without a check. AddBackdrop
    // does so right after adding the component.
    RawImage* image = nullptr;
};

void AddBackdrop(SceneObject& screen) {
    SceneObject& backdrop = screen.Child("Backdrop");
    backdrop.Rect().Stretch();
    auto& image = backdrop.Add<RawImage>(screen.scene.sprites.Find("patterns/backdrop")->texture);
    backdrop.Add<Backdrop>().image = &image;
}

}  // namespace

SceneObject& AddCards(SceneObject& page, Vector2 size) {
    SceneObject& screen = page.Child("Screen");
    auto& canvas = screen.Add<Canvas>();
    canvas.SetLayer("Panels");
    canvas.fit = Canvas::Fit::EXPAND;
    AddBackdrop(screen);

    constexpr float GAP = 16;
    constexpr float EDGE = 24;
    // 1280 by 720 less the edges and the bar leaves 1232 by 608. Card sizes are chosen to fill it:
    // four of 296 with three gaps of 16 make 1232, and two of them with one gap make 608.
    const Vector2 room = UNIT * SCREEN_UNITS - Vector2{2 * EDGE, BAR_HEIGHT + 2 * EDGE};
    SceneObject& cards = AddRectangle(screen, "Cards", room);
    // Half the height of the bar downwards puts the cards in the middle of what the bar leaves
    // free.
    cards.Rect().SetAnchoredPosition({0, -BAR_HEIGHT / 2});
    cards.Add<GridLayout>(size, Vector2{GAP, GAP});
    return cards;
}

SceneObject& AddCard(SceneObject& cards, std::string_view title) {
    constexpr float TITLE_HEIGHT = 40;
    constexpr float EDGE = 16;
    SceneObject& card = AddPanel(cards, {}).object;
    Text& heading = AddTitle(card, title, style::SMALL_SIZE);
    heading.style.align = TextAlign::START;
    // The heading hangs from the top edge and grows with the card, so its width is given as a
    // difference: 2 * 16 less than the card.
    heading.rect.SetAnchors({0, 1}, {1, 1});
    heading.rect.SetPivot({0.5F, 1});
    heading.rect.SetSizeDelta({-2 * EDGE, TITLE_HEIGHT});
    heading.rect.SetAnchoredPosition({0, -4});
    SceneObject& body = card.Child("Body");
    // The body begins 44 below the top, where the heading ends, which is 40 high and moved down by
    // 4.
    body.Rect().Stretch(EDGE, EDGE, EDGE, TITLE_HEIGHT + 4);
    return body;
}

SceneObject& AddStage(SceneObject& card, const Color& ground) {
    card.Add<Image>("interface/stage").color = ground;
    SceneObject& stage = card.Child("Stage");
    // From here on one unit of a child is 64 units of the canvas, so a sprite at x = 2 stands 128
    // canvas units from the middle.
    stage.transform.SetLocalScale(UNIT);
    return stage;
}

SpriteRenderer& AddSprite(SceneObject& stage, std::string_view picture, Vector2 position) {
    SceneObject& made = stage.Child(std::string(picture));
    made.transform.SetLocalPosition(position);
    auto& sprite = made.Add<SpriteRenderer>(picture);
    sprite.SetLayer("Exhibits");
    return sprite;
}

}  // namespace zandrel
