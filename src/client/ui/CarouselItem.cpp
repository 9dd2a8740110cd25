#include "client/ui/CarouselItem.h"

#include <algorithm>
#include <utility>

namespace zandrel {

void CarouselItem::Init(std::size_t itemCount, CreateAction createAction, std::size_t desiredItem) {
    if (!pages) {
        pages = &AddCarousel(object, CarouselSmooth::WHOLE_VIEW);
        pages->CurrentPageChangedEvent.Add([this](std::size_t page) { CurrentPageChangedEvent.Raise(page); });
    }
    const auto fill = [this, itemCount, create = std::move(createAction)](SceneObject& page, std::size_t index) {
        page.Add<GridPageLayoutGroup>(grid);
        const std::size_t end = std::min(itemCount, (index + 1) * itemsPerPage);
        for (std::size_t item = index * itemsPerPage; item < end; ++item)
            create(page, item);
    };
    pages->Init((itemCount + itemsPerPage - 1) / itemsPerPage, fill, desiredItem / itemsPerPage);
}

void CarouselItem::GotoPage(std::size_t page, bool slides) {
    if (pages) pages->GotoPage(page, slides);
}

void CarouselItem::Refresh() {
    if (pages) pages->Refresh();
}

bool CarouselItem::SwipeLeft() {
    if (!CanSwipeLeft()) return false;
    GotoPage(CurrentPageIndex() + 1);
    return true;
}

bool CarouselItem::SwipeRight() {
    if (!CanSwipeRight()) return false;
    GotoPage(CurrentPageIndex() - 1);
    return true;
}

}  // namespace zandrel
