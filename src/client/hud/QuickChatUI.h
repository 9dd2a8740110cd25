#pragma once

#include <vector>

#include "client/hud/CornerSheet.h"
#include "client/hud/HudPanel.h"
#include "core/Signal.h"
#include "protocol/events/ChatType.h"

namespace zandrel {

class ScrollView;

/// What a player can say in a match: phrases that everybody reads in their own language, and words of their own. On a
/// phone this is the only such button, and emotes and marks stand above the phrases.
class QuickChatUI final : public HudPanel {
public:
    bool IsShownIn(UIState state) const override;
    void OnCreated() override;
    void OnEnabled() override { LayOut(); }
    void OnFrame() override;

private:
    void Build();
    void LayOut();
    void ShowPictures();
    /// Four to a row, and beside the first row a door to something else.
    void AddPictures(const std::vector<PictureChoice>& choices, const PictureChoice& door);
    bool MayWrite() const;
    void OnTextChatButtonClicked();
    /// Only the player reads it.
    void TellPlayer(const char* textID) const;

    CornerSheet* sheet = nullptr;
    ScrollView* list = nullptr;
    SceneObject* pictures = nullptr;
    SceneObject* phrases = nullptr;
    SceneObject* textChatButton = nullptr;
    bool wasFree = false;  // nothing else takes the keys
    bool opensChat = false;
    Subscription prefChanges;
    Subscription sizes;  // of the screen
};

}  // namespace zandrel
