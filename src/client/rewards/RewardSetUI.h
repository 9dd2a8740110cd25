#pragma once

#include <map>
#include <string>

#include "client/app/ClientManager.h"
#include "core/OrderedMap.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

class Text;

/// Coins, gems and keys side by side, each as a picture with its amount, and whatever else there is as a text.
class RewardSetUI final : public ClientManagerBehaviour {
public:
    using Prizes = OrderedMap<std::string, int>;

    explicit RewardSetUI(float size = 46);

    /// By the names that the backend gives them, such as "regularKeys".
    void SetRewards(const Prizes& prizes);
    void Clear() { SetRewards({}); }
    void Show() { object.SetActive(true); }
    void Hide();

private:
    struct Pair {
        SceneObject* object = nullptr;
        Text* amount = nullptr;
    };

    std::map<std::string, Pair> pairs;
    Text* prizeText = nullptr;
};

}  // namespace zandrel
