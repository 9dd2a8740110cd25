/*
 * Deals items out to the pages of a CarouselSmooth that the first Init adds and later ones reuse.
 */
#include "client/ui/CarouselItem.h"

#include <algorithm>
#include <utility>

namespace zandrel {

void CarouselItem::Init(std::size_t itemCount, CreateAction createAction, std::optional<std::size_t> desiredItem) {
    if (!pages) pages = &AddCarousel(object, CarouselSmooth::WHOLE_VIEW);
    const auto fill = [this, itemCount, create = std::move(createAction)](SceneObject& page, std::size_t index) {
        page.Add<GridPageLayoutGroup>(grid);
        const std::size_t end = std::min(itemCount, (index + 1) * itemsPerPage);
        for (std::size_t item = index * itemsPerPage; item < end; ++item)
            create(page, item);
    };
    // Rounds up, so 12 items at 10 to a page make (12 + 9) / 10 = 2 pages; no items still make one
    // empty page.
    const std::size_t numPages = std::max<std::size_t>(1, (itemCount + itemsPerPage - 1) / itemsPerPage);
    pages->Init(numPages, fill, desiredItem ? *desiredItem / itemsPerPage : CurrentPageIndex());
}

void CarouselItem::GotoPage(std::size_t page, bool force) {
    if (pages) pages->GotoPage(page, force);
}

void CarouselItem::Refresh() {
    if (pages) pages->Refresh();
}

// Before Init there is one page with index 0, so this returns false and does not touch the null
// pages.
bool CarouselItem::SwipeLeft() {
    if (!CanSwipeLeft()) return false;
    pages->SlideToPage(CurrentPageIndex() + 1);
    return true;
}

bool CarouselItem::SwipeRight() {
    if (!CanSwipeRight()) return false;
    pages->SlideToPage(CurrentPageIndex() - 1);
    return true;
}

}  // namespace zandrel
