#pragma once

#include <string>

#include "client/app/ClientManager.h"
#include "engine/draw/Color.h"

namespace zandrel {

class Text;

/// A line of what a match has brought: what it is, how much, and what came on top.
class RewardElementUI final : public ClientManagerBehaviour {
public:
    explicit RewardElementUI(const Color& color);

    /// A bonus below 1 is none.
    void ShowReward(const std::string& title, const std::string& rewardAmount, int bonusAmount);
    void HideReward();
    /// Hidden, and without words.
    void ResetState();

    /// Before the amount, for whatever belongs there, too.
    SceneObject* beside = nullptr;
    Text* rewardTitle = nullptr;
    Text* rewardAmountText = nullptr;

private:
    SceneObject* bonusParent = nullptr;
    Text* bonusAmountText = nullptr;
};

}  // namespace zandrel
