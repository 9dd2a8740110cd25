#include "Cards.h"
#include "Pages.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteMask.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

SpriteRenderer& AddSprite(SceneObject& parent, std::string_view name, Vector2 position) {
    SceneObject& made = parent.Child(std::string(name));
    made.transform.SetLocalPosition(position);
    auto& sprite = made.Add<SpriteRenderer>(name);
    sprite.SetLayer("Exhibits");
    return sprite;
}

/// What stands lower on the screen covers what stands higher.
void ShowSorting(SceneObject& stage) {
    for (const Vector2 place : {Vector2{-1.9F, 0}, Vector2{0, 0.3F}, Vector2{1.9F, 0}})
        AddSprite(stage, "world/tree", place);
    SceneObject& walker = AddSprite(stage, "world/knight", {-1.9F, -0.8F}).object;
    MoveLocalXTo(walker, 1.9F, 3).SetEase(Ease::IN_OUT_SINE).SetLoops(Tween::ENDLESS, Loop::BACK_AND_FORTH);
    AddSprite(stage, "world/rock", {-0.9F, -1.2F});
    AddSprite(stage, "world/mage", {0.95F, 0.5F});
}

}  // namespace

const Template SPRITES_PAGE("Sprites", [](SceneObject& page) {
    SceneObject& cards = AddCards(page);
    ShowSorting(AddStage(AddCard(cards, "Lower ones in front")));
});

}  // namespace zandrel
