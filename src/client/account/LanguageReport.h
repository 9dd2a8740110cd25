#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

/// Tells the backend in which language it should write to the player.
class LanguageReport final : public ClientManager {
public:
    explicit LanguageReport(GameManager& hub);
    ~LanguageReport() override;

private:
    Subscription accounts;
};

}  // namespace zandrel
