#pragma once

#include <vector>

#include "client/ui/BooleanValue.h"
#include "client/ui/SwitchSet.h"

namespace zandrel {

/// Shows what belongs to the first value that is true, or else the rest.
class BooleanValueSwitch final : public Component {
public:
    BooleanValueSwitch& If(BooleanValue& value, SwitchSet shown);
    BooleanValueSwitch& Else(SwitchSet shown);

private:
    struct BooleanValueToObject {
        BooleanValue* booleanValue;
        SwitchSet shown;
    };

    void Refresh() const;

    std::vector<BooleanValueToObject> ifValues;
    SwitchSet elseValue;
    std::vector<Subscription> changes;
};

}  // namespace zandrel
