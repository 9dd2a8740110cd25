#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "client/ui/CarouselInterface.h"
#include "core/Signal.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

class ScrollView;

/// A row of pages that the player drags, such as guardians to choose from. Pages are there only while they can be seen,
/// and the one in the middle is the largest:
///
///     auto& carousel = AddCarousel(room, {300, 420});
///     carousel.Init(guardians.size(), [&](SceneObject& page, std::size_t index) { Fill(page, guardians[index]); });
///     const auto choose = [&](auto&&...) { Choose(guardians[carousel.CurrentPageIndex()]); };
///     carousel.CurrentPageChangedEvent.Add(choose);
class CarouselSmooth final : public Component, public CarouselInterface {
public:
    using CreateAction = std::function<void(SceneObject& page, std::size_t index)>;
    /// Each page is as large as the carousel.
    static constexpr Vector2 WHOLE_VIEW{0, 0};

    CarouselSmooth(ScrollView& scrolled, Vector2 sizeOfPage) : scrollRect(scrolled), wantedSize(sizeOfPage) {}

    /// `createAction` puts what belongs there onto an empty page. May be called again with other pages.
    void Init(std::size_t itemCount, CreateAction createAction, std::size_t desiredIndex = 0);
    /// Raised when another page comes to the middle, also the first one, with that page and the one before, which may
    /// be none.
    Signal<SceneObject&, SceneObject*> CurrentPageChangedEvent;
    /// How large those at the edges are.
    float smallest = 0.85F;

    std::size_t NumPages() const override { return pages.size(); }
    std::size_t CurrentPageIndex() const override { return currentPageIndex; }
    SceneObject* CurrentPage() const override;
    void GotoPage(std::size_t page, bool force = false) override;
    void SlideToPage(std::size_t page);
    void Refresh() override;

    void OnLateFrame() override;

private:
    void LayOut();
    void ShowWhereItIs();
    void ShowPages();
    void ShowPage(std::size_t index, float distance);

    ScrollView& scrollRect;
    Vector2 wantedSize;
    Vector2 itemSize;
    CreateAction create;
    std::vector<Ref<SceneObject>> pages;  // none for those out of sight
    std::size_t currentPageIndex = 0;
    float viewWidth = 0;
    std::optional<std::size_t> jump;  // to be there at once, as soon as the size is known
    bool tells = false;               // of the page after the next jump, whichever it is
};

/// Fills its parent.
CarouselSmooth& AddCarousel(SceneObject& parent, Vector2 sizeOfPage);

}  // namespace zandrel
