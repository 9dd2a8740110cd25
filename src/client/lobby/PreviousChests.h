#pragma once

#include "client/ui/DialogContent.h"
#include "core/Signal.h"

namespace zandrel {

class Image;
struct Template;

/// While seasons take all keys, chests can still have been earned before, or by an alliance. They stand here.
class PreviousChestsDialogContent final : public DialogContent {
public:
    static const Template LOOK;
};

/// Leads there. It is only seen while a chest can be opened.
class PreviousChestsButton final : public ClientManagerBehaviour {
public:
    PreviousChestsButton();

    void OnFrame() override;

private:
    SceneObject& chest;
};

}  // namespace zandrel
