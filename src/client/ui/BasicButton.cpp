#include "client/ui/BasicButton.h"

#include <utility>

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

void BasicButton::OnCreated() {
    object.Add<ButtonSound>(*gameManager.audioManager, clickSound);
}

void BasicButton::SetText(std::string_view text) {
    label.SetText(text);
}

void BasicButton::SetClickCallback(std::function<void()> callback) {
    button.Clicked.Add(std::move(callback));
}

void BasicButton::SetColor(const Color& color) {
    object.Get<Image>().color = color;
}

void BasicButton::SetSound(SoundType sound) {
    clickSound = sound;
    if (auto* made = object.Find<ButtonSound>()) made->clickSoundType = sound;
}

BasicButton& AddBasicButton(SceneObject& parent, std::string_view label, const Color& color) {
    Button& button = AddButton(parent, label, color);
    auto& made = button.object.Add<BasicButton>(button, *button.object.FindBelow<Text>(SceneObject::Finding::ALL));
    if (color == style::MAIN_BUTTON) made.SetSound(SoundType::UI_CONFIRM_BUTTON);
    return made;
}

}  // namespace zandrel
