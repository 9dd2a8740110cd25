/*
 * Measures what a frame costs the engine itself, without any game: a crowded scene up to the list
 * of quads, the same scene drawn in a window, fifty animated figures, and the making and removing
 * of many objects. The crowded scene is built once per benchmark from a fixed seed, so runs can be
 * compared. Time comes from a clock that moves only by hand, a sixtieth of a second per frame,
 * however long the frame really took.
 */
#include <benchmark/benchmark.h>
#include <chrono>
#include <memory>
#include <vector>

#include "MeasureFrames.h"
#include "core/Arrivals.h"
#include "core/Clock.h"
#include "core/Random.h"
#include "engine/animation/Animator.h"
#include "engine/draw/Camera.h"
#include "engine/draw/GlRenderer.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteDrawing.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/TileMap.h"
#include "engine/draw/Window.h"
#include "engine/figures/Figure.h"
#include "engine/figures/FigureMoves.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "system/Folders.h"

// A busy moment of a match on 1280 × 720 pixels: 3,000 sprites over a tile map, and 200 elements with a short text.

namespace zandrel {
namespace {

/// Discs with soft edges, all on one page.
std::vector<SpritePtr> MakeSprites() {
    constexpr int SIZE = 64;
    constexpr int COLUMNS = 8;
    auto page = Texture::Make(SIZE * COLUMNS, SIZE * COLUMNS, {.mipmaps = true});
    std::vector<SpritePtr> sprites;
    for (int number = 0; number < COLUMNS * COLUMNS; ++number) {
        std::vector<Pigment> pixels;
        for (int place = 0; place < SIZE * SIZE; ++place) {
            const float x = static_cast<float>(place % SIZE) - SIZE / 2.0F;
            const float y = static_cast<float>(place / SIZE) - SIZE / 2.0F;
            // The distance to the rim in pixels, negative outside the disc. The last four pixels
            // fade: 30 pixels from the middle `inside` is 2 and the opacity 0.5, in the middle it
            // is 32 and clamped to 1, in the corners it is clamped to 0.
            const float inside = SIZE / 2.0F - std::sqrt(x * x + y * y);
            pixels.push_back(Color{static_cast<float>(number) / 64, 0.5F, 0.8F, std::clamp(inside / 4, 0.0F, 1.0F)});
        }
        // Eight to a row: number 10 is in column 2 of row 1, so its box begins at 128, 64.
        const Texture::Box box{number % COLUMNS * SIZE, number / COLUMNS * SIZE, SIZE, SIZE};
        page->Write(box, pixels);
        Sprite sprite;
        // All the sprites share the page and keep it alive after this function has returned.
        sprite.texture = page;
        sprite.part = page->PartOf(box);
        sprite.pixels = {32, 32};
        sprites.push_back(std::make_shared<const Sprite>(std::move(sprite)));
    }
    return sprites;
}

// Walks sideways at its own speed and turns round beyond 10 units from the middle. As the steps
// are equally long here, the step after a turn leads back inside, and it does not turn on the spot
// again.
struct Wanderer : Component {
    explicit Wanderer(Random& random) : speed(random.Float(-1, 1)) {}
    void OnFrame() override {
        transform.SetLocalPosition(transform.LocalPosition() + Vector3(speed * scene.time.delta, 0));
        if (std::abs(transform.LocalPosition().x) > 10) speed = -speed;
    }
    float speed;
};

// The scene is given the logger, the clock and the arrivals, so they are declared before it: they
// are made earlier and destroyed later. The constructor's body runs when all members exist,
// `grass` among them, whose address goes to the tile map.
class Moment {
public:
    Moment() {
        auto& camera = scene.Create("camera").Add<Camera>();
        camera.halfHeight = 5.5F;
        camera.background = Color::Hex(0x304020);
        const std::vector<SpritePtr> sprites = MakeSprites();
        for (int number = 0; number < 3000; ++number) {
            SceneObject& object = scene.Create("sprite");
            const float x = random.Float(-9, 9);
            const float y = random.Float(-5, 5);
            object.transform.SetPosition({x, y});
            object.Add<SpriteRenderer>(random.Pick(sprites));
            // 300 of the 3,000 sprites move, the others stay where they are.
            if (number % 10 == 0) object.Add<Wanderer>(random);
        }
        AddGround(sprites);
        AddLabels(sprites);
    }

    void Frame() {
        // Before the scene's frame, so that this frame already sees the new time; the wanderers
        // multiply their speed by the difference.
        clock.Advance(1.0 / 60);
        scene.Frame();
    }

    Random random{1};
    ConsoleLogger logger;
    ManualClock clock;
    Arrivals arrivals{logger};
    Scene scene{logger, clock, arrivals};

private:
    void AddGround(const std::vector<SpritePtr>& sprites) {
        Sprite tile = *sprites[0];
        // A square out of the middle of the first disc, without the soft edge, so that
        // neighbouring tiles close up. A disc takes 0.125 of the page's width, and the square
        // reaches from 0.03 to 0.08 of it.
        tile.part = {tile.part.x + 0.03F, tile.part.y + 0.03F, 0.05F, 0.05F};
        grass.sprite = std::make_shared<const Sprite>(std::move(tile));
        auto& map = scene.Create("ground").Add<TileMap>();
        map.SetOrder(-1);
        // 24 rows of 40 places, 960 in all, which share one tile.
        for (int y = -12; y < 12; ++y) {
            for (int x = -20; x < 20; ++x)
                map.SetTile({x, y}, &grass);
        }
    }

    void AddLabels(const std::vector<SpritePtr>& sprites) {
        Sprite panel = *sprites[1];
        panel.border = {16, 16, 16, 16};
        const auto background = std::make_shared<const Sprite>(std::move(panel));
        auto& canvas = scene.Create("canvas").Add<Canvas>();
        canvas.SetOrder(1);
        for (int number = 0; number < 200; ++number) {
            SceneObject& label = AddRectangle(canvas.object, "label", {120, 30});
            label.Rect().SetAnchors({0, 0});
            // Ten columns of 128 and twenty rows of 36 fill 1280 × 720 exactly. Number 23 is in
            // column 3 of row 2, with its position at 448, 90.
            label.Rect().SetAnchoredPosition(
                {static_cast<float>(number % 10 * 128 + 64), static_cast<float>(number / 10 * 36 + 18)});
            label.Add<Image>(background);
            // Counting from 1000 gives all labels four digits and thus the same number of letters
            // to lay out.
            AddLabel(label, "Label " + std::to_string(1000 + number), style::SMALL_SIZE);
        }
    }

    PlainTile grass;
};

void FrameWithoutDrawing(benchmark::State& state) {
    Moment moment;
    MeasureFrames(state, 10, [&] {
        moment.Frame();
        benchmark::DoNotOptimize(moment.scene.Paint());
    });
}
BENCHMARK(FrameWithoutDrawing)->Unit(benchmark::kMicrosecond);

/// 50 guardians, half of them on their way, half in a fight.
void ShowFigures(benchmark::State& state) {
    ConsoleLogger logger;
    ManualClock clock;
    Arrivals arrivals{logger};
    Scene scene{logger, clock, arrivals};
    scene.sprites.Load(ProgramFolder() / "../data/Resources/Art");
    scene.Create("camera").Add<Camera>();
    for (int number = 0; number < 50; ++number) {
        SceneObject& guardian = scene.Create("guardian");
        guardian.transform.SetPosition({static_cast<float>(number % 10 - 5), static_cast<float>(number / 10 - 2)});
        // Figure and move follow different patterns, so both kinds walk and both attack: number 0
        // is a wizard that walks, number 3 one that attacks. There are 17 wizards and 33 warriors,
        // and 25 of the figures walk.
        guardian.Add<Figure>(number % 3 == 0 ? "guardians/wizard" : "guardians/warrior");
        guardian.Add<Animator>(FigureMoves(Fighting::SLASH)).Play(number % 2 == 0 ? "Walk" : "Attack");
    }
    MeasureFrames(state, 10, [&] {
        clock.Advance(1.0 / 60);
        scene.Frame();
        benchmark::DoNotOptimize(scene.Paint());
    });
}
BENCHMARK(ShowFigures)->Unit(benchmark::kMicrosecond);

void FrameDrawnByTheProcessor(benchmark::State& state) {
    Moment moment;
    // Declared after the moment whose scene it shows, so the window is closed while that scene
    // still exists.
    Window window(moment.scene, "Benchmark", Window::Place::OFF_SCREEN);
    double best = 1;
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        moment.Frame();
        window.Finish();
        window.Present();
        best = std::min(best, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
    state.counters["best_ms"] = best * 1000;
    state.counters["calls"] = window.NumDrawCalls();
}
BENCHMARK(FrameDrawnByTheProcessor)->Unit(benchmark::kMillisecond)->UseRealTime();

void CreateAndDestroy10000Objects(benchmark::State& state) {
    ConsoleLogger logger;
    ManualClock clock;
    Arrivals arrivals{logger};
    Scene scene{logger, clock, arrivals};
    for (auto _ : state) {
        SceneObject& parent = scene.Create("parent");
        for (int number = 0; number < 10000; ++number)
            parent.Child("child").Add<SpriteRenderer>();
        // The children go with their parent. The frame that follows is timed too, so whatever the
        // scene puts off until its next frame counts in the round that caused it.
        parent.Destroy();
        scene.Frame();
    }
}
BENCHMARK(CreateAndDestroy10000Objects)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace zandrel
