/*
 * Keeps a rectangle that is safe and a smaller one that is to replace it, and works out from the
 * server time which places are poisoned in between. PrepareShrinkArea chooses and announces the
 * next rectangle, the current one blends into it from timeForSwitch on, and ActivateShrinkArea
 * makes it the current one. An announcement must therefore come before its activation. The
 * server's rectangles travel as events, and the receiving side rebuilds the same state from them,
 * so both compute the same blend.
 */
#include "rules/map/MapPoisonManager.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "protocol/events/SetMapPoisonExtentsEvent.h"
#include "rules/configuration/GameData.h"
#include "rules/map/GridManager.h"
#include "rules/match/SharedGameManager.h"
#include "rules/math/KessMath.h"

namespace zandrel {

// --- Rectangles ----------------------------------------------------------------------------------------------------

MapPoisonManager::Bounds MapPoisonManager::Bounds::Infinite() {
    // Half of the largest float, so that the full width of the rectangle can still be expressed
    // without overflow.
    constexpr float HALF = std::numeric_limits<float>::max() / 2;
    return {{}, {HALF, HALF}};
}

MapPoisonManager::Bounds MapPoisonManager::Bounds::Lerp(const Bounds& a, const Bounds& b, float t) {
    return {KessVec2::Lerp(a.center, b.center, t), KessVec2::Lerp(a.halfSize, b.halfSize, t)};
}

bool MapPoisonManager::Bounds::Contains(KessVec2 point) const {
    // The edge itself belongs to the rectangle.
    return std::abs(point.x - center.x) <= halfSize.x && std::abs(point.y - center.y) <= halfSize.y;
}

KessVec2 MapPoisonManager::Bounds::ClampPosition(KessVec2 position) const {
    // The half size must not be negative, since std::clamp requires its lower bound not to exceed
    // the upper one.
    return {std::clamp(position.x, center.x - halfSize.x, center.x + halfSize.x),
            std::clamp(position.y, center.y - halfSize.y, center.y + halfSize.y)};
}

// Each axis is shifted by as much as it sticks out. A middle of 8 with a half of 4 reaches 12;
// within 0 and 10 that is 2 too far, so the middle becomes 6. This needs a rectangle no larger
// than the other, as only one side is corrected.
void MapPoisonManager::Bounds::FitWithin(const Bounds& other) {
    const auto fit = [](float middle, float half, float otherMiddle, float otherHalf) {
        const float tooLow = (otherMiddle - otherHalf) - (middle - half);
        const float tooHigh = (middle + half) - (otherMiddle + otherHalf);
        if (tooLow > 0) return middle + tooLow;
        return tooHigh > 0 ? middle - tooHigh : middle;
    };
    center.x = fit(center.x, halfSize.x, other.center.x, other.halfSize.x);
    center.y = fit(center.y, halfSize.y, other.center.y, other.halfSize.y);
}

std::string MapPoisonManager::Bounds::ToString() const {
    return "Bounds(center=" + center.ToString() + ", halfSize=" + halfSize.ToString() + ")";
}

// --- The zone ------------------------------------------------------------------------------------------------------

void MapPoisonManager::ResetGrid() {
    lengthOfActivation = sharedGameManager.gameData->mapPoisonTimeForShrinks;
    currentSafeArea = Bounds::Infinite();
    nextSafeArea.reset();
    timeForSwitch = 0;
    stopped = false;
}

// Spreads the desired length over the shrinks needed to bring the smaller side down to 4. With a
// side of 64 and a shrink size of 0.5 that takes 4 shrinks. A length of 300 with 60 before the
// first leaves 60 per stage; if shrinking takes 20 and the pause 10, the warning lasts 30.
void MapPoisonManager::ResetGrid(int width, int height) {
    constexpr float SMALLEST_SIDE = 4;
    ResetGrid();
    currentSafeArea = {{}, {static_cast<float>(width) * 0.5F, static_cast<float>(height) * 0.5F}};
    // Without a desired length the warning time in the game data stays as it is.
    if (desiredGameTime <= 0) return;
    GameData& data = *sharedGameManager.gameData;
    const float smallerSide = std::max(static_cast<float>(std::min(width, height)), SMALLEST_SIDE);
    const float numShrinks =
        std::max(std::ceil(KessMath::Log(SMALLEST_SIDE / smallerSide, data.mapPoisonShrinkSize)), 1.0F);
    const float timePerStage = (desiredGameTime - data.mapPoisonTimeBeforeFirstShrink) / numShrinks;
    data.mapPoisonTimeShrinkWarning =
        std::max(timePerStage - (data.mapPoisonTimeForShrinks + data.mapPoisonTimeBetweenShrinks), 0.0F);
}

bool MapPoisonManager::IsInPoisonArea(KessVec2 position) const {
    // The cheap answers come first. The next area lies within the current one, so a place inside
    // it is safe at any moment of the shrink, and only the ring between the two needs the blended
    // rectangle.
    if (!currentSafeArea.Contains(position)) return true;
    if (!nextSafeArea || stopped || nextSafeArea->Contains(position)) return false;
    return !GetSafeBoundsNow().Contains(position);
}

MapPoisonManager::Bounds MapPoisonManager::GetSafeBoundsNow() const {
    if (!nextSafeArea || stopped) return currentSafeArea;
    // Before the switch the progress is negative and is clamped to 0, which gives the current
    // area. With a switch at 100 and a length of 20, the time 105 gives 0.25.
    const float progress = (sharedGameManager.GetServerTime() - timeForSwitch) / lengthOfActivation;
    return Bounds::Lerp(currentSafeArea, *nextSafeArea, KessMath::Clamp01(progress));
}

void MapPoisonManager::PrepareShrinkArea() {
    const GameData& data = *sharedGameManager.gameData;
    Bounds next = currentSafeArea;
    // An area this small closes to a point at its own centre. The length of activation stays that
    // of the stage before.
    if (currentSafeArea.halfSize.sqrMagnitude() < 1) {
        next.halfSize = {};
    } else {
        Random& generator = sharedGameManager.gridManager->GetUnsyncedRNG();
        const float x = generator.Float(-1, 1);
        const float y = generator.Float(-1, 1);
        // The centre may be drawn anywhere in the current area, and FitWithin pulls it back
        // afterwards. With a half size of 50 and a shrink size of 0.6 the new half is 30, so the
        // centre ends at most 20 away.
        next.center += {currentSafeArea.halfSize.x * x, currentSafeArea.halfSize.y * y};
        next.halfSize = currentSafeArea.halfSize * data.mapPoisonShrinkSize;
        next.FitWithin(currentSafeArea);
        const KessVec2 lost = currentSafeArea.halfSize - next.halfSize;
        // When the new area touches one edge, the opposite edge travels twice the lost half size.
        // Halves of 50 and 30 give up to 40 units, which at a speed of 2 take 20 seconds.
        lengthOfActivation = 2 * std::max(lost.x, lost.y) / data.mapPoisonShrinkSpeed;
    }
    nextSafeArea = next;
    timeForSwitch = sharedGameManager.GetServerTime() + data.mapPoisonTimeShrinkWarning;
    OnBoundsChanged.Raise();
}

void MapPoisonManager::ActivateShrinkArea() {
    // timeForSwitch is kept, because GetCurrentStateInfo still counts the pause after the shrink
    // from it.
    if (nextSafeArea) currentSafeArea = *nextSafeArea;
    nextSafeArea.reset();
}

bool MapPoisonManager::IsDoneShrinking() const {
    constexpr float NOTHING_LEFT = 0.1F;  // squared
    return currentSafeArea.halfSize.sqrMagnitude() < NOTHING_LEFT;
}

void MapPoisonManager::Stop() {
    lengthOfActivation = 99999;
    // From here on the current area alone decides what is safe, even if a shrink was under way.
    stopped = true;
}

// --- Between server and client -------------------------------------------------------------------------------------

std::optional<SetMapPoisonExtentsEvent> MapPoisonManager::GenerateServerToClientMapPoisonExtents(
    bool nextBounds) const {
    // Nothing to send while no next area is announced. A change time of 0 in the event marks the
    // current area, and the receiver tells the two kinds apart by it.
    if (nextBounds && !nextSafeArea) return std::nullopt;
    const Bounds& area = nextBounds ? *nextSafeArea : currentSafeArea;
    return SetMapPoisonExtentsEvent{.centerX = area.center.x,
                                    .centerY = area.center.y,
                                    .halfSizeX = area.halfSize.x,
                                    .halfSizeY = area.halfSize.y,
                                    .changeTime = nextBounds ? timeForSwitch : 0,
                                    .changeLength = nextBounds ? lengthOfActivation : 0};
}

void MapPoisonManager::ConsumeServerToClientMapPoisonExtents(const SetMapPoisonExtentsEvent& event) {
    const Bounds area{{event.centerX, event.centerY}, {event.halfSizeX, event.halfSizeY}};
    // Stores the new time and compares it with the old one. If 100 was held and 160 arrives, the
    // area announced before becomes the current one; a repeated 160 only sets the next area again.
    const bool isNews = std::exchange(timeForSwitch, event.changeTime) != event.changeTime;
    if (event.changeTime == 0) {
        currentSafeArea = area;
        nextSafeArea.reset();
        return;
    }
    // Another shrink is announced when the last one is over.
    if (isNews) ActivateShrinkArea();
    nextSafeArea = area;
    lengthOfActivation = event.changeLength;
}

MapPoisonManager::State MapPoisonManager::GetCurrentStateInfo(float& secondsLeft) const {
    const GameData& data = *sharedGameManager.gameData;
    const float now = sharedGameManager.GetServerTime();
    secondsLeft = 0;
    if (!sharedGameManager.ShouldMapPoisonBeActive()) return STATIC;
    if (timeForSwitch == 0) {
        secondsLeft =
            data.playerTimeUntilSpawn + sharedGameManager.modeStartTime + data.mapPoisonTimeBeforeFirstShrink - now;
        return WAITING;
    }
    // The remaining time is carried from phase to phase. With a switch at 100, a length of 20 and
    // a pause of 10, the time 90 gives 10 of warning, 105 gives 15 of shrinking and 125 gives 5 of
    // waiting.
    secondsLeft = timeForSwitch - now;
    if (secondsLeft > 0) return WARNING;
    secondsLeft += lengthOfActivation;
    if (secondsLeft > 0) return SHRINKING;
    secondsLeft += data.mapPoisonTimeBetweenShrinks;
    return WAITING;
}

}  // namespace zandrel
