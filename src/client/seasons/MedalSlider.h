#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "core/Ref.h"
#include "core/Signal.h"
#include "engine/animation/Sequence.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

class Image;
class ProgressBar;
class Text;

/// How far the player is to the next step of the medal road, and how many rewards wait there. A gain that nobody has
/// shown yet is seen to arrive.
class MedalSlider final : public ClientManagerBehaviour {
public:
    explicit MedalSlider(Vector2 size);

    /// From where medals fly here; none: they do not fly.
    void SetDooberSource(SceneObject* source) { dooberSource = source; }
    /// The last medals that were gained, as a part of the sequence of a screen.
    void AnimateDelta(int delta, Sequence& sequence);

    void OnCreated() override;
    void OnEnabled() override { Refresh(); }
    void OnDisabled() override;

private:
    void Refresh();
    void ShowTotal();
    /// On the road: how many steps are passed, and how much of the way to the next is done.
    float PlaceOf(float medals) const;
    /// The bar tells how much of the way between two steps is done.
    void SetFilled(float medals);
    void SetMedals(int medals);
    void Animate(int startMedals, int targetMedals, Sequence& sequence);
    void ShowClaimable();
    void HighlightClaimable();
    void StopHighlight();
    /// It swells while something can be taken on the medal road.
    void SetPulseAnimationEnabled(bool enabled);

    Text* totalMedalsText = nullptr;
    ProgressBar* bar = nullptr;
    SceneObject* medal = nullptr;
    Image* glow = nullptr;  // behind the medal
    SceneObject* claimBadge = nullptr;
    Text* claimBadgeText = nullptr;
    Ref<SceneObject> dooberSource;
    Sequence newTotal;
    Sequence highlight;
    Tween pulse;
    std::vector<Subscription> news;
};

}  // namespace zandrel
