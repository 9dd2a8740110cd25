/*
 * Runs the navigation bar and swaps the page below it. A tab, a function key and OpenGallery all
 * lead to Open, which destroys the old page, creates the new one from its template and marks its
 * tab. The position in Pages() is the number used throughout, for tabs, keys and templates alike,
 * so the tabs have to be made in that order and before the first call of Open.
 */
#include "Gallery.h"

#include "Cards.h"
#include "Pages.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Layers.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"

namespace zandrel {

Gallery::Gallery() {
    AddBar();
}

void Gallery::AddBar() {
    auto& canvas = object.Add<Canvas>();
    canvas.SetLayer("Interface");
    canvas.fit = Canvas::Fit::EXPAND;
    SceneObject& bar = object.Child("Bar");
    bar.Rect().SetAnchors({0, 1}, {1, 1});
    bar.Rect().SetPivot({0.5F, 1});
    bar.Rect().SetSizeDelta({0, BAR_HEIGHT});
    bar.Add<Image>("interface/header");
    bar.Add<ToggleGroup>();
    auto& row = bar.Add<RowLayout>(4);
    row.spread = LayoutAlign::MIDDLE;
    for (std::size_t page = 0; page < Pages().size(); ++page)
        AddTab(bar, page);
}

void Gallery::AddTab(SceneObject& bar, std::size_t page) {
    constexpr float GAP = 4;
    // Ten pages share 1280 units, 128 each, so a tab is 128 - 4 = 124 wide. With eight pages it
    // would be the limit of 148 and not 156.
    const float share = SCREEN_UNITS.x * UNIT / static_cast<float>(Pages().size());
    SceneObject& tab = AddRectangle(bar, "Tab", {std::min(148.0F, share - GAP), BAR_HEIGHT - 16});
    tab.Add<Image>("interface/tab").color = style::FAINT_TEXT.WithAlpha(0.25F);
    // The tab has a faint picture of its own, and this child lies over it as the mark of the
    // toggle that is on.
    SceneObject& light = tab.Child("Light");
    light.Rect().Stretch();
    Text& name = AddLabel(tab, Pages()[page]->name, style::SMALL_SIZE);
    name.rect.Stretch(6, 0, 6, 0);
    auto& toggle = tab.Add<Toggle>();
    toggle.mark = &light.Add<Image>("interface/tab");
    toggle.mark->color = style::BUTTON;
    toggle.SetGroup(&bar.Get<ToggleGroup>());
    // A change of tab also switches another one off, and only the one that goes on may open a
    // page.
    toggle.Changed.Add([this, page](bool isOn) {
        if (isOn) Open(page);
    });
    tabs.push_back(&toggle);
}

void Gallery::Open(std::size_t page) {
    if (opened) opened->Destroy();
    opened = &scene.Create(*Pages().at(page));
    // Silently, because the handler of the tab would call Open again. It is needed when a key or
    // OpenGallery chose the page.
    tabs[page]->SetOnSilently(true);
}

void Gallery::OnFrame() {
    for (std::size_t page = 0; page < tabs.size(); ++page) {
        // Page 0 is F1 and page 9 is F10, which relies on the function keys having consecutive
        // values in Key.
        if (scene.input.WentDown(static_cast<Key>(static_cast<int>(Key::F1) + static_cast<int>(page)))) Open(page);
    }
}

Gallery& OpenGallery(Scene& scene, std::size_t page) {
    // From back to front.
    scene.layers.Set({"Ground", "World", "Panels", "Exhibits", "Interface", "Dialogs"});
    auto& camera = scene.Create("Camera").Add<Camera>();
    // The camera takes half the height, 5.625, to show the 11.25 units on which the cards and tabs
    // are reckoned.
    camera.halfHeight = SCREEN_UNITS.y / 2;
    camera.background = style::EDGE;
    auto& gallery = scene.Create("Gallery").Add<Gallery>();
    gallery.Open(page);
    return gallery;
}

}  // namespace zandrel
