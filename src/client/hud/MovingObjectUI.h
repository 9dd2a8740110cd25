#pragma once

#include <string_view>

#include "client/app/ClientManager.h"
#include "client/ui/Fading.h"
#include "core/Ref.h"
#include "core/Signal.h"
#include "engine/scene/Template.h"
#include "schema/Types.h"

namespace zandrel {

class Bar;
class ClientMovingObjectHandler;
class ClientObjectNetworkHandler;
class ElementGroup;
class EmoteButton;
class GraphicsHandler;
class Image;
class ResourceUI;
class SharedAbilityHandler;
class Text;
class ZandrelObjectComponent;

/// What floats over somebody's head: the name, health, what protects and hinders them, and what they feel. It is seen
/// as long as they are.
class MovingObjectUI final : public ClientManagerBehaviour {
public:
    static const Template LOOK;

    void SetTarget(ClientMovingObjectHandler& newTarget);
    /// Its numbers have changed.
    void UpdateVisualsForStatistics();
    /// The server tells names after the players have appeared.
    void SetPlayerNameText(std::string_view newPlayerName);
    /// After its own side, or that of whoever is watched, has changed.
    void UpdateTeamName();
    /// In place of the level: what goes on in a bot, for developers.
    void SetAIDebugText(std::string_view text);
    void ShowCrown();
    void HideCrown();
    void SetEmoteImage(MetaID emote);
    /// What they say, in place of what they felt. Rude words are covered.
    void SetChatText(std::string_view text, std::string_view picture = {});

    bool ShowsName() const;
    /// So much higher than usual, in units of the screen, with all that lies above it.
    void LiftName(float height);

    // --- What it consists of ----------------------------------------------------------------------------------------

    ElementGroup* group = nullptr;
    Text* playerNameText = nullptr;
    Text* levelText = nullptr;
    SceneObject* above = nullptr;  // what piles up above the health bar; the name is the lowest
    SceneObject* icons = nullptr;
    Image* crownImage = nullptr;
    Image* selectedAbilityImage = nullptr;
    Image* silencedIcon = nullptr;
    ResourceUI* carriedGold = nullptr;
    Bar* health = nullptr;
    Bar* attackCharge = nullptr;
    Bar* dash = nullptr;
    ElementGroup* speech = nullptr;  // a bubble with a picture, a text, or both
    EmoteButton* emoteDisplay = nullptr;
    Image* phrasePicture = nullptr;
    Text* chatMessageText = nullptr;

    void OnCreated() override;
    void OnLateFrame() override;

private:
    void OnDespawned();

    const SharedAbilityHandler* FindAbilities() const;
    float Statistic(StatisticType type) const;
    void DivideAttackCharge();
    bool IsVisible() const;
    void ShowLevel();
    void ShowHealth();
    void ShowShield();
    void ShowAttackCharge();
    void ShowDash();
    void ShowIcons();
    void ShowSelectedAbility();
    void ShowCarriedGold();
    void Speak(std::string_view text);

    static constexpr double LONG_AGO = -1000;

    Ref<ClientMovingObjectHandler> target;
    ClientObjectNetworkHandler* network = nullptr;
    GraphicsHandler* graphics = nullptr;
    ZandrelObjectComponent* identity = nullptr;
    ObjectType type = ObjectType::UNINITIALIZED;
    bool isPlayer = false;
    bool isOwn = false;
    float offsetY = 1;

    int shownLevel = -1;
    float fullCharge = 0;  // of attacks, as far as the bar shows it
    float lastHealth = 0;
    float maxShield = 0;  // what it began with; 0: there is none
    AbilityType shownAbility = AbilityType::UNINITIALIZED;

    Fading fading;
    Fading dashFading;
    double speechEnd = LONG_AGO;  // scene time
    Subscription statisticsChanges;
    Subscription teamChanges;
};

}  // namespace zandrel
