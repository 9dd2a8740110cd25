#pragma once

#include "client/ui/UIController.h"

namespace zandrel {

/// Where the shop opens.
struct ShopUIModel final : UIModel {
    /// Its shelves, in their order.
    enum class Category { NONE = -1, SPECIALS = 0, DAILY_DEALS = 1, SKINS = 2, CHESTS = 3, RESOURCES = 4 };

    explicit ShopUIModel(Category opened) : category(opened) {}

    Category category;
};

}  // namespace zandrel
