#pragma once

#include "client/seasons/ProgressionController.h"

namespace zandrel {

class Text;

/// What the best total of medals has brought and will bring. It never goes back; the player does.
class MedalRoadController final : public ProgressionController {
public:
    static const Template LOOK;

    MedalRoadController();

    void SetModel(std::shared_ptr<UIModel> newModel) override;

private:
    void ShowNodes() override;
    int GetProgressValue() const override;
    int GetCurrentValue() const override;
    void Refresh() override;

    void AddStep(int index);
    void AddMedals(SceneObject& column, int medals) const;
    int CurrentStep() const;
    void AddPlayer(SceneObject& column, float place) const;
    void AddLastWords();
    void ShowInformation() const;
    Vector2 CardSize() const;
    float RoadHeight() const;

    Text* goalText = nullptr;
};

/// Whether somebody or something comes with medals.
bool RequiresMedalsToUnlock(GameManager& hub, MetaID item);

}  // namespace zandrel
