/*
 * Writes the name of the selected server, or "offline", into a text field. OnStarted shows the
 * first value and then subscribes to both changes, each of which leads through RefreshMode to
 * SetServerMode. The server name is remembered apart from the mode, so it comes back when offline
 * mode ends.
 */
#include "client/developer/ServerDisplay.h"

#include <algorithm>
#include <cctype>

#include "client/app/GameManager.h"
#include "client/connection/GameServerManager.h"
#include "core/Names.h"
#include "core/Text.h"
#include "engine/ui/Text.h"

namespace zandrel {

void ServerDisplay::OnStarted() {
    lastDisplayName = NameOf(gameManager.gameServerManager->SelectedServer());
    RefreshMode();
    serverChanges = gameManager.gameServerManager->ServerChanged.Subscribe(
        [this](GameServerName server) { HandleServerNameChanged(std::string(NameOf(server))); });
    modeChanges = gameManager.OnOfflineModeChanged.Subscribe([this] { HandleOfflineModeToggled(); });
}

void ServerDisplay::RefreshMode() {
    SetServerMode(gameManager.offlineMode ? "offline" : lastDisplayName);
}

void ServerDisplay::HandleServerNameChanged(const std::string& newName) {
    lastDisplayName = newName;
    RefreshMode();
}

void ServerDisplay::SetServerMode(const std::string& serverMode) {
    constexpr std::size_t LONGEST = 9;
    // The fallback is chosen before cutting, so an empty name still shows something.
    std::string shown = serverMode.empty() ? "?" : CutText(serverMode, LONGEST);
    // Taken as unsigned, since toupper is undefined for negative characters.
    std::ranges::transform(shown, shown.begin(), [](unsigned char letter) { return std::toupper(letter); });
    if (serverTextField) serverTextField->SetText(shown);
}

}  // namespace zandrel
