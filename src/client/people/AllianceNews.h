#pragma once

#include <string>

#include "accounts/Eventuals.h"
#include "client/app/ClientManager.h"
#include "core/Signal.h"

namespace zandrel {

struct AllianceDoc;

/// Tells the player at home what others have decided about them: that they belong to an alliance now or no more, or
/// lead it. Also when it happened while they were away.
class AllianceNews final : public ClientManager {
public:
    explicit AllianceNews(GameManager& hub);

    /// The player knows how things are, since it was their own doing.
    void Learn() const;

private:
    EventualPointer CheckForNews() const;
    std::string Setting() const;

    Subscription changes;
};

}  // namespace zandrel
