#pragma once

#include <nlohmann/json.hpp>

namespace zandrel {

class GameManager;

/// For requests that only make sense by the same rules: the backend refuses others.
nlohmann::ordered_json AddConfigurationVersion(const GameManager& hub, nlohmann::ordered_json requestData);

}  // namespace zandrel
