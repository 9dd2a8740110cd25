#pragma once

#include <functional>
#include <string_view>

#include "client/app/ClientManager.h"
#include "client/app/SoundType.h"
#include "engine/ui/Style.h"

namespace zandrel {

class Button;
class Text;

/// A button with a label, which is heard when it is pressed.
class BasicButton final : public ClientManagerBehaviour {
public:
    BasicButton(Button& pressed, Text& shown) : button(pressed), label(shown) {}

    void SetText(std::string_view text);
    /// Goes on for as long as the button lasts; each call adds one.
    void SetClickCallback(std::function<void()> callback);
    void SetColor(const Color& color);
    void SetSound(SoundType sound);

    void OnCreated() override;

    Button& button;
    Text& label;

private:
    SoundType clickSound = SoundType::CLICK;
};

/// In a layout group, a button or the place that it fills becomes as wide as its words need to stand in one line.
void FitWidthToLabel(SceneObject& sized, const Text& label);

/// What is to be done next sounds like it.
BasicButton& AddBasicButton(SceneObject& parent, std::string_view label, const Color& color = style::BUTTON);

}  // namespace zandrel
