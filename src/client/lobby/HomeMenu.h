#pragma once

#include <vector>

#include "client/app/ClientManager.h"
#include "client/ui/UIState.h"
#include "core/Signal.h"

namespace zandrel {

class GridLayout;
class Text;

/// The buttons at a side of home that lead elsewhere. One that leads nowhere yet keeps its place free.
class HomeMenu final : public ClientManagerBehaviour {
public:
    struct Entry {
        OverlayState panel;
        const char* icon;
        const char* text;
    };

    explicit HomeMenu(const std::vector<Entry>& entries);

    void OnCreated() override;

private:
    struct Tile {
        OverlayState panel;
        SceneObject* object;
        Text* badge;
    };

    Tile AddTile(const Entry& entry);
    void Refresh();

    std::vector<Tile> tiles;
    GridLayout* grid = nullptr;
    Subscription news;
    Subscription sizes;
};

}  // namespace zandrel
