/*
 * Prepares the template of each configured kind of object while the game is in the lobby, one kind
 * per update. The lobby starts the routine, whether an event reports it or OnStarted finds it, and
 * a change to another state stops it. The flag shouldRun allows a single start, so a run that was
 * cut short is not taken up again.
 */
#include "client/objects/FirstPassSpawnManager.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/generated_enum_reflection.h>
#include <utility>

#include "client/app/GameManager.h"
#include "client/developer/ClientDebugManager.h"
#include "client/objects/ClientPrefabManager.h"
#include "client/objects/Scaveno.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void FirstPassSpawnManager::OnCreated() {
    gameStates = gameManager.GameStateChangedEvent.Subscribe([this](GameState now) {
        if (now == GameState::LOBBY) return RunFirstPassObjectSpawnsIfNecessary();
        if (IsRunning()) {
            Log().Warn("FirstPassSpawnManager the warm-up spawns are still running and are cancelled for {0}",
                       NameOf(now));
        }
        StopFirstPassObjectSpawns();
    });
}

/// Nobody tells of the lobby in which the client begins.
void FirstPassSpawnManager::OnStarted() {
    if (gameManager.gameState == GameState::LOBBY) RunFirstPassObjectSpawnsIfNecessary();
}

void FirstPassSpawnManager::RunFirstPassObjectSpawnsIfNecessary() {
    // The flag falls with the first call, so OnStarted and the event may both ask for the same
    // lobby without starting two runs.
    if (std::exchange(shouldRun, false)) Start(FirstPassObjectSpawns(), running);
}

void FirstPassSpawnManager::StopFirstPassObjectSpawns() {
    running.Stop();
}

Routine FirstPassSpawnManager::FirstPassObjectSpawns() {
    constexpr float SECONDS_TO_SHOW_HOME = 1;
    co_await Seconds(SECONDS_TO_SHOW_HOME);
    const auto& kinds = *google::protobuf::GetEnumDescriptor<ObjectType>();
    for (int index = 0; index < kinds.value_count(); ++index) {
        const auto type = static_cast<ObjectType>(kinds.value(index)->number());
        // Asked before the prefab manager, which would log an error for each kind that the
        // configuration leaves out.
        if (!Shared().configurationManager->FindObjectData(type)) continue;
        if (const Template* model = gameManager.prefabManager->GetPrefabFromObjectType(type))
            gameManager.scaveno->Prepare(*model);
        // Spreads the work over many updates; kinds that were skipped above cost no wait.
        co_await NextUpdate();
    }
    if (!gameManager.clientDebugManager->autoConnectDebug) co_return;
    constexpr float SECONDS_BEFORE_PLAY = 0.5F;
    co_await Seconds(SECONDS_BEFORE_PLAY);
    gameManager.people->teamStart->OnPlayReadyButtonHit();
}

}  // namespace zandrel
