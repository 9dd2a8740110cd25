#pragma once

#include "client/app/StaticString.h"
#include "core/Ref.h"
#include "engine/scene/Component.h"

namespace zandrel {

class Text;

/// Shows how fast the game is drawn, in frames a second.
class FPSText final : public Component {
public:
    /// In seconds.
    float updateInterval = 1;
    /// What the longest frame of the interval makes, not the average.
    bool showLowestOverInterval = true;
    Ref<Text> fpsText;

    int TotalNumFrames() const { return totalNumFrames; }

    void OnStarted() override;
    void OnFrame() override;

private:
    void EndInterval();

    float accumulated = 0;  // the rates of all frames
    int frames = 0;
    float timeLeft = 0;
    int totalNumFrames = 0;
    float maxFrameTime = 1;
    StaticString number{10};
};

}  // namespace zandrel
