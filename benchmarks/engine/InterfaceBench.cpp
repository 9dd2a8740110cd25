/*
 * Measures texts, a long list and the opening of fonts, on a scene that holds little else. The two
 * text benchmarks change their text in each round and only paint, with no scene frame and no time
 * passing, so the layout of the new text makes up much of the work. The list stays unchanged
 * instead, and whole frames are run over it.
 */
#include <benchmark/benchmark.h>
#include <string>

#include "MeasureFrames.h"
#include "core/Arrivals.h"
#include "core/Clock.h"
#include "core/LoggerBase.h"
#include "engine/draw/Camera.h"
#include "engine/draw/View.h"
#include "engine/scene/Scene.h"
#include "engine/text/Fonts.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"

namespace zandrel {
namespace {

// The members are made in the order in which they are declared, so the canvas is there before the
// constructor's body adds the camera and runs a first frame, outside any measured time.
struct Stage {
    Stage() {
        scene.Create("camera").Add<Camera>();
        scene.Frame();
    }
    ConsoleLogger logger;
    ManualClock clock;
    Arrivals arrivals{logger};
    Scene scene{logger, clock, arrivals};
    Canvas& canvas = scene.Create("canvas").Add<Canvas>();
};

/// A number that is another one in every frame, as far as the list of quads.
void ShowANumber(benchmark::State& state) {
    Stage stage;
    Text& text = AddLabel(stage.canvas.object, "0");
    int number = 0;
    for (auto _ : state) {
        // Never longer than four digits: 9999 is followed by 0.
        text.SetText(std::to_string(++number % 10000));
        benchmark::DoNotOptimize(stage.scene.Paint());
    }
}
BENCHMARK(ShowANumber)->Unit(benchmark::kMicrosecond);

/// Wrapped, in two directions and shrunk to fit.
void ShowAParagraph(benchmark::State& state) {
    Stage stage;
    Text& text = AddRectangle(stage.canvas.object, "text", {300, 120}).Add<Text>();
    text.style.smallestSize = 10;
    // The Arabic words run from right to left within a sentence that runs from left to right, so a
    // line has to be put in order by direction.
    const std::string words = "The river is deep, قالت العجوز لابنتها, and nobody has ever crossed it at night. ";
    int number = 0;
    for (auto _ : state) {
        // The number at the end makes each text a new one, so a layout kept from the round before
        // does not fit.
        text.SetText(words + words + std::to_string(++number));
        benchmark::DoNotOptimize(stage.scene.Paint());
    }
}
BENCHMARK(ShowAParagraph)->Unit(benchmark::kMicrosecond);

/// 500 rows with a picture, a text and a button, of which a few are seen.
void KeepAListInOrder(benchmark::State& state) {
    Stage stage;
    ScrollView& list = AddList(AddPanel(stage.canvas.object, {600, 500}).object);
    for (int number = 0; number < 500; ++number) {
        SceneObject& row = AddRow(*list.content).object;
        AddRectangle(row, "picture", {40, 40}).Add<Image>();
        AddLabel(row, "Player " + std::to_string(number));
        AddButton(row, "Invite");
    }
    // No row is touched between the frames, so this is the price of merely having 500 of them.
    MeasureFrames(state, 10, [&] {
        stage.clock.Advance(1.0 / 60);
        stage.scene.Frame();
        benchmark::DoNotOptimize(stage.scene.Paint());
    });
}
BENCHMARK(KeepAListInOrder)->Unit(benchmark::kMicrosecond);

void OpenTheFonts(benchmark::State& state) {
    ConsoleLogger logger;
    ManualClock clock;
    Arrivals arrivals{logger};
    for (auto _ : state) {
        // A new scene in each round, so that its fonts are not there yet when they are asked for.
        // Making and removing the scene is therefore part of the time.
        Scene scene{logger, clock, arrivals};
        benchmark::DoNotOptimize(&scene.System<Fonts>());
    }
}
BENCHMARK(OpenTheFonts)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace zandrel
