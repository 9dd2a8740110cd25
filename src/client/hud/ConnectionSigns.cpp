/*
 * Turns two signals into two signs that end differently: the one for a stalled connection stays
 * until the signal comes with false, while the one for limited movement runs out by itself,
 * checked in each frame against scene time.
 */
#include "client/hud/ConnectionSigns.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/hud/InfoPill.h"
#include "client/player/PlayerNews.h"
#include "engine/scene/Scene.h"

namespace zandrel {

void ConnectionSigns::OnCreated() {
    // Has to come first, since the handlers below use the pills it makes.
    Build();
    gameManager.playerNews->ConnectionStalled.Add(
        [this](bool isStalled) { isStalled ? ShowBadConnectionIndicator() : HideBadConnectionIndicator(); });
    gameManager.networkManager->MovementLimited.Add([this](MovementLimitedFlags) { ShowMovementLimitedIndicator(); });
}

bool ConnectionSigns::IsShownIn(UIState state) const {
    return state == UIState::PLAYING || state == UIState::WAITING_AREA;
}

void ConnectionSigns::ShowBadConnectionIndicator() {
    badConnection->Show(Translate(object, "InGame/BadConnection"));
}

void ConnectionSigns::HideBadConnectionIndicator() {
    badConnection->Hide();
}

void ConnectionSigns::ShowMovementLimitedIndicator() {
    constexpr double SECONDS = 1;
    // A further signal moves the end on: one at 10.0 and one at 10.6 keep the sign up until 11.6.
    movementLimitedEnd = scene.time.now + SECONDS;
    movementLimited->Show(Translate(object, "InGame/MovementLimited"));
}

void ConnectionSigns::OnFrame() {
    if (movementLimited->object.IsActive() && scene.time.now >= movementLimitedEnd) movementLimited->Hide();
}

}  // namespace zandrel
