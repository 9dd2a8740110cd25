#pragma once

#include <functional>
#include <string>

namespace zandrel {

class DataWrapper;

/// What the account has to tell the player. Whoever has a screen shows it.
class IAccountNotices {
public:
    virtual ~IAccountNotices() = default;

    /// In the player's language.
    virtual std::string Text(const char* id) const = 0;
    virtual void ShowServerError(const DataWrapper& reply) = 0;
    /// `again` is called when the player has read it.
    virtual void ShowLoadError(std::function<void()> again) = 0;
    /// After a failed call; shows nothing while there is a network.
    virtual void CheckInternetAndCreatePopup() = 0;
};

}  // namespace zandrel
