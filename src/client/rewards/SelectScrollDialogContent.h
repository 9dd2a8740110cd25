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
class MetaIDItem;
class ScrollView;
class Text;

/// Who or what gets scrolls that belong to nobody yet.
class SelectScrollDialogContent final : public DialogContent {
public:
    static const Template LOOK;

    /// The chosen item goes to `assign`, and the dialog closes.
    void Initialize(MetaID scrolls, std::function<void(MetaID)> assign);
    /// All that the player has and that can still use them; nothing can use other currencies. The dialog ends with a
    /// choice, so there must be one.
    static std::vector<MetaID> Candidates(const GameManager& hub, MetaID scrolls);

    Text* bodyText = nullptr;
    MetaIDItem* scrollsItem = nullptr;
    Text* countText = nullptr;
    SceneObject* choices = nullptr;
    ScrollView* pages = nullptr;
    int itemsPerPage = 1;
    BasicButton* assignButton = nullptr;

    int GetCurrentPageIndex() const;

private:
    void AddChoice(MetaID item);
    /// Of the page before or after this one.
    float PositionOfPage(int direction) const;
    void OnSelected(MetaID item);
    void OnAssignClicked();

    std::function<void(MetaID)> assignCallback;
    MetaID selected = MetaID::UNINITIALIZED;
    int numPages = 1;
    std::map<MetaID, Image*> marks;
};

}  // namespace zandrel
