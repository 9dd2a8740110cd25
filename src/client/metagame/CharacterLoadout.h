#pragma once

#include <optional>
#include <vector>

#include "schema/Types.h"

namespace zandrel {

/// What a player shows with one guardian, or with all of them. An empty place holds `UNINITIALIZED`.
struct CharacterLoadout {
    using Items = std::vector<MetaID>;

    std::optional<Items> equippedEmotes;  // none: never chosen
    std::optional<Items> equippedMarks;
    MetaID equippedTombstone = MetaID::UNINITIALIZED;
};

struct EquippedEmotes {
    CharacterLoadout::Items PlayerEmotes;
    CharacterLoadout::Items GuardianEmotes;
};

struct EquippedMarks {
    CharacterLoadout::Items PlayerMarks;
    CharacterLoadout::Items CharacterMarks;
};

}  // namespace zandrel
