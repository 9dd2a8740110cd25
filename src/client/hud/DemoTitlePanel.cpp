#include "client/hud/DemoTitlePanel.h"

#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void DemoTitlePanel::OnCreated() {
    AddTitle(object, "Zandrel", 64).FollowText();
}

}  // namespace zandrel
