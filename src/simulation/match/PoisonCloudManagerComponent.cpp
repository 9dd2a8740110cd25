/*
 * Runs the shrinking of the safe zone as one coroutine and passes each change of its bounds on to
 * all players. The coroutine only drives the shared zone; the announcements hang on the zone's own
 * signal, which also sets off an airdrop into the area announced.
 */
#include "simulation/match/PoisonCloudManagerComponent.h"

#include "protocol/events/SetMapPoisonExtentsEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/map/MapPoisonManager.h"
#include "rules/match/SharedGameManager.h"
#include "simulation/match/Airdrops.h"
#include "simulation/replication/NetworkManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

void PoisonCloudManagerComponent::OnAddedToScene() {
    boundsChanged = Shared().mapPoisonManager->OnBoundsChanged.Subscribe([this] { AnnounceZone(); });
    gameObject->StartCoroutine(RunStages());
}

void PoisonCloudManagerComponent::OnRemovedFromScene() {
    Shared().mapPoisonManager->Stop();
    boundsChanged.End();
    // The subscription has ended by now, so the state after Stop has to be announced by hand.
    AnnounceZone();
}

void PoisonCloudManagerComponent::AnnounceZone() {
    const auto zone = Shared().mapPoisonManager->GenerateServerToClientMapPoisonExtents(true);
    if (!zone) return;
    Zandrel().networkManager->SendEventToAllPlayers(*zone);
    Zandrel().airdrops->DropInto(*zone);
}

Routine PoisonCloudManagerComponent::RunStages() {
    MapPoisonManager& zone = *Shared().mapPoisonManager;
    const GameData& data = Data();
    while (Shared().ShouldChooseSpawn() && Zandrel().IsAnyPlayerStillSpawning())
        co_await Seconds(1);
    co_await Seconds(data.mapPoisonTimeBeforeFirstShrink);
    for (;;) {
        zone.PrepareShrinkArea();
        const float length = zone.GetLengthOfActivation();
        co_await Seconds(data.mapPoisonTimeShrinkWarning);
        co_await Seconds(length);
        zone.ActivateShrinkArea();
        // Tested before the pause, so the last stage ends the routine at once instead of waiting
        // for another shrink.
        if (zone.IsDoneShrinking()) co_return;
        co_await Seconds(data.mapPoisonTimeBetweenShrinks);
    }
}

}  // namespace zandrel
