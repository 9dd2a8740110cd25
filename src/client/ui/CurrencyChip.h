#pragma once

#include <optional>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "schema/Types.h"

namespace zandrel {

class Text;

/// How much the player has of coins, gems or the like, always up to date.
class CurrencyChip final : public ClientManagerBehaviour {
public:
    explicit CurrencyChip(MetaID shown);
    /// A touch on coins or gems tells what they buy.
    void AddToolTip();

    void OnCreated() override;
    void OnEnabled() override { Refresh(); }

    MetaID Currency() const { return currency; }
    /// Instead of what the player has, while a screen lets part of it arrive. The first number stands at once, and
    /// those that follow are counted.
    void SetOverride(std::optional<int> number);

private:
    void Refresh();
    void Show(int number);

    MetaID currency;
    Text* amount = nullptr;
    std::optional<int> shownAmount;
    std::optional<int> override;
    Subscription changes;
};

CurrencyChip& AddCurrencyChip(SceneObject& parent, MetaID currency, float width = 140);
/// Where a touch anywhere does something else.
CurrencyChip& AddSilentCurrencyChip(SceneObject& parent, MetaID currency, float width = 140);

}  // namespace zandrel
