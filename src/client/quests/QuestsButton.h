#pragma once

#include <functional>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "engine/scene/Vector2.h"
#include "protocol/NetworkRoomMode.h"
#include "schema/Types.h"

namespace zandrel {

class Image;

/// A sign beside a guardian, an ability or a mode that a quest asks for; it leads to the quest. Hidden when none does.
class QuestsButton final : public ClientManagerBehaviour {
public:
    QuestsButton();

    void OnCreated() override;

    void SetMetaID(MetaID item);
    void SetGameMode(NetworkGameMode mode);

private:
    void Refresh();
    void OnButtonClicked();

    std::function<const std::vector<std::string>*()> findQuests;
    SceneObject* multipleQuestsIcon = nullptr;
    Subscription quests;
};

/// With its middle at that place, from the upper right corner.
QuestsButton& AddQuestsButton(SceneObject& owner, Vector2 place);

}  // namespace zandrel
