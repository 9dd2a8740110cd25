#pragma once

namespace zandrel {

struct SharedColor;

/// Shows the fog of a map. Positions are array positions.
class IPlatformLightingManager {
public:
    virtual ~IPlatformLightingManager() = default;

    virtual void SetFogEnabled(int x, int y, bool enabled) = 0;
    /// The alpha is how thick the fog is.
    virtual void SetFogColor(int x, int y, const SharedColor& color) = 0;
    virtual void InitializeLightingGrid(int width, int height) = 0;
};

}  // namespace zandrel
