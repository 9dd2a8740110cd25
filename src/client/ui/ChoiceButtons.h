#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "core/Signal.h"
#include "engine/scene/Component.h"

namespace zandrel {

class BasicButton;

/// Buttons of which one is chosen and gold. They may stand in any layout:
///
///     auto& sizes = row.Add<ChoiceButtons>();
///     sizes.AddChoice(row, "Small");
///     sizes.AddChoice(row, "Large", "icons/crown");
class ChoiceButtons final : public Component {
public:
    /// `picture` may be empty.
    BasicButton& AddChoice(SceneObject& parent, std::string_view name, std::string_view picture = {});

    BasicButton& At(std::size_t number) { return *buttons[number]; }
    /// By number, in the order in which they were added.
    std::optional<std::size_t> Chosen() const { return chosen; }
    /// Tells nobody.
    void Choose(std::optional<std::size_t> number);
    /// The player has chosen another one.
    Signal<std::size_t> Changed;

private:
    void OnPressed(std::size_t number);

    std::vector<BasicButton*> buttons;
    std::optional<std::size_t> chosen;
};

}  // namespace zandrel
