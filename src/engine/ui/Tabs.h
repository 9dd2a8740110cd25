#pragma once

#include <string_view>
#include <vector>

#include "core/Signal.h"
#include "engine/ui/Element.h"

namespace zandrel {

class Text;
class Toggle;
class ToggleGroup;

/// Pages of which one is seen, and a tab for each that opens it:
///
///     Tabs& tabs = AddTabs(panel);
///     AddSlider(tabs.AddPage("Sound", "interface/icon-note"));
class Tabs final : public Element {
public:
    /// Where the tabs stand.
    enum class Side { LEFT, TOP };

    explicit Tabs(Side tabSide);

    /// The first one is open. `icon` may be empty.
    SceneObject& AddPage(std::string_view name, std::string_view icon = {});
    std::size_t NumPages() const { return pages.size(); }
    Toggle& TabOf(std::size_t page) const { return pages.at(page).tab; }

    std::size_t Opened() const { return opened; }
    /// Its tab is scrolled into sight.
    void Open(std::size_t page);
    Signal<std::size_t> Changed;

private:
    struct Page {
        Toggle& tab;
        Text& name;
        SceneObject& content;
    };

    void Show(std::size_t page);

    Side side;
    SceneObject& strip;
    SceneObject& room;
    ToggleGroup& group;
    std::vector<Page> pages;
    std::size_t opened = 0;
};

}  // namespace zandrel
