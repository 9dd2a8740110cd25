#include "client/player/PlayerHandler.h"

#include "client/objects/ClientObjectNetworkHandler.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

PlayerHandler::PlayerHandler() = default;
PlayerHandler::~PlayerHandler() = default;

void PlayerHandler::OnCreated() {
    ClientMovingObjectHandler::OnCreated();
}
void PlayerHandler::OnFrame() {}
void PlayerHandler::OnDestroyed() {}

void PlayerHandler::OnSpawned() {
    ClientMovingObjectHandler::OnSpawned();
}
void PlayerHandler::OnAddedToScene() {
    AfterSpawn();
}
void PlayerHandler::OnDespawned() {
    ClientMovingObjectHandler::OnDespawned();
}
void PlayerHandler::AfterSpawn() {
    ClientMovingObjectHandler::AfterSpawn();
}
void PlayerHandler::OnDeath() {}

void PlayerHandler::ConsumeChangePlayerStateEvent(const ChangePlayerStateEvent& /*event*/) {}
void PlayerHandler::ChangeGameStateAndMode(NetworkGameMode /*mode*/, NetworkGameState /*state*/) {}
void PlayerHandler::SetFollowMode(PlayerState /*state*/) {}
void PlayerHandler::SetDemoMode() {}
void PlayerHandler::ResetStateForContinuedPlay(bool shouldResetAbilities) {
    ClientMovingObjectHandler::ResetStateForContinuedPlay(shouldResetAbilities);
}
void PlayerHandler::HandleStatisticsChanged() {
    ClientMovingObjectHandler::HandleStatisticsChanged();
}
void PlayerHandler::OnContinueButton(ObjectType /*desiredPlayerType*/) {}
void PlayerHandler::PlayWinAnimation() {}
void PlayerHandler::SetFalconAI(ClientAIHandler* /*falcon*/) {}
void PlayerHandler::RemoveLocalPlayer() {}
void PlayerHandler::ShowPlayerData(const SharedPlayerDataEvent& /*data*/) {}
bool PlayerHandler::IsSpectator() const {
    return false;
}
int PlayerHandler::ServerObjectID() const {
    return clientObjectNetworkHandler ? clientObjectNetworkHandler->serverObjectID : 0;
}
void PlayerHandler::ShootOrUseAbilityTowardsLocation(Vector2 /*worldPosition*/, bool /*isAutoAim*/) {}

}  // namespace zandrel
