#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "client/ui/DialogContent.h"
#include "core/Signal.h"
#include "schema/NewsVersions.h"

namespace zandrel {

class ChoiceButtons;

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

/// One page for each of the news: the latest alone, and those before it together. What it says stands under
/// "News/<number>/…".
class NewsUI final : public DialogContent {
public:
    static const Template LOOK;

    void Show(const NewsVersions& versions);

    // Laid out by the template.

    SceneObject* pages = nullptr;
    ChoiceButtons* tabs = nullptr;

private:
    void ShowLatest() const;
    void ShowPrevious() const;
    void AddPage(int version) const;

    std::vector<int> known;  // those that have a page, the latest first
    int latest = 0;
};

}  // namespace zandrel
