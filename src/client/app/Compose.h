#pragma once

namespace zandrel {

class GameManager;

// Each makes the managers of one room of the client. The hub calls them in this order, when the shared rules are
// loaded.

void ComposeApp(GameManager& hub);
void ComposeConnection(GameManager& hub);
void ComposeObjects(GameManager& hub);
void ComposeArena(GameManager& hub);
void ComposeEffects(GameManager& hub);
void ComposePlayer(GameManager& hub);

}  // namespace zandrel
