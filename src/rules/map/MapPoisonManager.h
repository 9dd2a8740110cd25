#pragma once

#include <optional>
#include <string>

#include "core/Signal.h"
#include "rules/math/KessVec2.h"

namespace zandrel {

class SharedGameManager;
struct SetMapPoisonExtentsEvent;

/// The safe zone that shrinks. Client and server answer alike whether a place is poisoned.
class MapPoisonManager {
public:
    enum State {
        STATIC = 0,   // no zone
        WAITING = 1,  // for an announcement
        WARNING = 2,  // the next area is announced
        SHRINKING = 3,
    };
    /// A rectangle by its centre.
    struct Bounds {
        static Bounds Infinite();
        static Bounds Lerp(const Bounds& a, const Bounds& b, float t);

        bool Contains(KessVec2 point) const;
        KessVec2 ClampPosition(KessVec2 position) const;
        /// Moves the rectangle into the other, keeping its size.
        void FitWithin(const Bounds& other);
        std::string ToString() const;

        KessVec2 center;
        KessVec2 halfSize;
    };

    explicit MapPoisonManager(SharedGameManager& shared) : sharedGameManager(shared) {}

    /// The whole map is safe, and the stages fill the desired length of the match.
    void ResetGrid(int width, int height);
    /// No zone at all.
    void ResetGrid();
    bool IsInPoisonArea(KessVec2 position) const;
    /// False while no area is announced.
    bool IsInNextPoisonArea(KessVec2 position) const { return nextSafeArea && !nextSafeArea->Contains(position); }
    const Bounds& GetSafeBounds() const { return currentSafeArea; }
    /// On its way from one to the next while it shrinks.
    Bounds GetSafeBoundsNow() const;
    const std::optional<Bounds>& GetNextSafeBounds() const { return nextSafeArea; }
    const Bounds& GetSafestBoundsKnown() const { return nextSafeArea ? *nextSafeArea : currentSafeArea; }

    void PrepareShrinkArea();
    void ActivateShrinkArea();
    bool IsDoneShrinking() const;
    /// The server time at which the announced shrink begins; 0: nothing is announced.
    float GetTimeForSwitch() const { return timeForSwitch; }
    /// Seconds that the announced shrink takes.
    float GetLengthOfActivation() const { return lengthOfActivation; }
    std::optional<SetMapPoisonExtentsEvent> GenerateServerToClientMapPoisonExtents(bool nextBounds) const;
    void ConsumeServerToClientMapPoisonExtents(const SetMapPoisonExtentsEvent& event);
    State GetCurrentStateInfo(float& secondsLeft) const;
    void SetDesiredGameTime(float seconds) { desiredGameTime = seconds; }
    void Stop();

    Signal<> OnBoundsChanged;

private:
    SharedGameManager& sharedGameManager;
    Bounds currentSafeArea = Bounds::Infinite();
    std::optional<Bounds> nextSafeArea;
    float timeForSwitch = 0;
    float lengthOfActivation = 0;  // seconds
    float desiredGameTime = 0;
    bool stopped = false;
};

}  // namespace zandrel
