#include "client/app/ClientServices.h"
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/people/AllianceManager.h"
#include "client/people/MutedPlayers.h"
#include "client/people/People.h"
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
}

}  // namespace zandrel
