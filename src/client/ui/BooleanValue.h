#pragma once

#include <utility>
#include <vector>

#include "core/Signal.h"
#include "engine/scene/Component.h"

namespace zandrel {

/// A yes or no that parts of an interface follow. Values are combined, and `BooleanValueSwitch` shows what fits:
///
///     auto& isChest = card.Add<MetaIDIsChest>();
///     auto& isOwned = card.Add<BooleanValue>();
///     auto& canOpen = card.Add<BooleanAnd>(std::vector<BooleanValue*>{&isChest, &isOwned});
///     card.Add<BooleanValueSwitch>().If(canOpen, {{&openButton}}).Else({{&lock}});
class BooleanValue : public Component {
public:
    explicit BooleanValue(bool initial = false) : value(initial) {}

    bool Value() const { return value; }
    /// Tells everybody, also when it stays the same.
    void SetValue(bool newValue) {
        value = newValue;
        ValueChanged.Raise(value);
    }
    Signal<bool> ValueChanged;

protected:
    bool value;
};

/// Follows other values, which live as long as it does.
class CombinedBoolean : public BooleanValue {
protected:
    using Values = std::vector<BooleanValue*>;
    explicit CombinedBoolean(Values followed) : booleanValues(std::move(followed)) {
        for (BooleanValue* each : booleanValues)
            changes.push_back(each->ValueChanged.Subscribe([this](bool) { SetValue(Combine()); }));
    }
    virtual bool Combine() const = 0;

    Values booleanValues;

private:
    std::vector<Subscription> changes;
};

/// True while all are; also for none.
class BooleanAnd final : public CombinedBoolean {
public:
    explicit BooleanAnd(Values inputs) : CombinedBoolean(std::move(inputs)) { value = BooleanAnd::Combine(); }

private:
    bool Combine() const override;
};

/// True while any is.
class BooleanOr final : public CombinedBoolean {
public:
    explicit BooleanOr(Values inputs) : CombinedBoolean(std::move(inputs)) { value = BooleanOr::Combine(); }

private:
    bool Combine() const override;
};

class BooleanNot final : public CombinedBoolean {
public:
    explicit BooleanNot(BooleanValue& input) : CombinedBoolean({&input}) { value = BooleanNot::Combine(); }

private:
    bool Combine() const override { return !booleanValues.front()->Value(); }
};

}  // namespace zandrel
