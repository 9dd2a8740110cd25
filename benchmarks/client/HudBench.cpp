#include <benchmark/benchmark.h>

#include "MeasureFrames.h"
#include "client/hud/InGameUIControllerNEW.h"
#include "client/hud/OverheadPanels.h"
#include "client/objects/Stage.h"
#include "client/ui/UIManager.h"

namespace zandrel {
namespace {

/// A frame of a match in which 50 hurt players stand around, as far as the list of quads; with all that lies over it,
/// or without.
void ShowFiftyPlayers(benchmark::State& state) {
    constexpr int PLAYERS = 50;
    const bool withHud = state.range(0) != 0;
    Stage stage(TestClient::Art::LOADED);
    stage.hub->uiManager->ChangeUIState(UIState::PLAYING);
    for (int number = 0; number < PLAYERS; ++number) {
        const auto column = static_cast<float>(number % 10);
        const auto row = static_cast<float>(number / 10);
        stage.Put(ObjectType::WARRIOR, {column - 5, row * 2 - 4});
        stage.Tell(StatisticType::HEALTH, 500);
    }
    stage.Run(3);
    stage.hub->overheadPanels->object.SetActive(withHud);
    stage.hub->uiManager->inGameUIController->object.SetActive(withHud);
    MeasureFrames(state, 60, [&] {
        stage.Frames(1, 1.0 / 60);
        benchmark::DoNotOptimize(stage.scene.Paint());
    });
}
BENCHMARK(ShowFiftyPlayers)->ArgName("hud")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace zandrel
