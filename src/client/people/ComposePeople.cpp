/*
 * Makes the services for people and chat and hands them out through hub.people, which has to exist
 * by then.
 */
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

void ComposePeople(GameManager& hub) {
    // Each one is assigned before the next is made, so a constructor that looks into hub.people
    // can find those above it but not those below. Keep that in mind when changing the order.
    hub.people->wordFilter = hub.Make<WordFilter>(hub.services.resources, hub.lumoLocalization);
    hub.people->mutedPlayers = hub.Make<MutedPlayers>(hub);
    hub.people->allianceManager = hub.Make<AllianceManager>(hub);
    hub.people->teamManager = hub.Make<TeamManager>(hub);
    hub.people->chatManager = hub.Make<ChatManager>(hub);
    hub.people->inGameChatManager = hub.Make<InGameChatManager>(hub);
}

}  // namespace zandrel
