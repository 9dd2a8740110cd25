#pragma once

namespace zandrel {

/// The rectangle that the poison spares: the current one when `changeTime` is 0, otherwise the next one.
struct SetMapPoisonExtentsEvent {
    float centerX = 0;
    float centerY = 0;
    float halfSizeX = 0;
    float halfSizeY = 0;
    float changeTime = 0;    // when the shrink towards it begins
    float changeLength = 0;  // seconds that the shrink takes

    static void Describe(auto& fields, auto& event) {
        fields("centerX", event.centerX);
        fields("centerY", event.centerY);
        fields("halfSizeX", event.halfSizeX);
        fields("halfSizeY", event.halfSizeY);
        fields("changeTime", event.changeTime);
        fields("changeLength", event.changeLength);
    }
};

}  // namespace zandrel
