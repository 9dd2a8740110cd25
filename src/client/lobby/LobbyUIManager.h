#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/lobby/LobbyPrompts.h"
#include "client/lobby/UIPrefabInfo.h"
#include "client/metagame/ModeInformation.h"
#include "core/Signal.h"
#include "engine/draw/Color.h"
#include "schema/Types.h"

namespace zandrel {

class UIModel;

/// The panels of the lobby, one upon the other, and what the player wants to play and as whom, kept from run to run.
class LobbyUIManager final : public ClientManager {
public:
    explicit LobbyUIManager(GameManager& hub);

    // --- Panels -----------------------------------------------------------------------------------------------------
    // The topmost alone is seen; without any, home is. `UIController` shows how to write one.

    /// For `Compose…`.
    void AddPanel(UIPrefabInfo panel);
    bool HasPanel(OverlayState overlayState) { return FindPanel(overlayState) != nullptr; }
    /// Opens a panel. The one that is the topmost already gets the new model.
    void PushUI(OverlayState overlayState, std::shared_ptr<UIModel> model = nullptr);
    /// For `Compose…`: what has a place at home, but opens as a dialog.
    void AddOpener(OverlayState overlayState, std::function<void()> opener);
    /// What the buttons of home do.
    void Open(OverlayState overlayState);
    bool CanOpen(OverlayState overlayState) {
        return !withheld.contains(overlayState) && (HasPanel(overlayState) || openers.contains(overlayState));
    }
    /// Takes its button away from home while the player may not use it.
    void SetOffered(OverlayState overlayState, bool isOffered);
    /// News on the button of home that leads there, such as "3" or "!"; empty for none.
    void SetBadge(OverlayState overlayState, const std::string& text);
    std::string GetBadge(OverlayState overlayState) const;
    Signal<> HomeNews;  // that, or something more that can be opened
    void OnChestReadyToOpenClicked(MetaID chestType);
    /// Back to the one below, unless the topmost has a way back of its own.
    void PopUI();
    void PopAllUI();
    bool IsPanelOpen() const { return !uiStack.empty(); }
    /// None while the panel was not made yet.
    template <class Controller>
    Controller* GetUIController() const {
        for (const UIPrefabInfo& panel : uiPrefabInfos) {
            if (auto* controller = dynamic_cast<Controller*>(panel.uiController)) return controller;
        }
        return nullptr;
    }
    /// Their names from the topmost down, such as "SHOP,QUESTS".
    std::string UIStackContents() const;
    /// Makes those that do not wait for their first push.
    void InitPanels();

    /// Questions and news on arrival.
    LobbyPrompts prompts;

    // --- Choices ----------------------------------------------------------------------------------------------------

    /// Those that can be chosen, in the order of the catalogue.
    const std::vector<ObjectType>& Guardians() const { return guardians; }
    void SetDesiredCharacterType(ObjectType character);
    /// Everything, as long as nobody has said what the player has.
    bool IsOwned(MetaID item) const;
    bool IsOwned(ObjectType character) const;
    /// The next one that the player has, or with -1 the one before.
    void StepCharacter(int step);
    void SetDesiredAbilityType(AbilityType ability);

    std::vector<ModeInformation> OfferedModes() const;
    ModeInformation DesiredMode() const;
    void SetDesiredMode(const ModeInformation& mode);
    /// What the owner of the team has chosen, which is not the player's own wish.
    void FollowMode(const ModeInformation& mode);
    /// Not on a team of somebody else, who chooses there.
    void ShowModeSelectionDialog();

    /// Another guardian, ability or mode.
    Signal<> ChoiceChanged;
    /// Home says why.
    Signal<> ModeRefused;

    // --- Rarities ---------------------------------------------------------------------------------------------------
    // White, and the name of the lowest, for one that is none.

    /// Screens are painted in those of `AbilityButtonUIManager::GetRarityColor`.
    Color GetColorForRarity(RarityType rarity) const { return GetRarityInfo(rarity).color; }
    /// The id of a text.
    const char* GetNameLocIdForRarity(RarityType rarity) const { return GetRarityInfo(rarity).nameLocId; }

    /// `goesAhead` to the private room, where the others follow.
    void OnPlayReadyButtonHit(bool goesAhead = false);

private:
    struct RarityInfo {
        const char* nameLocId;
        Color color;
    };
    const RarityInfo& GetRarityInfo(RarityType rarity) const;

    void ReadPlayerPrefs();
    bool IsOwned(AbilityType ability) const;
    void ChooseWhatIsOwned();
    void ResetDefaultLoadout();
    void ShowConnectionFailed(bool wasInMatch);

    UIPrefabInfo* FindPanel(OverlayState overlayState);
    void MakePanel(UIPrefabInfo& panel);
    void ShowPanel(UIPrefabInfo& panel);
    static void HidePanel(UIPrefabInfo& panel);
    void SetOnlineStatusActivity(OverlayState overlayState);

    std::deque<UIPrefabInfo> uiPrefabInfos;
    std::map<OverlayState, std::function<void()>> openers;
    std::set<OverlayState> withheld;
    std::map<OverlayState, std::string> badges;
    std::vector<UIPrefabInfo*> uiStack;  // the last is the topmost
    std::vector<ObjectType> guardians;
    Subscription interfaceStates;
    Subscription dialogs;
    Subscription inventories;
    Subscription departures;
};

}  // namespace zandrel
