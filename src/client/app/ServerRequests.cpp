#include "client/app/ServerRequests.h"

#include "Configuration.pb.h"

#include "client/app/GameManager.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

nlohmann::ordered_json AddConfigurationVersion(const GameManager& hub, nlohmann::ordered_json requestData) {
    const auto& configuration = hub.sharedGameManager->configurationManager->Configuration();
    requestData["configurationVersion"] = configuration.version();
    requestData["configurationHash"] = configuration.hash32();
    return requestData;
}

}  // namespace zandrel
