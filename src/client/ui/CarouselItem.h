#pragma once

#include <functional>
#include <optional>

#include "client/ui/CarouselSmooth.h"
#include "client/ui/GridPageLayoutGroup.h"

namespace zandrel {

/// Pages with several items in rows and columns, each of which fills the whole carousel; a swipe turns them.
///
///     constexpr PageGrid GRID{.columns = 5, .rows = 2, .cell = {118, 118}, .spacing = {10, 10}};
///     auto& carousel = room.Add<CarouselItem>(GRID);
///     carousel.Init(emotes.size(), [&](SceneObject& page, std::size_t index) { AddEmote(page, emotes[index]); });
class CarouselItem final : public Component, public CarouselInterface {
public:
    /// Puts one item onto a page.
    using CreateAction = std::function<void(SceneObject& page, std::size_t item)>;

    explicit CarouselItem(const PageGrid& gridOfPage)
        : grid(gridOfPage), itemsPerPage(static_cast<std::size_t>(grid.columns * grid.rows)) {}

    /// Called again, it stays on its page when no item is named, or goes to the last one.
    void Init(std::size_t itemCount, CreateAction createAction, std::optional<std::size_t> desiredItem = {});
    void GotoItemIndex(std::size_t item) { GotoPage(item / itemsPerPage); }

    std::size_t NumPages() const override { return pages ? pages->NumPages() : 1; }
    std::size_t CurrentPageIndex() const override { return pages ? pages->CurrentPageIndex() : 0; }
    SceneObject* CurrentPage() const override { return pages ? pages->CurrentPage() : nullptr; }
    void GotoPage(std::size_t page, bool force = false) override;
    void Refresh() override;

    bool CanSwipeLeft() const { return CurrentPageIndex() + 1 < NumPages(); }
    bool CanSwipeRight() const { return CurrentPageIndex() > 0; }
    /// To the next page; false when there is none.
    bool SwipeLeft();
    /// To the one before.
    bool SwipeRight();

private:
    PageGrid grid;
    std::size_t itemsPerPage;
    CarouselSmooth* pages = nullptr;
};

}  // namespace zandrel
