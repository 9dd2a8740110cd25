/*
 * Lets the first true value, in the order of the If calls, decide which set is shown; a new branch
 * or a changed value works that out again.
 */
#include "client/ui/BooleanValueSwitch.h"

namespace zandrel {

BooleanValueSwitch& BooleanValueSwitch::If(BooleanValue& value, SwitchSet shown) {
    // Only the address is kept and read at later refreshes, so the value must outlive this switch.
    ifValues.push_back({&value, std::move(shown)});
    changes.push_back(value.ValueChanged.Subscribe([this](bool) { Refresh(); }));
    Refresh();
    return *this;
}

BooleanValueSwitch& BooleanValueSwitch::Else(SwitchSet shown) {
    elseValue = std::move(shown);
    Refresh();
    return *this;
}

void BooleanValueSwitch::Refresh() const {
    const BooleanValueToObject* chosen = nullptr;
    for (const BooleanValueToObject& each : ifValues) {
        if (!chosen && each.booleanValue->Value()) chosen = &each;
    }
    // What several entries share stays: the chosen one comes last.
    for (const BooleanValueToObject& each : ifValues) {
        if (&each != chosen) each.shown.Set(false);
    }
    elseValue.Set(!chosen);
    if (chosen) chosen->shown.Set(true);
}

}  // namespace zandrel
