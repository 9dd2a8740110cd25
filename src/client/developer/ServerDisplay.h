#pragma once

#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "core/Ref.h"
#include "core/Signal.h"

namespace zandrel {

class Text;

/// Shows who decides where online matches are played.
class ServerDisplay final : public ClientManagerBehaviour {
public:
    Ref<Text> serverTextField;

    void RefreshMode();
    void HandleOfflineModeToggled() { RefreshMode(); }
    void HandleServerNameChanged(const std::string& newName);
    /// At most 9 letters, in capitals; "?" for none.
    void SetServerMode(const std::string& serverMode);

    void OnStarted() override;

private:
    std::string lastDisplayName;
    Subscription serverChanges;
    Subscription modeChanges;
};

}  // namespace zandrel
