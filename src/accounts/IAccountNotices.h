#pragma once

#include <functional>
#include <string>

namespace zandrel {

class DataWrapper;
struct FirebaseUserInfo;

/// What the account has to tell the player. Whoever has a screen shows it.
class IAccountNotices {
public:
    virtual ~IAccountNotices() = default;

    /// In the player's language.
    virtual std::string Text(const char* id) const = 0;
    virtual void ShowServerError(const DataWrapper& reply) = 0;
    /// `again` is called when the player has read it.
    virtual void ShowLoadError(std::function<void()> again) = 0;
    /// The host does not know a key any longer that this player has signed in for.
    virtual void ShowSignedOut(const FirebaseUserInfo& user) = 0;
    /// A host that the player knows answers at a new address. Anybody could say that they are it, so only the player's
    /// word counts.
    virtual void AskWhetherHostMoved(std::function<void(bool hasMoved)> answered) = 0;
    /// After a failed call; shows nothing while there is a network.
    virtual void CheckInternetAndCreatePopup() = 0;
};

}  // namespace zandrel
