#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class Image;

/// Sound, full screen and the way out, side by side.
class OptionsTray final : public ClientManagerBehaviour {
public:
    void OnCreated() override;

private:
    void Build();
    void ShowMuteState(bool isMuted);
    void ToggleFullscreen();

    Image* soundIcon = nullptr;
    Subscription muteChanges;
};

}  // namespace zandrel
