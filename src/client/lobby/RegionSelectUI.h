#pragma once

#include <string>
#include <vector>

#include "client/app/ClientManager.h"

namespace zandrel {

class Text;
class ToggleGroup;

/// Where matches with others are played: the nearest region, or one that the player prefers. Gone while there is only
/// one.
class RegionSelectUI final : public ClientManagerBehaviour {
public:
    void OnCreated() override;
    void OnFrame() override;

private:
    struct RegionSelectToggle {
        std::string regionCode;  // empty: the nearest
        Text* label;
    };

    void Build();
    void AddRegion(ToggleGroup& group, const std::string& regionCode);
    std::string LabelOf(const std::string& regionCode) const;
    std::string GetRegionNameString(const std::string& regionCode) const;

    std::vector<RegionSelectToggle> toggles;
};

/// "43ms" on a line of its own, in a colour that says how good it is; nothing while it is not known.
std::string GetPingString(int ping);

}  // namespace zandrel
