#pragma once

#include <cstddef>

namespace zandrel {

class SceneObject;

/// Pages side by side, of which one is in the middle.
class CarouselInterface {
public:
    virtual ~CarouselInterface() = default;

    virtual std::size_t NumPages() const = 0;
    virtual std::size_t CurrentPageIndex() const = 0;
    /// None while it was not made.
    virtual SceneObject* CurrentPage() const = 0;
    /// Is there at once. With `force`, listeners also hear of the page where it is already.
    virtual void GotoPage(std::size_t page, bool force = false) = 0;
    /// Makes all pages anew.
    virtual void Refresh() = 0;
};

}  // namespace zandrel
