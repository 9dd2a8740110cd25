#pragma once

#include "client/app/StaticString.h"
#include "core/Ref.h"
#include "engine/scene/Component.h"

namespace zandrel {

class Text;

/// How long updates take to the server and back. Measured for everybody, shown to developers.
class RTTDisplay final : public Component {
public:
    /// In seconds, of each update.
    void ReceiveNewRTTValue(float newRTTValue);
    /// A second is over.
    void UpdateRTT();
    /// Of the last second, in milliseconds; 0 when nothing came.
    int GetAverageRTT() const;

    /// None for who is no developer.
    Ref<Text> rttText;
    /// The longest time of the second, not its average.
    bool showHighestOverInterval = true;

    void OnFrame() override;

private:
    void Show();

    float sum = 0;
    int count = 1;  // the first second counts itself
    float average = 0;
    float highest = 0;
    float lastHighest = 0;
    bool isDirty = false;
    StaticString number{10};
};

}  // namespace zandrel
