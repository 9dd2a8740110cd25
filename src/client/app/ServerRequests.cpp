#include "client/app/ServerRequests.h"

#include "Configuration.pb.h"

#include "client/app/GameManager.h"
#include "core/LoggerBase.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

nlohmann::ordered_json AddConfigurationVersion(const GameManager& hub, nlohmann::ordered_json requestData) {
    const auto& configuration = hub.sharedGameManager->configurationManager->Configuration();
    requestData["configurationVersion"] = configuration.version();
    requestData["configurationHash"] = configuration.hash32();
    hub.Log().Info("Configuration Version: {0} Hash: {1}", configuration.version(), configuration.hash32());
    return requestData;
}

}  // namespace zandrel
