#pragma once

#include <cstdint>
#include <deque>
#include <string>
#include <vector>

#include "client/hud/HudPanel.h"
#include "client/hud/KillMessageUINew.h"
#include "schema/Types.h"

namespace zandrel {

class WaitingAreaUI;

/// Who has beaten whom, who came and who went: the newest line last, each for a few seconds.
class KillMessageListUI final : public HudPanel {
public:
    explicit KillMessageListUI(const WaitingAreaUI& before) : waitingArea(before) {}

    bool IsShownIn(UIState state) const override;

    void Show(std::uint16_t victimID, std::uint16_t killerID, AbilityType abilityType);
    void ShowConnection(int serverObjectID, const std::string& playerName, bool joined);
    void Hide();

    void OnCreated() override;
    void OnFrame() override;

private:
    void Build();
    bool IsWorthTelling(int serverObjectID, bool joined) const;
    KillMessageUINew& GetOrCreateUI();
    void HideOldest();
    void FadeOlderLines();
    KillMessageUINew::Name NameOf(int serverObjectID) const;
    std::string SentenceFor(int victimID, const std::string& victim, const std::string& killer) const;

    const WaitingAreaUI& waitingArea;
    std::deque<KillMessageUINew*> shown;  // the oldest first
    std::vector<KillMessageUINew*> inactiveUIs;
};

}  // namespace zandrel
