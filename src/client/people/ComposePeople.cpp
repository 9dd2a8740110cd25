#include "client/app/ClientServices.h"
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/people/AllianceManager.h"
#include "client/people/ChatManager.h"
#include "client/people/InGameChatManager.h"
#include "client/people/MutedPlayers.h"
#include "client/people/People.h"
#include "client/people/TeamManager.h"
#include "client/people/WordFilter.h"
#include "engine/scene/Scene.h"

namespace zandrel {

People& People::Of(GameManager& hub) {
    return hub.scene.System<People>();
}

void ComposePeople(GameManager& hub) {
    People::Of(hub).wordFilter = hub.Make<WordFilter>(hub.services.resources, hub.scene.System<LumoLocalization>());
    People::Of(hub).mutedPlayers = hub.Make<MutedPlayers>(hub);
    People::Of(hub).allianceManager = hub.Make<AllianceManager>(hub);
    People::Of(hub).teamManager = hub.Make<TeamManager>(hub);
    People::Of(hub).chatManager = hub.Make<ChatManager>(hub);
    People::Of(hub).inGameChatManager = hub.Make<InGameChatManager>(hub);
}

}  // namespace zandrel
