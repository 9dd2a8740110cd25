#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

class DataWrapper;

/// Tells an object whether the account belongs to a child, with each document of the account.
class OnUnder13Listener final : public ClientManagerBehaviour {
public:
    void OnEnabled() override;
    void OnDisabled() override { documents.End(); }

    Signal<> OnUnder13;  // or nobody has said how old they are
    Signal<> OnNotUnder13;

private:
    void OnAccountDetailsReceived(const DataWrapper& details) const;

    Subscription documents;
};

}  // namespace zandrel
