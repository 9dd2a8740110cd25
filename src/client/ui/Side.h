#pragma once

#include "client/objects/ZandrelObjectComponent.h"
#include "engine/draw/Color.h"

namespace zandrel {

/// On whose side somebody is, for who watches.
enum class Side { OWN, TEAM, OTHER };

inline Side SideOf(const ZandrelObjectComponent& somebody) {
    if (somebody.IsLocalPlayer()) return Side::OWN;
    return somebody.IsFriendly() ? Side::TEAM : Side::OTHER;
}

/// How each side is shown everywhere: its names, its bars, and what is behind a bar.
struct SideColors {
    Color name;
    Color bar;
    Color barGround;

    static constexpr const SideColors& Of(Side side);
};

inline constexpr SideColors SIDE_COLORS[] = {
    {WHITE, Color::Hex(0x5FD13C), Color::Hex(0x1C3A44)},
    {Color::Hex(0x7FD0FF), Color::Hex(0x3FA4F0), Color::Hex(0x1C3A44)},
    {Color::Hex(0xFF8D80), Color::Hex(0xF0494F), Color::Hex(0x3A1F2A)},
};

constexpr const SideColors& SideColors::Of(Side side) {
    return SIDE_COLORS[static_cast<int>(side)];
}

}  // namespace zandrel
