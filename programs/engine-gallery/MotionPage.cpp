/*
 * Shows four kinds of motion in four cards: tweens with different eases, a sequence of steps that
 * repeats, clips that an animator plays, and sounds whose volume is faded. Treasure and Loudness
 * are components that run by themselves once their pointers are set, while the other cards only
 * set up objects and handlers. The components are added first and get their pointers afterwards,
 * so they use them no earlier than OnStarted or OnFrame.
 */
#include <algorithm>
#include <cmath>
#include <string>

#include "Cards.h"
#include "Pages.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Sequence.h"
#include "engine/animation/Tweens.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/Sound.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "system/Folders.h"

namespace zandrel {
namespace {

/// Coins that race on the same way in the same time.
void ShowEases(SceneObject& card) {
    card.Add<Image>("interface/field");
    // Five rows, 44 apart, from 88 down to -88, lie evenly around the middle of the card.
    float y = 88;
    for (const auto& [name, ease] : {std::pair("Linear", Ease::LINEAR),
                                     {"Out quad", Ease::OUT_QUAD},
                                     {"In out cubic", Ease::IN_OUT_CUBIC},
                                     {"Out back", Ease::OUT_BACK},
                                     {"Out elastic", Ease::OUT_ELASTIC}}) {
        Text& label = AddLabel(card, name, style::SMALL_SIZE);
        // With the pivot at the left, names of any length begin at the same x.
        label.rect.SetPivot({0, 0.5F});
        label.rect.SetAnchoredPosition({-268, y});
        SceneObject& coin = AddRectangle(card, "Coin", {36, 36});
        coin.Add<Image>("world/coin");
        coin.Rect().SetAnchoredPosition({-110, y});
        // Each coin goes from -110 to 150 and back with the same duration, so all turn at the same
        // moment and only the ease tells them apart. The back and elastic eases overshoot the end
        // on the way.
        MoveAnchoredXTo(coin, 150, 1.6F).SetEase(ease).SetLoops(Tween::ENDLESS, Loop::BACK_AND_FORTH);
        y -= 44;
    }
}

// The path starts at the folder of the program, so it does not depend on where the program was
// started. The kind is the ending with its dot: "effects/collect-gold" and ".wav" give the file
// collect-gold.wav.
std::shared_ptr<const AudioClip> ReadSound(const std::string& name, const char* kind) {
    return AudioClip::Read({name, ContentKind::SOUND, ProgramFolder() / "../data/Resources/Sounds" / (name + kind)});
}

/// Shakes, springs open, throws its gold into the purse, and closes for the next time.
class Treasure final : public Component {
public:
    // Waits until the start, because ShowSequence sets chest, purse and amount only after it has
    // added the component.
    void OnStarted() override { Start(OpenAgainAndAgain()); }

    SpriteRenderer* chest = nullptr;
    SpriteRenderer* purse = nullptr;
    Text* amount = nullptr;

private:
    // A coroutine without an end. Each round builds a new sequence and is suspended until that has
    // run, so two openings never overlap.
    Routine OpenAgainAndAgain() {
        while (true) {
            const Sequence opening = Open();
            co_await opening;
        }
    }

    // Lines up one opening: 0.6 of shaking, 0.4 of springing open, eight coins at 0.12 each, then
    // waits of 1 and 0.5, which makes 3.46 in all. The picture changes between the two punches, so
    // the chest springs as an open one.
    Sequence Open() {
        Sequence steps(object);
        steps.Append(PunchPosition(chest->object, {0.1F, 0}, 0.6F))
            .Call([this] { chest->ShowSprite(scene.sprites.Find("world/chest-open")); })
            .Append(PunchScale(chest->object, {0.25F, 0.25F}, 0.4F));
        for (int coin = 0; coin < 8; ++coin)
            steps.Call([this] { ThrowCoin(); }).Wait(0.12F);
        // The last coin leaves at 1.84 and lands 0.7 later, at 2.54. The wait of 1 keeps the chest
        // open until 2.96, after that landing.
        return steps.Wait(1).Call([this] { chest->ShowSprite(scene.sprites.Find("world/chest")); }).Wait(0.5F);
    }

    // Two tweens make the arc: x moves evenly for 0.7, while y rises to 1 and falls back in two
    // turns of 0.35. Both end together, and as chest and purse stand at the same height, the coin
    // arrives at the purse.
    void ThrowCoin() {
        SceneObject& coin = AddSprite(object, "world/coin", chest->transform.LocalPosition().Flat()).object;
        // Puts the coin in front of the chest and the purse, which are on the same layer.
        coin.Get<SpriteRenderer>().SetOrder(1);
        MoveLocalXTo(coin, purse->transform.LocalPosition().x, 0.7F).SetEase(Ease::LINEAR);
        MoveLocalYTo(coin, 1, 0.35F).SetLoops(2, Loop::BACK_AND_FORTH).OnComplete([this, &coin] {
            coin.Destroy();
            amount->SetText(std::to_string(gold += 10));
            // Coins land every 0.12 but a punch lasts 0.2, so the last one is usually still
            // running. Finishing it first brings the purse back to its own size; otherwise the new
            // punch would start from a swollen one.
            CompleteTweens(purse->object);
            PunchScale(purse->object, {0.2F, 0.2F}, 0.2F);
        });
    }

    // Is not reset between openings, so each one adds 8 * 10 = 80.
    int gold = 0;
};

void ShowSequence(SceneObject& card) {
    SceneObject& stage = AddStage(card);
    // Sits on the stage itself, so the coins it adds share the coordinates of the chest and the
    // purse.
    auto& treasure = stage.Add<Treasure>();
    treasure.chest = &AddSprite(stage, "world/chest", {-2.5F, -0.6F});
    treasure.purse = &AddSprite(stage, "world/gold", {2.5F, -0.6F});
    treasure.amount = &AddTitle(card, "0");
    treasure.amount->outline = style::OUTLINE;
    treasure.amount->rect.SetSize({160, 50});
    treasure.amount->rect.SetAnchoredPosition({160, 40});
}

AnimationClip MakeWalk(SpriteIndex& sprites) {
    // Four pictures at 8 a second make one round in half a second. The standing knight comes
    // between the two steps, so it is listed twice.
    AnimationClip walk{.name = "Walk", .framesPerSecond = 8};
    for (const char* step : {"world/knight-step-1", "world/knight", "world/knight-step-2", "world/knight"})
        walk.frames.push_back(sprites.Find(step));
    return walk;
}

/// Clips show pictures in turn, or move the object, or both.
void ShowStates(SceneObject& card) {
    SceneObject& stage = AddStage(card);
    SpriteRenderer& knight = AddSprite(stage, "world/knight", {0, -0.3F});
    knight.transform.SetLocalScale(1.5F);
    // A pose sets the whole scale and does not add to it, so it repeats the 1.5 from above. The
    // height swings between 1.45 and 1.55, once in about 1.6 seconds.
    const auto breathe = [](SceneObject& object, float seconds) {
        object.transform.SetLocalScale({1.5F, 1.5F + 0.05F * std::sin(seconds * 4)});
    };
    // The absolute value turns each half wave into a hop, so the knight never sinks below -0.3. It
    // rises to 0.3, and a hop takes about 0.4 seconds.
    const auto jump = [](SceneObject& object, float seconds) {
        object.transform.SetLocalPosition({0, -0.3F + 0.6F * std::abs(std::sin(seconds * 8))});
    };
    const auto set = std::make_shared<AnimationSet>(AnimationSet{
        "Knight",
        {MakeWalk(stage.scene.sprites), {.name = "Breathe", .pose = breathe}, {.name = "Jump", .pose = jump}}});
    auto& animator = knight.object.Add<Animator>(set);

    RowLayout& row = AddRow(card);
    row.padding = LayoutGroup::Padding::All(style::GAP);
    row.align = LayoutAlign::END;
    row.spread = LayoutAlign::FILL;
    // The buttons come from the clips of the set, so a new clip gets its button without further
    // code. The handler keeps a copy of the name.
    for (const AnimationClip& clip : set->clips) {
        Button& button = AddButton(row.object, clip.name);
        button.object.Rect().SetWidth(170);
        button.Clicked.Add([&animator, name = clip.name] { animator.Play(name); });
    }
}

/// Says what is heard.
struct Loudness final : Component {
    void OnFrame() override {
        std::string names;
        float loudest = 0;
        for (const Sound::Playing& playing : scene.System<Sound>().NowPlaying()) {
            names += (names.empty() ? "" : ", ") + playing.clip->name;
            // The bar follows the loudest sound and not the sum, so several sounds at once do not
            // push it past the end.
            loudest = std::max(loudest, playing.volume);
        }
        text->SetText(names.empty() ? "Silence" : names);
        // The right anchor is a share of the line, so a volume of 0.5 fills about half of it.
        bar->rect.SetAnchors({0, 0}, {loudest, 1});
    }

    // Both pointers are used in every frame without a check, so ShowSound has to set them before
    // the first one.
    Text* text = nullptr;
    Image* bar = nullptr;
};

void ShowSound(SceneObject& card) {
    ColumnLayout& column = AddColumn(card);
    column.padding = {};
    column.spread = LayoutAlign::FILL;
    auto& loudness = card.Add<Loudness>();
    loudness.text = &AddLabel(column.object, "Silence");
    SceneObject& line = AddRectangle(column.object, "Line", {540, 36});
    line.Add<Image>("interface/field");
    SceneObject& fill = line.Child("Fill");
    fill.Rect().Stretch(6, 6, 6, 6);
    loudness.bar = &fill.Add<Image>("interface/bar");
    loudness.bar->color = style::FILL;

    // The music has a source apart from the effects, so fading or stopping it leaves the sound of
    // the coin alone.
    auto& music = card.Add<AudioSource>();
    music.SetClip(ReadSound("music/waiting-area", ".ogg"));
    music.SetLoops(true);
    RowLayout& row = AddRow(column.object);
    AddButton(row.object, "Music", style::MAIN_BUTTON).Clicked.Add([&music] {
        // A fade that is still running would go on lowering the volume and stop the music at its
        // end. After a finished fade the volume is 0, so it has to be raised again before playing.
        KillTweens(music);
        music.SetVolume(1);
        music.Play();
    });
    AddButton(row.object, "Fade out").Clicked.Add([&music] {
        // Stops only once the volume has reached 0, so the end is not heard as a cut.
        VolumeTo(music, 0, 3).OnComplete([&music] { music.Stop(); });
    });
    auto& effects = column.object.Add<AudioSource>();
    // The sound is read once, when the page is built, and kept by the handler, so a press does not
    // have to wait for the file.
    AddButton(row.object, "Coin").Clicked.Add([&effects, coin = ReadSound("effects/collect-gold", ".wav")] {
        effects.PlayOneShot(coin);
    });
    // Runs after the last button is added, since it reaches only the children that the row has by
    // then.
    for (const auto& button : row.object.Children())
        button->Rect().SetWidth(176);
}

}  // namespace

const Template MOTION_PAGE("Motion", [](SceneObject& page) {
    // Two columns of 608 and two rows of 296, with gaps of 16, fill the room of 1232 by 608.
    SceneObject& cards = AddCards(page, {608, 296});
    ShowEases(AddCard(cards, "Five ways to the same place"));
    ShowSequence(AddCard(cards, "One step after the other"));
    ShowStates(AddCard(cards, "States of a figure"));
    ShowSound(AddCard(cards, "Sounds that fade"));
});

}  // namespace zandrel
