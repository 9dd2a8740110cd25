#pragma once

#include <string>

#include "core/Signal.h"

namespace zandrel {

/// Who shows adverts on this machine. Programs that have none leave `ClientServices::adverts` empty, and nothing in the
/// game speaks of them.
class IAdImplementation {
public:
    virtual ~IAdImplementation() = default;

    virtual void Init() = 0;
    virtual void CleanUp() = 0;
    /// False while none is ready. One of the first two events follows each that is shown.
    virtual bool ServeAd() = 0;

    Signal<bool> OnComplete;  // whether it was watched to its end
    Signal<const std::string&> OnError;
    Signal<const std::string&, const std::string&> LogMetric;  // how far it is, and what went wrong
};

}  // namespace zandrel
