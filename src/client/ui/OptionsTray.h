#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class Image;
class SceneObject;

/// The settings, sound, full screen and the way out, side by side.
class OptionsTray final : public ClientManagerBehaviour {
public:
    void OnCreated() override;

private:
    void Build();
    void ShowMuteState(bool isMuted);
    void ToggleFullscreen();

    void FitScreen();

    Image* soundIcon = nullptr;
    Subscription sizes;
    Subscription muteChanges;
};

}  // namespace zandrel
