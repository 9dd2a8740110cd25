#pragma once

#include <functional>

#include "client/ui/CarouselSmooth.h"

namespace zandrel {

/// Several items on each page, which fills the whole carousel; a swipe turns it.
///
///     auto& carousel = room.Add<CarouselItem>(4);
///     carousel.Init(skins.size(), [&](SceneObject& page, std::size_t index) { AddSkin(page, skins[index]); });
class CarouselItem final : public Component, public CarouselInterface {
public:
    /// Puts one item onto a page, whose children stand in a row.
    using CreateAction = std::function<void(SceneObject& page, std::size_t item)>;

    explicit CarouselItem(std::size_t itemsOnPage) : itemsPerPage(itemsOnPage) {}

    void Init(std::size_t itemCount, CreateAction createAction, std::size_t desiredItem = 0);
    void GotoItemIndex(std::size_t item) { GotoPage(item / itemsPerPage); }

    std::size_t NumPages() const override { return pages ? pages->NumPages() : 0; }
    std::size_t CurrentPageIndex() const override { return pages ? pages->CurrentPageIndex() : 0; }
    SceneObject* CurrentPage() const override { return pages ? pages->CurrentPage() : nullptr; }
    void GotoPage(std::size_t page, bool slides = true) override;
    void Refresh() override;

    bool CanSwipeLeft() const { return CurrentPageIndex() + 1 < NumPages(); }
    bool CanSwipeRight() const { return CurrentPageIndex() > 0; }
    /// To the next page; false when there is none.
    bool SwipeLeft();
    /// To the one before.
    bool SwipeRight();

    Signal<std::size_t> CurrentPageChangedEvent;

private:
    std::size_t itemsPerPage;
    CarouselSmooth* pages = nullptr;
};

}  // namespace zandrel
