#include "Cards.h"
#include "Pages.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Looks.h"

namespace zandrel {

const Template CONTROLS_PAGE("Controls", [](SceneObject& page) {
    SceneObject& cards = AddCards(page);
    AddButton(AddCard(cards, "Buttons"), "Play", style::MAIN_BUTTON);
});

}  // namespace zandrel
