#pragma once

#include <cstdint>
#include <string>

#include "client/hud/HudPanel.h"
#include "core/Signal.h"
#include "engine/animation/Tween.h"
#include "schema/Types.h"

namespace zandrel {

class BasicButton;
class ElementGroup;
class FigureImage;
class Image;
class LumoLocalizedText;
class Text;

/// For who is out of the match: who did it and how, and what comes now.
class DeathUIManager final : public HudPanel {
public:
    /// By then the result of the match must have come, or there is a way back without it.
    static constexpr float LONGEST_WAIT_FOR_RESULT = 15;

    bool IsShownIn(UIState state) const override;
    void OnCreated() override;
    void OnEnabled() override;
    void OnFrame() override;

    /// The player has put this away to see how the match goes on.
    bool Watches() const { return watches; }
    Signal<> WatchingStarted;

    void SetKiller(std::uint16_t newKillerID, AbilityType abilityType);

private:
    void Build();
    void ShowSize();
    /// Not before the player has seen what happened.
    Routine Appear();
    void UpdateKillerName();
    void UpdatePlayerRankAndStats();
    bool IsOut() const;
    bool HasMetSomebody() const;
    float MinimizedOffsetY() const;

    void OnMinMaxButtonClicked();
    void OnContinueButton();
    void OnLobbyButton();
    void OnPlayAgainButton();

    // Laid out by `Build`.
    ElementGroup* visibility = nullptr;
    SceneObject* shade = nullptr;
    SceneObject* title = nullptr;
    SceneObject* cardGround = nullptr;
    SceneObject* killer = nullptr;
    SceneObject* how = nullptr;       // the two pictures
    SceneObject* growSign = nullptr;  // makes a plus of the minus
    LumoLocalizedText* killedByText = nullptr;
    Text* killerNameText = nullptr;
    SceneObject* guardianGroup = nullptr;
    FigureImage* killedByGuardianImage = nullptr;
    SceneObject* abilityGroup = nullptr;
    Image* killedByAbilityImage = nullptr;
    SceneObject* statsGroup = nullptr;
    Text* rankText = nullptr;
    Text* eliminationsText = nullptr;
    Text* itemsBuiltText = nullptr;
    BasicButton* lobbyButton = nullptr;
    SceneObject* reportButton = nullptr;

    std::uint16_t killerID = 0;
    std::string killerName;  // of then: by now they may have left
    AbilityType killerAbilityType = AbilityType::UNINITIALIZED;
    bool watches = false;
    bool isMaximized = true;
    float sunk = 0;  // share of the way down
    Tween moving;
    float shownFor = 0;  // in real seconds
    bool hasReportedWait = false;
    Subscription kills;
    Subscription leaderboards;
    Subscription playerStates;
    Subscription interfaceStates;
    Subscription results;
};

}  // namespace zandrel
