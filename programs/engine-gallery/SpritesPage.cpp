/*
 * Fills a gallery page with six cards on what can be done with sprites and interface images. The
 * first four Show functions put sprites on a stage, while ShowBorders and ShowFills add images to
 * the card itself through AddImage. Whatever moves is driven by endless tweens that are started
 * during setup, so no code here has to be called per frame. Callbacks hold references to
 * components on the objects they animate, not to locals.
 */
#include "Cards.h"
#include "Pages.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteMask.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"

namespace zandrel {
namespace {

/// What stands lower covers what stands higher, without a word from us.
void ShowSorting(SceneObject& stage) {
    // The knight's path at -0.9 lies between the others: trees at -0.4 and the mage at -0.2 stand
    // higher, so he passes in front of them, and the bush at -1.2 stands lower and covers him.
    for (const float x : {-2.0F, 0.0F, 2.0F})
        AddSprite(stage, "world/tree", {x, -0.4F});
    AddSprite(stage, "world/mage", {1, -0.2F});
    AddSprite(stage, "world/bush", {-1, -1.2F});
    SceneObject& knight = AddSprite(stage, "world/knight", {-2.3F, -0.9F}).object;
    MoveLocalXTo(knight, 2.3F, 3).SetEase(Ease::IN_OUT_SINE).SetLoops(Tween::ENDLESS, Loop::BACK_AND_FORTH);
}

void ShowColors(SceneObject& stage) {
    const auto add = [&stage](float x, float y) -> SpriteRenderer& { return AddSprite(stage, "world/knight", {x, y}); };
    // Left as it is, to compare the other five with. Each of those changes one property alone,
    // since the parts of an adjustment that aren't named keep their defaults.
    add(-2, 0.2F);
    add(0, 0.2F).color = Color::Hex(0xFF8080);
    add(2, 0.2F).color = WHITE.WithAlpha(0.4F);
    add(-2, -1.2F).flash = Color::Hex(0xFFFFFF, 0.7F);
    add(0, -1.2F).adjustment = {.hue = 0.35F};
    add(2, -1.2F).adjustment = {.saturation = -1};
}

void ShowPlacement(SceneObject& stage) {
    AddSprite(stage, "world/mage", {-2.2F, -0.4F});
    AddSprite(stage, "world/mage", {-0.9F, -0.4F}).flipX = true;
    AddSprite(stage, "world/mage", {0.4F, -0.4F}).transform.SetLocalRotation(-30);
    SceneObject& breathing = AddSprite(stage, "world/mage", {2, -0.9F}).object;
    // The tween starts from the scale found here, so this is the small end of the breath. The far
    // end is 1.7 by 1.5, wider than high, which stretches the mage a little.
    breathing.transform.SetLocalScale(1.2F);
    ScaleTo(breathing, Vector2{1.7F, 1.5F}, 1)
        .SetEase(Ease::IN_OUT_SINE)
        .SetLoops(Tween::ENDLESS, Loop::BACK_AND_FORTH);
}

/// Two forests in one place: a coloured one within the lens, and a grey one around it.
void ShowMasks(SceneObject& stage) {
    SceneObject& lens = stage.Child("Lens");
    lens.transform.SetLocalPosition({-1.4F, 0});
    MoveLocalXTo(lens, 1.4F, 2).SetEase(Ease::IN_OUT_SINE).SetLoops(Tween::ENDLESS, Loop::BACK_AND_FORTH);
    // The mask sits on the moving object, so the opening travels with it. Being 2 wide, it reaches
    // from -2.4 to -0.4 at the left end and from 0.4 to 2.4 at the right, and so passes over all
    // four pictures.
    const auto& mask = lens.Add<SpriteMask>(Vector2{2, 2.6F});
    // The first entry alone names its type, and the loop takes the type of the list from it.
    // Without that the bare braces could not be deduced.
    for (const auto& [picture, x] :
         {std::pair("world/tree", -2.0F), {"world/chest", -0.7F}, {"world/pine", 0.5F}, {"world/knight", 1.8F}}) {
        // Both copies must share place and mask: then any point shows one of them, and the edge of
        // the lens cuts a picture without a shift.
        AddSprite(stage, picture, {x, -0.7F}).ShowInside(mask);
        SpriteRenderer& grey = AddSprite(stage, picture, {x, -0.7F});
        grey.adjustment = {.saturation = -1, .value = -0.2F};
        grey.ShowOutside(mask);
    }
}

Image& AddImage(SceneObject& parent, std::string_view picture, Vector2 position, Vector2 size) {
    SceneObject& made = AddRectangle(parent, std::string(picture), size);
    made.Rect().SetAnchoredPosition(position);
    return made.Add<Image>(picture);
}

void ShowBorders(SceneObject& card) {
    AddImage(card, "interface/button", {-120, 0}, {100, 200}).color = style::MAIN_BUTTON;
    AddImage(card, "interface/button", {0, 62}, {110, 76}).color = style::FILL;
    AddImage(card, "interface/field", {0, -44}, {110, 112});
    // The height of 60 is also where the tween begins, so there is no jump at the start.
    Image& growing = AddImage(card, "interface/button", {120, 0}, {100, 60});
    growing.color = style::BUTTON;
    Change(growing.object, 60, 200, 1, [&growing](float height) { growing.rect.SetHeight(height); })
        .SetEase(Ease::IN_OUT_SINE)
        .SetLoops(Tween::ENDLESS, Loop::BACK_AND_FORTH);
}

/// An ability that is ready again when its shade is gone.
void AddAbility(SceneObject& card, std::string_view icon, float x, float seconds) {
    AddImage(card, "interface/round", {x, 40}, {96, 96}).color = style::BUTTON;
    AddImage(card, icon, {x, 42}, {54, 54});
    // Added after the icon so that it lies over it, and centred on the same point, or the dark
    // sector would turn around the wrong middle.
    Image& shade = AddImage(card, "interface/disc", {x, 42}, {96, 96});
    shade.color = BLACK.WithAlpha(0.6F);
    shade.fill = Image::Fill::ANTICLOCKWISE;
    // The even pace makes the shade a clock: with 3 seconds, half the disc is left after 1.5. It
    // repeats without running back, so the shade jumps from 0 to 1 as if the ability had just been
    // used.
    Change(shade.object, 1, 0, seconds, [&shade](float left) { shade.filled = left; })
        .SetEase(Ease::LINEAR)
        .SetLoops(Tween::ENDLESS);
}

void ShowFills(SceneObject& card) {
    AddAbility(card, "interface/icon-sword", -112, 3);
    AddAbility(card, "interface/icon-flame", 0, 5);
    AddAbility(card, "interface/icon-bolt", 112, 8);
    AddImage(card, "interface/field", {16, -66}, {290, 36});
    // Same centre as the field but 12 less in each direction, which leaves a rim of 6 all around.
    // The heart is added last, over the left end of both.
    Image& health = AddImage(card, "interface/life", {16, -66}, {278, 24});
    health.fill = Image::Fill::FROM_LEFT;
    AddImage(card, "interface/icon-heart", {-136, -66}, {52, 52});
    // Stops at a fifth, about 56 of the 278 units, so a piece of the bar can still be seen to the
    // right of the heart.
    Change(health.object, 1, 0.2F, 4, [&health](float left) {
        health.filled = left;
    }).SetLoops(Tween::ENDLESS, Loop::BACK_AND_FORTH);
}

}  // namespace

const Template SPRITES_PAGE("Sprites", [](SceneObject& page) {
    SceneObject& cards = AddCards(page, {400, 296});
    ShowSorting(AddStage(AddCard(cards, "Sorted by height")));
    ShowColors(AddStage(AddCard(cards, "Tint, flash, hue and saturation")));
    ShowPlacement(AddStage(AddCard(cards, "Mirrored, turned and scaled")));
    ShowMasks(AddStage(AddCard(cards, "Inside and outside of a mask")));
    // This card and the next are passed on without a stage, as their content is laid out in the
    // interface and not in a world.
    ShowBorders(AddCard(cards, "Borders that keep their shape"));
    ShowFills(AddCard(cards, "Filled around and along"));
});

}  // namespace zandrel
