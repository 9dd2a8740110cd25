/*
 * Moves a row of pages in a ScrollView and keeps only those in sight alive. Init and GotoPage note
 * a jump, which ShowWhereItIs carries out: at once if the width is known, otherwise from
 * OnLateFrame after LayOut. Then ShowPages makes, destroys and scales pages by their distance from
 * the middle, and the step of the ScrollView decides which page is current. Listeners hear of it
 * last, when that page exists.
 */
#include "client/ui/CarouselSmooth.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/ui/ElementMask.h"
#include "engine/ui/Image.h"
#include "engine/ui/ScrollView.h"

namespace zandrel {

void CarouselSmooth::Init(std::size_t itemCount, CreateAction createAction, std::size_t desiredIndex) {
    // The old pages must be destroyed before assign overwrites the references to them.
    Refresh();
    create = std::move(createAction);
    pages.assign(itemCount, nullptr);
    // Makes the next late frame see a new width and lay out; until then GotoPage only stores the
    // jump.
    viewWidth = 0;
    currentPageIndex = itemCount == 0 ? 0 : std::min(desiredIndex, itemCount - 1);
    GotoPage(currentPageIndex, true);
}

SceneObject* CarouselSmooth::CurrentPage() const {
    return currentPageIndex < pages.size() ? pages[currentPageIndex].Get() : nullptr;
}

void CarouselSmooth::GotoPage(std::size_t page, bool force) {
    // A waiting jump counts as the current page: with page 2 shown and a jump to 4 waiting,
    // GotoPage(2) still takes effect.
    if (page >= pages.size() || (page == jump.value_or(currentPageIndex) && !force)) return;
    jump = page;
    tells = force;
    if (viewWidth > 0) ShowWhereItIs();
}

void CarouselSmooth::SlideToPage(std::size_t page) {
    if (page < pages.size()) scrollRect.ShowStep(page);
}

void CarouselSmooth::Refresh() {
    for (Ref<SceneObject>& page : pages) {
        if (page) page->Destroy();
        page = nullptr;
    }
}

void CarouselSmooth::OnLateFrame() {
    if (pages.empty()) return;
    if (std::exchange(viewWidth, object.Rect().Width()) != object.Rect().Width()) LayOut();
    ShowWhereItIs();
}

void CarouselSmooth::ShowWhereItIs() {
    if (jump) {
        // The position is a share of the hidden width: with a view of 800 and five pages of 300,
        // the content is 2000 wide, 1200 are hidden, and page 2 lies at 600 / 1200 = 0.5.
        const float hidden = scrollRect.content->Rect().Width() - viewWidth;
        scrollRect.SetHorizontalPosition(hidden > 0 ? static_cast<float>(*jump) * itemSize.x / hidden : 0);
        scrollRect.ShowStep(*std::exchange(jump, std::nullopt));
    }
    SceneObject* const before = CurrentPage();
    ShowPages();
    const std::size_t next = scrollRect.Step();
    if (scrollRect.IsDragged() || !pages[next] || (next == currentPageIndex && !tells)) return;
    currentPageIndex = next;
    tells = false;
    CurrentPageChangedEvent.Raise(*CurrentPage(), before);
}

/// The first and the last page can come to the middle, too.
void CarouselSmooth::LayOut() {
    itemSize = wantedSize == WHOLE_VIEW ? object.Rect().Size() : wantedSize;
    const float beside = std::max(0.0F, viewWidth - itemSize.x);
    scrollRect.step = itemSize.x;
    scrollRect.content->Rect().SetSize({beside + itemSize.x * static_cast<float>(pages.size()), itemSize.y});
    if (!jump) jump = currentPageIndex;
    Refresh();
}

void CarouselSmooth::ShowPages() {
    const RectTransform& content = scrollRect.content->Rect();
    const float middle = -content.AnchoredPosition().x;  // of the view, from where the first page's middle lies
    for (std::size_t index = 0; index < pages.size(); ++index)
        ShowPage(index, static_cast<float>(index) * itemSize.x - middle);
}

void CarouselSmooth::ShowPage(std::size_t index, float distance) {
    Ref<SceneObject>& page = pages[index];
    // Half the view plus half a page is where a page just leaves the view: (800 + 300) / 2 = 550.
    if (std::abs(distance) > (viewWidth + itemSize.x) / 2) {
        if (page) page->Destroy();
        page = nullptr;
        return;
    }
    if (!page) {
        SceneObject& made = scrollRect.content->Child("Page");
        made.Rect().SetSize(itemSize);
        made.Rect().SetAnchors({0, 0.5F});
        const float beside = std::max(0.0F, viewWidth - itemSize.x) / 2;
        made.Rect().SetAnchoredPosition({beside + itemSize.x * (static_cast<float>(index) + 0.5F), 0});
        page = &made;
        create(made, index);
    }
    // It is 1 in the middle and smallest from half the view outwards: with 0.85, a distance of 300
    // out of 400 gives 1 - 0.15 * 0.75 = 0.8875.
    const float scale = 1 + (smallest - 1) * std::min(1.0F, std::abs(distance) / (viewWidth / 2));
    page->transform.SetLocalScale({scale, scale});
}

CarouselSmooth& AddCarousel(SceneObject& parent, Vector2 sizeOfPage) {
    SceneObject& view = parent.Child("Carousel");
    view.Rect().Stretch();
    view.Add<Image>().color = CLEAR;  // can be dragged between the pages, too
    view.Add<ElementMask>();
    SceneObject& content = view.Child("Content");
    content.Rect().SetAnchors({0, 0.5F});
    content.Rect().SetPivot({0, 0.5F});
    auto& scroll = view.Add<ScrollView>();
    scroll.content = &content;
    scroll.horizontal = true;
    scroll.vertical = false;
    return view.Add<CarouselSmooth>(scroll, sizeOfPage);
}

}  // namespace zandrel
