#pragma once

#include "client/app/ClientManager.h"
#include "client/ui/DialogContent.h"
#include "core/Signal.h"
#include "schema/NewsVersions.h"

namespace zandrel {

/// Which news there are, and how many the player has not read.
class NewsManager final : public ClientManager {
public:
    explicit NewsManager(GameManager& hub);

    NewsVersions Versions() const;
    int GetUnreadNewsCount() const;
    /// The latest counts as read, on all of the player's devices.
    void TryReadNews();

private:
    void Refresh() const;

    int currentReadNewsVersion = -1;  // -1: the account is not known yet
    Subscription accounts;
};

/// One page for each of the news, the latest on top. What it says stands under "News/<number>/…".
class NewsUI final : public DialogContent {
public:
    static const Template LOOK;

    SceneObject* pages = nullptr;

    void Show(const NewsVersions& versions) const;
};

}  // namespace zandrel
