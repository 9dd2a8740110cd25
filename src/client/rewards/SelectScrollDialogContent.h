#pragma once

#include <functional>
#include <map>
#include <vector>

#include "client/ui/DialogContent.h"
#include "schema/Types.h"

namespace zandrel {

class BasicButton;
class GameManager;
class Image;
class Text;

/// Who or what gets scrolls that belong to nobody yet.
class SelectScrollDialogContent final : public DialogContent {
public:
    static const Template LOOK;

    /// The chosen item goes to `assign`, and the dialog closes.
    void Initialize(MetaID scrolls, std::function<void(MetaID)> assign);
    /// All that the player has and that can still use them. The dialog ends with a choice, so there must be one.
    static std::vector<MetaID> Candidates(const GameManager& hub, MetaID scrolls);

    Text* bodyText = nullptr;
    Text* countText = nullptr;
    SceneObject* choices = nullptr;
    BasicButton* assignButton = nullptr;

private:
    void AddChoice(MetaID item);
    void Select(MetaID item);
    void OnAssignClicked();

    std::function<void(MetaID)> assignCallback;
    MetaID selected = MetaID::UNINITIALIZED;
    std::map<MetaID, Image*> marks;
};

}  // namespace zandrel
