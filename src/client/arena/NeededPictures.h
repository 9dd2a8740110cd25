#pragma once

#include <optional>
#include <set>
#include <string_view>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/arena/TerrainSkin.h"
#include "schema/Types.h"

namespace zandrel {

class SpriteIndex;

/// Keeps only those pictures in the graphics card's memory that the lobby or the match can show. Of the lands, players
/// who wait have all, so that none has to be read when the match begins, and who plays has those around them. Emotes,
/// marks and tombstones of a guardian are there while somebody in the match plays that one.
class NeededPictures final : public ClientManagerBehaviour {
public:
    // Before there is a client: at first nothing but what is seen until somebody is at home, then whatever can be
    // opened from there.

    static void NeedThoseOfHome(SpriteIndex& sprites);
    static void NeedThoseAroundHome(SpriteIndex& sprites);

    void OnLateFrame() override;

private:
    struct Place {
        std::optional<TerrainSkin> land;  // none: any of them can come next
        bool isAtHome;
        bool showsLands;  // from afar, where players choose their start
        std::set<ObjectType> guardians = {};

        friend bool operator==(const Place& a, const Place& b) = default;
    };

    Place FindPlace() const;
    Place FindScene() const;
    static bool Needs(const Place& place, const std::vector<TerrainSkin>& lands, std::string_view page);

    std::optional<Place> shown;
};

}  // namespace zandrel
