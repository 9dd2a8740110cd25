#pragma once

namespace zandrel {

class GameManager;

// Each makes the managers of one room of the client. The hub calls them in this order; the shared rules are loaded
// before ComposeApp.

void ComposeConnection(GameManager& hub);
void ComposeObjects(GameManager& hub);
void ComposeApp(GameManager& hub);
void ComposeUi(GameManager& hub);
void ComposeAccount(GameManager& hub);
void ComposePeople(GameManager& hub);
void ComposeArena(GameManager& hub);
void ComposeEffects(GameManager& hub);
void ComposePlayer(GameManager& hub);
void ComposeHud(GameManager& hub);
void ComposeLobby(GameManager& hub);
void ComposeRewards(GameManager& hub);
void ComposeShop(GameManager& hub);
void ComposeAdverts(GameManager& hub);
void ComposeSeasons(GameManager& hub);
void ComposeQuests(GameManager& hub);
void ComposeCollection(GameManager& hub);
void ComposeDeveloper(GameManager& hub);

}  // namespace zandrel
