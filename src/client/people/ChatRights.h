#pragma once

namespace zandrel {

class GameManager;

/// Who has no name, is under 13 or has switched it off neither writes nor reads in the chat. The backend sees to that,
/// too.
bool IsChatDisabled(GameManager& hub);
bool LacksOnlyNameToChat(GameManager& hub);

}  // namespace zandrel
