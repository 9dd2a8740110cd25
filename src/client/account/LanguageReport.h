#pragma once

#include <string>

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

/// Tells the backend in which language it should write to the player.
class LanguageReport final : public ClientManager {
public:
    explicit LanguageReport(GameManager& hub);

private:
    void Tell();

    std::string next;  // to be told; empty for none
    bool isUnderWay = false;
    Subscription accounts;
    Subscription languages;
};

}  // namespace zandrel
