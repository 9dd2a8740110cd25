#pragma once

#include <string>
#include <vector>

#include "core/Signal.h"
#include "engine/ui/Control.h"

namespace zandrel {

class Text;

/// Shows one of several texts and opens a list to choose another one.
class Dropdown final : public Control {
public:
    const std::vector<std::string>& Options() const { return options; }
    /// The choice stays at its place in the list, or moves to the last one.
    void SetOptions(std::vector<std::string> texts);

    /// The place of the chosen option; 0 as well when there are none.
    std::size_t Value() const { return value; }
    void SetValue(std::size_t option) { Set(option, true); }
    void SetValueSilently(std::size_t option) { Set(option, false); }
    Signal<std::size_t> Changed;

    /// Shows the chosen option.
    Ref<Text> caption;

    void Open();
    void Close();
    bool IsOpen() const { return static_cast<bool>(list); }

    void Press() override { IsOpen() ? Close() : Open(); }
    void OnPointerClick(PointerEvent& event) override;
    void OnFrame() override;
    void OnDisabled() override;

private:
    void Set(std::size_t option, bool tells);
    void Show();
    void PlaceList(SceneObject& panel) const;

    std::vector<std::string> options;
    std::size_t value = 0;
    Ref<SceneObject> list;     // with all that covers the rest of the canvas
    bool openedByKey = false;  // then it gets the focus back
};

}  // namespace zandrel
