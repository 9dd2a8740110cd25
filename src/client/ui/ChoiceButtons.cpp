/*
 * Keeps one of several buttons marked: a press goes through OnPressed to Choose, which recolours
 * them, and then to the listeners of Changed, while Choose called from outside tells none.
 */
#include "client/ui/ChoiceButtons.h"

#include "client/ui/BasicButton.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr Color IDLE = Color::Hex(0x2D5B6C);
constexpr float CHOICE_HEIGHT = 58;
constexpr float ICON = 40;

}  // namespace

BasicButton& ChoiceButtons::AddChoice(SceneObject& parent, std::string_view name, std::string_view picture) {
    BasicButton& button = AddBasicButton(parent, name, IDLE);
    button.object.Add<LayoutSize>(0, CHOICE_HEIGHT).widthGrowth = 1;
    button.label.display = false;  // it may be a word of another language
    button.label.style.size = style::TEXT_SIZE;
    button.label.style.smallestSize = 11;
    button.label.rect.Stretch(6, 9, 6, 4);
    if (!picture.empty()) {
        // The position is that of the icon's middle: 14 + 20 = 34, so it spans 14 to 54 and the
        // label starts at 64.
        AddImage(button.object, "Icon", picture, {0, 0.5F}, {14 + ICON / 2, 3}, {ICON, ICON}).keepsAspect = true;
        button.label.style.align = TextAlign::START;
        button.label.rect.Stretch(ICON + 24, 7, 4, 2);
    }
    // The number is taken before push_back, so the first button gets 0, its place in the list.
    button.SetClickCallback([this, number = buttons.size()] { OnPressed(number); });
    buttons.push_back(&button);
    return button;
}

void ChoiceButtons::OnPressed(std::size_t number) {
    if (chosen == number) return;
    Choose(number);
    Changed.Raise(number);
}

void ChoiceButtons::Choose(std::optional<std::size_t> number) {
    chosen = number;
    for (std::size_t at = 0; at < buttons.size(); ++at) {
        // An empty number matches no button, so all turn idle.
        buttons[at]->SetColor(at == chosen ? style::MAIN_BUTTON : IDLE);
        buttons[at]->label.color = at == chosen ? style::DARK_TEXT : style::TEXT;
    }
}

}  // namespace zandrel
