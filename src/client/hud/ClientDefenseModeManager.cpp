/*
 * Keeps the client's picture of a defense match from two server events. A state event sets the
 * phase, loads the wave from the stage's configuration, and leads to the announcement and the
 * metrics. A status event then replaces the planned amounts in that wave by what is left, from
 * which the enemies are counted by kind. Panels read the results after PhaseChanged or
 * StatusChanged. Apart from that, the manager follows the spawners and crystals as they are
 * tracked, for the arrows at the edge and for the names of the crystals.
 */
#include "client/hud/ClientDefenseModeManager.h"

#include <algorithm>
#include <cmath>

#include "accounts/CustomMetricsManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/arena/ClientCameraManager.h"
#include "client/connection/ClientNetworkManager.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/hud/InstructionPanelManager.h"
#include "client/map/MinimapManager.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/player/PlayerHandler.h"
#include "client/ui/Confetti.h"
#include "client/ui/UIManager.h"
#include "core/LoggerBase.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "protocol/UpdateEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedDefenseModeManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

void AddSkull(SceneObject& companion) {
    auto& skull = companion.Add<SpriteRenderer>("icons/skull");
    skull.SetLayer("Projectiles");
    skull.SetOrder(1);
    companion.transform.SetLocalScale(0.8F);
}

}  // namespace

ClientDefenseModeManager::ClientDefenseModeManager()
    : spawnerArrows(object, *gameManager.cameraManager->mainCamera,
                    {.picture = "arrows/chevron",
                     .color = Color::Hex(0xFF4B45),
                     .addCompanion = AddSkull,
                     .companionInset = 0.8F}) {
    events = gameManager.networkManager->EventApplied.Subscribe([this](const UpdateEvent& event) {
        if (const auto* change = event.As<SetDefenseModeStateEvent>()) ConsumeSetDefenseModeStateEvent(*change);
        if (const auto* news = event.As<DefenseModeStatusEvent>()) ConsumeDefenseModeStatusEvent(*news);
    });
    states = gameManager.NetworkGameStateChangedEvent.Subscribe([this](NetworkGameState, int) { ResetState(); });
    ClientObjectManager& match = *gameManager.objectManager;
    // The place is read once, when tracking starts. The pointer to a spawner serves later just to
    // find its entry again when tracking stops.
    trackingStarted = match.TrackingStarted.Subscribe([this](SceneObject& thing, ObjectType type) {
        const Vector2 place = thing.transform.Position().Flat();
        if (type == ObjectType::DEFENSE_SPAWNER) spawners.push_back({&thing, place});
        if (type == ObjectType::DEFENSE_CRYSTAL) {
            crystals[thing.Get<ClientObjectNetworkHandler>().serverObjectID] = place;
        }
    });
    trackingStopped = match.TrackingStopped.Subscribe([this](const SceneObject& thing) {
        std::erase_if(spawners, [&thing](const Spawner& spawner) { return spawner.object == &thing; });
        // While the match goes on, a crystal that is no longer tracked keeps its place. Without it
        // the middle would shift, the others could change their names, and with a single one left
        // there would be no names at all.
        const bool isOver = gameManager.changingState || gameManager.gameState == GameState::ENDING_SCREEN;
        if (isOver) crystals.clear();  // the whole match goes
    });
}

void ClientDefenseModeManager::ResetState() {
    // With the wave emptied here, the next state event loads one whatever its phase. Spawners and
    // crystals stay, for they follow the tracking of objects instead.
    phase = {.numPlayersAtStartOfWave = 1};
    lastStatus = {};
    wave.reset();
    enemies.clear();
    PhaseChanged.Raise();
}

const DefenseStage* ClientDefenseModeManager::Stage() const {
    return Shared().gameData->GetDefenseConfig(phase.stageId);
}

float ClientDefenseModeManager::OriginalCrystalHealth() const {
    return Shared().gameData->GetStartHealthForObjectType(ObjectType::DEFENSE_CRYSTAL, 1);
}

std::vector<const char*> ClientDefenseModeManager::CrystalNames() const {
    // A side needs another crystal to compare with, so a single one gets no name.
    if (crystals.size() < 2) return {};
    Vector2 middle;
    for (const auto& [id, place] : crystals)
        middle += place / static_cast<float>(crystals.size());
    std::vector<const char*> names;
    for (const auto& [id, place] : crystals) {
        const Vector2 way = place - middle;
        // The longer part of the way from the middle decides. Crystals at (0, 12), (-9, -3) and
        // (9, -3) have their middle at (0, 2): the first lies (0, 10) from it and is North, the
        // others lie (-9, -5) and (9, -5) and are West and East. If both parts are equally long,
        // it is South or North.
        if (std::abs(way.x) > std::abs(way.y)) {
            names.push_back(way.x < 0 ? "InGame/Crystal/West" : "InGame/Crystal/East");
        } else {
            names.push_back(way.y < 0 ? "InGame/Crystal/South" : "InGame/Crystal/North");
        }
    }
    return names;
}

// --- News ------------------------------------------------------------------------------------------------------------

void ClientDefenseModeManager::ConsumeSetDefenseModeStateEvent(const SetDefenseModeStateEvent& event) {
    // Has to come first, as Stage, WaveTitle, Announce and LogWaveEvent all read the phase from
    // here.
    phase = event;
    gameManager.minimapManager->PrepareBoxMinimap();
    // Preparation begins a new wave. In later phases the one at hand is kept, because status
    // events have written the remaining amounts into it; it is loaded then just if there is none,
    // as after joining in the middle of a battle.
    if (event.defenseModeState == DefenseModeState::PREPARATION || !wave) {
        const DefenseStage* stage = Stage();
        wave.reset();
        // Waves count from 0: of 5 waves the numbers 0 to 4 are found, and a higher one leaves the
        // wave empty.
        if (stage && event.waveNumber < stage->waves.size()) wave = stage->waves[event.waveNumber];
        if (!stage) Log().Warn("ClientDefenseModeManager does not know the stage {0}", event.stageId);
    }
    // The list stays empty until the next status event counts again, so whoever hears PhaseChanged
    // finds no enemies yet.
    enemies.clear();
    if (event.defenseModeState == DefenseModeState::VICTORY) {
        Confetti::Throw(gameManager.uiManager->Layer(ScreenLayer::BACKDROP));
        for (const auto& [id, player] : gameManager.allPlayersObjectIds)
            player->PlayWinAnimation();
    }
    PhaseChanged.Raise();
    Announce();
    LogWaveEvent();
}

void ClientDefenseModeManager::LogWaveEvent() const {
    // Stays null in phases that are not logged, such as preparation and victory.
    const char* subCategory = nullptr;
    if (phase.defenseModeState == DefenseModeState::BATTLE) subCategory = "wave_start";
    if (phase.defenseModeState == DefenseModeState::RESULTS) subCategory = "wave_won";
    if (phase.defenseModeState == DefenseModeState::DESTROYED) subCategory = "wave_lost";
    if (!subCategory) return;
    gameManager.customMetricsManager->LogEvent(
        std::string("wave_gameplay/") + subCategory,
        EventParameters()
            .Add("wave_number", std::int64_t{phase.waveNumber + 1})
            .Add("stage_id", phase.stageId)
            .Add("num_humans_at_start", std::int64_t{phase.numPlayersAtStartOfWave}));
}

void ClientDefenseModeManager::ConsumeDefenseModeStatusEvent(const DefenseModeStatusEvent& event) {
    // Stored in every phase, so that CrystalHealth stays current even when the enemies are no
    // longer counted and StatusChanged is not raised.
    lastStatus = event;
    const DefenseModeState state = phase.defenseModeState;
    if (state != DefenseModeState::PREPARATION && state != DefenseModeState::BATTLE) return;
    if (wave) {
        // The three lists may differ in length, and just the part they share is read. Spawners
        // beyond it keep their planned amounts.
        const std::size_t known =
            std::min({wave->spawners.size(), event.creepsToSpawn.size(), event.creepsAlive.size()});
        for (std::size_t index = 0; index < known; ++index) {
            if (!wave->spawners[index]) continue;
            // The sum is already a number of creeps, hence the burst of 1: with 5 to spawn and 2
            // alive CountEnemies must get 7, while a planned burst of 3 would make it 21.
            wave->spawners[index]->amount = event.creepsToSpawn[index] + event.creepsAlive[index];
            wave->spawners[index]->burst = 1;
        }
    }
    CountEnemies();
    StatusChanged.Raise();
}

void ClientDefenseModeManager::CountEnemies() {
    enemies.clear();
    if (!wave) return;
    const float strength = SharedDefenseModeManager::CalcCreepLevelMultiplier(phase.numPlayersAtStartOfWave);
    for (const auto& spawner : wave->spawners) {
        if (!spawner) continue;
        // Spawners of one kind share an entry, which takes its level from the first of them: at a
        // strength of 1.5 level 3 becomes 4.5 and is shown as 4. Inserting can move the vector's
        // contents, so the iterator is taken anew from insert.
        auto known = std::ranges::find(enemies, spawner->creepType, &Enemy::type);
        if (known == enemies.end()) {
            const int level = static_cast<int>(std::floor(strength * static_cast<float>(spawner->level)));
            known = enemies.insert(known, {spawner->creepType, level, 0});
        }
        known->count += spawner->amount * spawner->burst;
    }
    // Done after the loop, since a spawner that has nothing left may share its kind with one that
    // has.
    std::erase_if(enemies, [](const Enemy& enemy) { return enemy.count == 0; });
}

// --- Words -----------------------------------------------------------------------------------------------------------

std::string ClientDefenseModeManager::WaveTitle() const {
    // The phase counts waves from 0 and players from 1, so number 4 of 5 waves gives 5 and is
    // called the final one.
    const std::size_t current = phase.waveNumber + 1U;
    const std::size_t total = Stage() ? Stage()->waves.size() : 0;
    if (current == total) return Translate(object, "Generic/FinalWave");
    return Translate(object, "InGame/WaveLabel",
                     {{"currentWave", std::to_string(current)}, {"totalWaves", std::to_string(total)}});
}

void ClientDefenseModeManager::Announce() const {
    InstructionPanelManager& panel = *gameManager.uiManager->inGameUIController->instructionPanel;
    const TokenParameters current{{"currentWave", std::to_string(phase.waveNumber + 1)}};
    switch (phase.defenseModeState) {
        case DefenseModeState::PREPARATION:
            return panel.Show(
                phase.waveNumber == 0 ? Translate(object, "InGame/Instructions/ProtectCrystal") : WaveTitle(),
                Translate(object, "InGame/Instructions/GetDefensesInPlace"), false, false);
        case DefenseModeState::BATTLE:
            return panel.Show(Translate(object, "InGame/Instructions/WaveBegins", current),
                              Translate(object, "InGame/Instructions/IncomingEnemies"), true, false);
        case DefenseModeState::VICTORY:
            return panel.Show(Translate(object, "Generic/YouWin"), Translate(object, "Generic/Congratulations"), false,
                              false);
        case DefenseModeState::DESTROYED:
            return panel.Show(Translate(object, "Generic/YouLose") + "...",
                              Translate(object, "InGame/Instructions/CrystalDestroyed"), false, false);
        case DefenseModeState::RESULTS:
        case DefenseModeState::UNINITIALIZED:
            break;
    }
}

// --- Where they come from --------------------------------------------------------------------------------------------

void ClientDefenseModeManager::OnFrame() {
    // Arrows are asked for just while a wave is coming or fought and the player is in play. Settle
    // follows in each frame, also when nothing was pointed to.
    const bool isComing =
        phase.defenseModeState == DefenseModeState::PREPARATION || phase.defenseModeState == DefenseModeState::BATTLE;
    if (isComing && gameManager.uiManager->uiState == UIState::PLAYING) {
        int number = 0;
        for (const Spawner& spawner : spawners)
            spawnerArrows.PointTo(number++, spawner.place);
    }
    spawnerArrows.Settle();
}

}  // namespace zandrel
