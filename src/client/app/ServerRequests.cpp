/*
 * Hands the request to the backend service of the hub and returns what that makes of it, moving
 * the data.
 */
#include "client/app/ServerRequests.h"

#include <utility>

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"

namespace zandrel {

nlohmann::ordered_json AddConfigurationVersion(const GameManager& hub, nlohmann::ordered_json requestData) {
    return hub.backendService->AddConfigurationVersion(std::move(requestData));
}

}  // namespace zandrel
