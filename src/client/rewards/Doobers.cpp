/*
 * Lets small pictures fly from a source to a destination to show a gain. ShowDoobers puts a Swarm
 * on the panel layer, which plans every flight at once with growing delays. Each arrival plays a
 * sound and reports its share of the gain, and the last one removes the swarm.
 */
#include "client/rewards/Doobers.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <utility>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/ui/UIManager.h"
#include "core/Ref.h"
#include "engine/animation/Sequence.h"
#include "engine/animation/Tweens.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"

namespace zandrel {

namespace {

constexpr float SIZE = 60;
constexpr float UNIT = 62;  // of the distances below, in units of the screen

/// All doobers of one gain.
class Swarm final : public Component {
public:
    // The count must be at least 1, which ShowDoobers ensures, or amount would divide by zero. If
    // the most were 20, a gain of 50 would fly as 20 doobers worth 2.5 each. The field left is
    // declared before amount, which needs it.
    explicit Swarm(const Doobers& what)
        : doobers(what),
          counter(&what.destination),
          left(std::min(what.count, MOST_DOOBERS)),
          amount(static_cast<float>(what.count) / static_cast<float>(left)) {
        object.Rect().Stretch();
    }

    void Throw() {
        float gap = 0.22F;
        for (int index = 0; index < std::min(doobers.count, MOST_DOOBERS); ++index) {
            // The gap shrinks by a twentieth each time down to 0.07, so the first three start at
            // 0, about 0.20 and 0.38 seconds.
            gap = std::max(0.07F, gap * 0.95F);
            ThrowOne(gap * static_cast<float>(index));
        }
    }

    void OnFrame() override {
        // The counter may be destroyed or hidden during the flight; the swarm then ends early if
        // asked to, and doobers still in the air report nothing.
        const bool isCounted = counter && counter->IsActiveInHierarchy();
        if (doobers.endsWithDestination && !isCounted) object.Destroy();
    }

private:
    Vector2 PlaceOf(SceneObject& thing) const {
        return transform.ToLocal(thing.transform.ToWorld(thing.Rect().Area().Centre()));
    }

    Vector2 GatheringPoint() const {
        if (doobers.gathering) return PlaceOf(*doobers.gathering);
        const Vector2 source = PlaceOf(doobers.source);
        // A share of the way: 0 is the source, 0.5 the middle and 1 the destination.
        return source + (PlaceOf(doobers.destination) - source) * doobers.gatheredAt;
    }

    Vector2 Scattered() const {
        const float angle = scene.random.Float(0, 2 * std::numbers::pi_v<float>);
        // The square root spreads the points evenly over a disc of radius 1.8 * 62 = 111.6;
        // without it they would crowd in the middle.
        return Vector2{std::cos(angle), std::sin(angle)} * (1.8F * UNIT * std::sqrt(scene.random.Float()));
    }

    Ease RandomEase() const {
        static constexpr std::array EASES{Ease::IN_SINE, Ease::IN_QUAD, Ease::IN_CUBIC, Ease::IN_QUART};
        return scene.random.Pick(EASES);
    }

    void ThrowOne(float delay) {
        const Vector2 start = PlaceOf(doobers.source) + Vector2{scene.random.Float(-0.5F, 0.5F), -0.6F} * UNIT;
        const Vector2 pause = GatheringPoint() + Scattered();
        const Vector2 apex = (start + pause) / 2 + Vector2{0, scene.random.Float(2.5F, 3.5F) * UNIT};
        // Fixed before the flight starts, so a destination that moves later is not followed.
        const Vector2 end = PlaceOf(doobers.destination);

        Image& image = AddImage(object, "Doober", doobers.picture, {0.5F, 0.5F}, start, {SIZE, SIZE});
        image.catchesPointer = false;
        // Invisible until its delay is over, as all pictures are made at the same time.
        image.color.a = 0;
        SceneObject& icon = image.object;
        icon.transform.SetLocalScale(0.6F);

        // Without a rise the doober goes straight to its pause, and the second leg is left out.
        const Vector2 first = doobers.rises ? apex : pause;
        Sequence flight(icon);
        flight.SetDelay(delay)
            .Append(MoveAnchoredXTo(icon, first.x, 0.22F).SetEase(Ease::LINEAR))
            .Join(MoveAnchoredYTo(icon, first.y, 0.22F).SetEase(Ease::OUT_CUBIC))
            .Join(ScaleTo(icon, 1, 0.22F))
            .Join(FadeTo(image, 1, 0.1F));
        if (doobers.rises) {
            flight.Append(MoveAnchoredXTo(icon, pause.x, 0.35F).SetEase(Ease::OUT_QUAD))
                .Join(MoveAnchoredYTo(icon, pause.y, 0.35F).SetEase(Ease::IN_OUT_SINE));
        }
        // Across and up are eased separately and at random, so the paths bend differently.
        flight.Wait(0.66F)
            .Append(ScaleTo(icon, 0.7F, 0.38F).SetEase(Ease::IN_QUAD))
            .Join(MoveAnchoredXTo(icon, end.x, 0.35F).SetEase(RandomEase()))
            .Join(MoveAnchoredYTo(icon, end.y, 0.35F).SetEase(RandomEase()))
            .Call([this, &icon] { Arrive(icon); });
    }

    void Arrive(SceneObject& icon) {
        icon.Destroy();
        GameManager::Of(scene).audioManager->PlaySound(doobers.sound);
        if (--left == 0) object.Destroy();
        if (doobers.arrived) doobers.arrived(amount);
    }

    Doobers doobers;
    Ref<SceneObject> counter;
    int left;
    float amount;  // for which each of them stands
};

}  // namespace

// Gives null if there is nothing to show. The swarm destroys itself after the last arrival, so the
// pointer must not be relied on beyond that.
SceneObject* ShowDoobers(const Doobers& doobers) {
    if (doobers.count < 1) return nullptr;
    GameManager& hub = GameManager::Of(doobers.source.scene);
    SceneObject& swarm = hub.uiManager->Layer(ScreenLayer::PANELS).Child("Doobers");
    swarm.Add<Swarm>(doobers).Throw();
    return &swarm;
}

}  // namespace zandrel
