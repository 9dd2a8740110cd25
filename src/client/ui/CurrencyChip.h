#pragma once

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "schema/Types.h"

namespace zandrel {

class Text;

/// How much the player has of coins, gems or the like, always up to date.
class CurrencyChip final : public ClientManagerBehaviour {
public:
    explicit CurrencyChip(MetaID shown);

    void OnCreated() override;
    void OnEnabled() override { Refresh(); }

private:
    void Refresh();

    MetaID currency;
    Text* amount = nullptr;
    float shownAmount = -1;  // below 0: nothing yet
    Subscription changes;
};

CurrencyChip& AddCurrencyChip(SceneObject& parent, MetaID currency, float width = 140);

}  // namespace zandrel
