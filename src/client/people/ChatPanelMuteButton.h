#pragma once

#include <string>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class Image;

/// Beside what somebody wrote: the player reads no more of it, or reads it again.
class ChatPanelMuteButton final : public ClientManagerBehaviour {
public:
    void OnCreated() override;

    void Init(const std::string& playerId, const std::string& playerName);
    void ToggleMute();

    Image* icon = nullptr;

private:
    void RefreshIcon();

    std::string _playerId;
    std::string _playerName;
    Subscription muteChanges;
};

}  // namespace zandrel
