/*
 * Gives a button its label, colour, callbacks and click sound, and lets its width follow the label
 * where that is wanted. AddBasicButton puts the component on a new button, while FitWidthToLabel
 * adds an element that takes part in the layout through Insist.
 */
#include "client/ui/BasicButton.h"

#include <algorithm>
#include <utility>

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "engine/ui/Button.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

/// Letters become smaller first, but no smaller than others.
class WidthOfLabel final : public Element {
public:
    explicit WidthOfLabel(const Text& shown) : label(shown) {}

    void Insist(LayoutAxis axis, SizeWish& wish) const override {
        if (axis != LayoutAxis::X) return;
        constexpr float ROUNDING = 1;
        // Whatever the object now has beside the label is kept, with one unit more against
        // rounding.
        const float beside = rect.Width() - label.rect.Width() + ROUNDING;
        // A label at twice the style's text size counts with half its width, since it may shrink
        // that far. A smaller one counts as it is.
        const float needed = label.PreferredWidth() * std::min(1.0F, style::TEXT_SIZE / label.style.size) + beside;
        // Only ever widens: a larger wish stays, and without one the usual button width is the
        // least.
        wish.preferred = std::max(needed, wish.preferred.value_or(style::BUTTON_SIZE.x));
    }

private:
    const Text& label;
};

}  // namespace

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
    // Before OnCreated there is no ButtonSound yet, and it will start with the field; later the
    // existing one is changed.
    if (auto* made = object.Find<ButtonSound>()) made->clickSoundType = sound;
}

void FitWidthToLabel(SceneObject& sized, const Text& label) {
    sized.Add<WidthOfLabel>(label);
}

BasicButton& AddBasicButton(SceneObject& parent, std::string_view label, const Color& color) {
    Button& button = AddButton(parent, label, color);
    auto& made = button.object.Add<BasicButton>(button, *button.object.FindBelow<Text>(SceneObject::Finding::ALL));
    if (color == style::MAIN_BUTTON) made.SetSound(SoundType::UI_CONFIRM_BUTTON);
    return made;
}

}  // namespace zandrel
