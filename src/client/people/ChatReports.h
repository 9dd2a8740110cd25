#pragma once

#include <functional>
#include <vector>

#include "client/people/ChatMessage.h"

namespace zandrel {

class GameManager;

/// Whether the player means it.
void AskToReport(GameManager& hub, std::function<void()> onYes);
/// Tells whoever runs the backend what somebody has written. The backend looks the words up by itself.
void ReportChatMessages(GameManager& hub, const std::vector<ChatMessage>& messages);

}  // namespace zandrel
