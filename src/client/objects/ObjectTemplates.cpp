/*
 * Assembles the components and child objects of a match's objects, one function per pattern.
 * BuildGround adds the four components that all patterns share; AddCommonParts puts a
 * GraphicsHandler on top, and the moving, standing and projectile patterns build on that. They
 * then add pictures with Show and give the GraphicsHandler pointers to some of them, so the
 * handler has to be there first. AddOwnersRing is an extra for an object that already has its
 * GraphicsHandler.
 */
#include "client/objects/ObjectTemplates.h"

#include "client/connection/ServerNetworkHandler.h"
#include "client/effects/BulletBehavior.h"
#include "client/objects/AnimationHandler.h"
#include "client/objects/AudioHandler.h"
#include "client/objects/ClientNetworkPositionHandler.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/player/ClientAIHandler.h"
#include "client/player/PlayerHandler.h"
#include "engine/animation/Animator.h"
#include "engine/draw/SortingGroup.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/figures/Figure.h"
#include "engine/figures/FigureMoves.h"
#include "engine/scene/Scene.h"

namespace zandrel::object_templates {

namespace {

// A picture that the index lacks gives a renderer without a sprite rather than no renderer, so
// callers get a reference whose address they can keep either way.
SpriteRenderer& Show(SceneObject& object, const std::string& picture, const char* layer, int order = 0) {
    SpriteIndex& sprites = object.scene.sprites;
    auto& shown = object.Add<SpriteRenderer>(sprites.Has(picture) ? sprites.Find(picture) : nullptr);
    shown.SetLayer(layer);
    shown.SetOrder(order);
    return shown;
}

/// In the order in which they hear of each other's life.
GraphicsHandler& AddCommonParts(SceneObject& object, ParentTransformType parent) {
    BuildGround(object);
    auto& graphics = object.Add<GraphicsHandler>();
    graphics.parentTransformType = parent;
    return graphics;
}

}  // namespace

void BuildMoving(SceneObject& object, ObjectType type, const std::string& picture, bool isPlayer, Fighting fighting) {
    GraphicsHandler& graphics =
        AddCommonParts(object, isPlayer ? ParentTransformType::PLAYER : ParentTransformType::AI);
    object.Add<ClientNetworkPositionHandler>();
    object.Add<AudioHandler>(type);
    if (isPlayer) {
        object.Add<client::ServerNetworkHandler>();
        object.Add<PlayerHandler>();
    } else {
        object.Add<ClientAIHandler>();
    }

    constexpr const char* LAYER = "Decorations";
    // The ring hangs from the object itself, outside the Figure child that carries the
    // SortingGroup and the Animator; aura and bubble hang inside that child, with orders 1 and 2.
    graphics.teamIndicatorSpriteRenderer = &Show(object.Child("Team"), "effects/team-ring", LAYER, -1);
    SceneObject& body = object.Child("Figure");
    body.Add<SortingGroup>();
    auto& figure = body.Add<Figure>(picture);
    figure.SetLayer(LAYER);
    body.Add<Animator>(FigureMoves(fighting));
    body.Add<AnimationHandler>();
    graphics.figure = &figure;
    graphics.drawing = picture;
    graphics.auraSpriteRenderer = &Show(body.Child("Aura"), "effects/aura", LAYER, 1);
    graphics.bubbleSpriteRenderer = &Show(body.Child("Bubble"), "effects/bubble", LAYER, 2);
}

void BuildStanding(SceneObject& object, ObjectType type, const std::string& picture) {
    AddCommonParts(object, ParentTransformType::ABILITY_OBJECT);
    object.Add<AudioHandler>(type);
    Show(object, picture, "Decorations");
}

// Call it after BuildStanding, which adds the GraphicsHandler that takes the ring's renderer;
// BuildGround alone adds none. The scale is set on the child only, so the building keeps its size.
void AddOwnersRing(SceneObject& building) {
    constexpr float LARGER = 1.35F;
    SceneObject& ring = building.Child("Team");
    ring.transform.SetLocalScale(LARGER);
    building.Get<GraphicsHandler>().teamIndicatorSpriteRenderer = &Show(ring, "effects/team-ring", "Decorations", -1);
}

void BuildGround(SceneObject& object) {
    object.Add<ScavenoRecyclableObject>();
    object.Add<ZandrelObjectComponent>();
    object.Add<ClientObjectNetworkHandler>();
    object.Add<ClientPhysicsComponent>();
}

void BuildProjectile(SceneObject& object, const std::string& picture) {
    GraphicsHandler& graphics = AddCommonParts(object, ParentTransformType::BULLET);
    object.Add<SortingGroup>();
    // The picture is handed to the GraphicsHandler; the trail, one order below it, is not.
    graphics.AddSpriteRenderer(Show(object.Child("Picture"), picture, "Projectiles"));
    Show(object.Child("Trail"), "effects/trail", "Projectiles", -1);
    object.Add<BulletBehavior>();
}

}  // namespace zandrel::object_templates
