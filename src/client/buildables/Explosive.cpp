/*
 * Runs the blast of a thing, from the first look at its reach to the scorch mark. Begin starts a
 * life and may preview the area, Follow listens for the countdown, and Explode plays the blast
 * when the thing ends. They share wasTriggered: the countdown sets it, after which the preview
 * leaves the area alone and Explode has something to do. OnCreated has to run first, as it finds
 * the parts that the others use.
 */
#include "client/buildables/Explosive.h"

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/SoundType.h"
#include "client/arena/ClientCameraManager.h"
#include "client/buildables/EffectArea.h"
#include "client/effects/DecalManager.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientPhysicsComponent.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "engine/scene/SceneObject.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr float SECONDS_SHOWN = 0.5F;

}  // namespace

void Explosive::OnCreated() {
    area = &EffectArea::Below(object);
    graphicsHandler = object.Find<GraphicsHandler>();
    identity = object.Find<ZandrelObjectComponent>();
}

void Explosive::Begin(ObjectType kind) {
    wasTriggered = false;
    explosionType = kind;
    explosionRadius = Shared().gameData->GetStartStatisticForObjectType(kind, StatisticType::AOE_RADIUS, true);
    area->Hide();
    // What comes into view late gets no preview: at an age of 0.1 seconds the area shows, at 3 it
    // does not.
    if (identity->Age() < SECONDS_SHOWN) Start(ShowArea());
}

/// Only to who sees it being placed, which is known by the next frame.
Routine Explosive::ShowArea() {
    co_await NextUpdate();
    const bool isSeen = !graphicsHandler || graphicsHandler->IsCurrentlyVisibleForLocalPlayer();
    if (wasTriggered || !isSeen) co_return;
    area->Show(explosionRadius);
    co_await Seconds(SECONDS_SHOWN);
    // A countdown that began during the wait has shown the area as a warning, and hiding it here
    // would take that away.
    if (!wasTriggered) area->Hide();
}

void Explosive::Follow(bool countsDown) {
    // The countdown is reported again with later news, but may start the flashing just once.
    if (countsDown && !wasTriggered) CountDown();
}

void Explosive::CountDown() {
    constexpr Color RED{1, 0, 0, 1};
    constexpr int FLASHES = 10;
    constexpr float FLASH_SPEED = 0.5F;
    wasTriggered = true;
    if (graphicsHandler) graphicsHandler->FlashColor(RED, FLASHES, FLASH_SPEED);
    area->Show(explosionRadius);
}

bool Explosive::Explode(SoundType sound) {
    if (!wasTriggered) return false;
    const Vector2 position = transform.Position().Flat();
    gameManager.audioManager->PlaySound(sound, position);
    gameManager.objectManager->Exploded.Raise(position, explosionType, explosionRadius);
    gameManager.decalManager->SpawnNewDecal({.sprite = "effects/decal-scorch", .alpha = 0.8F}, position);
    // Nobody runs into what is gone on the server.
    if (auto* body = object.Find<ClientPhysicsComponent>()) body->RemoveBody();
    // The object outlives its blast by SECONDS_SHOWN, and is then removed from here.
    Start(Leave());
    return true;
}

Routine Explosive::Leave() {
    co_await Seconds(SECONDS_SHOWN);
    gameManager.objectManager->RemoveNonPlayerObject(identity->serverObjectID);
}

}  // namespace zandrel
