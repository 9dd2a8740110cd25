/*
 * Builds a page where a knight circles a camp on a meadow while a second camera follows it and
 * draws into a texture. The page function lays the ground, places the camp, and then hands the
 * knight to Watch and the texture from Watch to AddMirror, so that one shared texture links the
 * world to a panel of the interface. Layer names decide what the second camera sees, so each
 * sprite here has to be on the right one.
 */
#include <cmath>
#include <numbers>

#include "Cards.h"
#include "Pages.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/Texture.h"
#include "engine/draw/TileMap.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

struct Meadow final : Component {
    void OnCreated() override {
        map.SetLayer("Ground");
        // Both ends are included, so this sets 17 rows of 29 tiles, 493 in all, with (0, 0) in the
        // middle. They all share the one grass member by its address.
        for (int y = -8; y <= 8; ++y) {
            for (int x = -14; x <= 14; ++x)
                map.SetTile({x, y}, &grass);
        }
    }

    PlainTile grass{scene.sprites.Find("world/grass")};
    TileMap& map = object.Add<TileMap>();
};

void AddCamp(SceneObject& page) {
    // The first entry spells out std::pair, and the type of the whole list is deduced from it.
    // Without that the plain braces below would not compile.
    for (const auto& [picture, place] : {std::pair("world/campfire", Vector2{-3, -0.6F}),
                                         {"world/mage", {-1.9F, 0}},
                                         {"world/chest", {-4.4F, 0}},
                                         {"world/tree", {-8.6F, 2.4F}},
                                         {"world/tree", {-7.4F, 3}},
                                         {"world/pine", {-9, -3.6F}},
                                         {"world/pine", {-7.8F, -4.4F}},
                                         {"world/tree", {2.6F, 3.2F}},
                                         {"world/bush", {3.6F, 2.8F}},
                                         {"world/rock", {-3, 2.6F}},
                                         {"world/flowers", {-6, 1}},
                                         {"world/flowers", {0.6F, -1.4F}},
                                         {"world/flowers", {4, -3}},
                                         {"world/pine", {6.6F, -3.6F}},
                                         {"world/tree", {8, -4.4F}},
                                         {"world/tree", {9.2F, -3.2F}},
                                         {"world/gold", {-3, -4.4F}}}) {
        // AddSprite chooses "Exhibits", which the camera in Watch does not draw, so the layer is
        // changed afterwards.
        AddSprite(page, picture, place).SetLayer("World");
    }
}

/// Walks around the camp for ever.
SceneObject& AddWalker(SceneObject& page) {
    SpriteRenderer& knight = AddSprite(page, "world/knight", {});
    knight.SetLayer("World");
    // The path is an ellipse around the campfire at (-3, -0.6): angle 0 gives (1.2, -0.6), and a
    // quarter turn gives (-3, 1.8). A full turn ends where it began, so the endless loop has no
    // jump, and the linear ease keeps it from slowing down at the seam.
    Change(knight.object, 0, 2 * std::numbers::pi_v<float>, 12,
           [&knight](float angle) {
               knight.transform.SetLocalPosition({-3 + 4.2F * std::cos(angle), -0.6F + 2.4F * std::sin(angle)});
               // While the sine is positive the knight is on the upper half of the ellipse and
               // moves to the left.
               knight.flipX = std::sin(angle) > 0;
           })
        .SetEase(Ease::LINEAR)
        .SetLoops(Tween::ENDLESS);
    return knight.object;
}

/// Draws what is around the object into a texture, without the interface.
std::shared_ptr<Texture> Watch(SceneObject& watched) {
    // As a child of the watched object, the camera moves along without any code for each frame.
    auto& camera = watched.Child("Eye").Add<Camera>();
    camera.target = Texture::MakeTarget(512, 512);
    // Half of 2.8 world units, which fill the 512 pixels of height at about 183 pixels a unit.
    camera.halfHeight = 1.4F;
    camera.background = MEADOW;
    // "Interface" is left out because AddMirror puts its canvas there, and the mirror would
    // otherwise show itself.
    camera.SeeOnly({"Ground", "World"});
    camera.transform.SetLocalPosition({0, 0.4F});
    return camera.target;
}

void AddMirror(SceneObject& page, std::shared_ptr<Texture> picture) {
    auto& canvas = page.Child("Screen").Add<Canvas>();
    canvas.SetLayer("Interface");
    canvas.fit = Canvas::Fit::EXPAND;
    SceneObject& panel = AddPanel(canvas.object, {352, 384}).object;
    // The upper right corner, 24 units from the edge and 64 + 24 = 88 units down, which keeps it
    // clear of the navigation bar.
    panel.Rect().SetCorner({1, 1}, {-24, -BAR_HEIGHT - 24});
    SceneObject& mirror = panel.Child("Mirror");
    // Leaves 320 by 320 of the 352 by 384 panel, a square like the texture, so the picture is not
    // distorted. The 48 at the top make room for the title.
    mirror.Rect().Stretch(16, 16, 16, 48);
    mirror.Add<RawImage>(std::move(picture));
    SceneObject& frame = mirror.Child("Frame");
    frame.Rect().Stretch();
    frame.Add<Image>("interface/frame");
    Text& title = AddTitle(panel, "Close to the knight", style::SMALL_SIZE);
    title.rect.SetPlace({0.5F, 1}, {0, -26});
}

}  // namespace

const Template CAMERAS_PAGE("Cameras", [](SceneObject& page) {
    page.Add<Meadow>();
    AddCamp(page);
    AddMirror(page, Watch(AddWalker(page)));
});

}  // namespace zandrel
