#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "client/metagame/ModeInformation.h"
#include "client/ui/DialogContent.h"
#include "core/Signal.h"
#include "schema/Types.h"

namespace zandrel {

class BasicButton;
class NetworkRoomConfig;
class Text;
struct CreatePrivateGameModel;

/// What can be played: a card for each mode with a button for each size of a team, and the stages of a defense.
class ModeSelectionController final : public DialogContent {
public:
    static const Template LOOK;

    /// With a model everything is offered, maps too, and the choice goes there instead of to the lobby.
    void Setup(std::shared_ptr<CreatePrivateGameModel> privateGame, std::function<void()> whenClosed);
    void OnClose(bool isCancel) override;

private:
    struct CardLook;
    struct Card {
        NetworkRoomMode mode;
        NetworkGameMode mapsOf;
        SceneObject* object;
        std::vector<NetworkRoomConfig*> entries;
        Text* mapTitle;      // none where no map is chosen
        SceneObject* spare;  // gives way to times above several buttons; may be none
    };
    struct Stage {
        std::string id;
        BasicButton* button;
    };

    // The look.
    void Build();
    void AddCard(SceneObject& row, const CardLook& look);
    SceneObject* AddPicture(SceneObject& column, const CardLook& look) const;
    void AddMapButton(SceneObject& column, Card& card);
    void AddStageButton(SceneObject& column);
    void AddStagePopup(SceneObject& card);

    void Refresh();
    void RefreshMapButtons();
    void RefreshStages();
    void ReportChoice(NetworkRoomMode mode) const;
    void OnModeClicked(const NetworkRoomConfig& entry);
    void KeepMode();
    void ApplyConfig(const NetworkRoomConfig& entry);
    void OnStageSelected(const std::string& stageId);
    void Choose(const ModeInformation& mode);
    bool IsChosen(const NetworkRoomConfig& entry) const;
    /// Empty when the backend has told of no stages.
    const std::vector<std::string>& StageSequence() const;
    std::string StageName(const std::string& stageId) const;

    std::shared_ptr<CreatePrivateGameModel> model;  // none in the lobby
    std::function<void()> closeCallback;
    std::string stageIdSelected;

    std::vector<Card> cards;
    Text* currentStageTitle = nullptr;
    SceneObject* stagePopup = nullptr;
    std::vector<Stage> stages;
    std::vector<Subscription> changes;
};

}  // namespace zandrel
