#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class DataWrapper;

/// Asks a registered player what the account still lacks: the age, then a name.
class AccountQuestions final : public ClientManager {
public:
    explicit AccountQuestions(GameManager& hub);

private:
    void OnAccountDetailsReceived(const DataWrapper& details);
    void AskForAge();
    void AskForName();

    bool isAsking = false;
    Subscription documents;
};

}  // namespace zandrel
