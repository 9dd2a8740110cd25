#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "client/app/SoundType.h"
#include "engine/content/ContentFile.h"
#include "schema/Types.h"

namespace zandrel {

class Content;

/// Which clip is heard for what.
struct AudioSet {
    static constexpr ContentKind KIND = ContentKind::DATA;
    /// Reads a set from a host:
    ///
    ///     {"sounds": {"HARVEST_WOOD": {"clip": "Audio/Axe", "oneAtATime": true, "volume": 0.5}},
    ///      "abilities": {"FIREBALL": {"clip": "Audio/Fireball"}}}
    ///
    /// Kinds that this version does not know are left out. Throws when it is no such text.
    static std::shared_ptr<const AudioSet> Read(const ContentFile& file);
    /// All clips that came with the game.
    static AudioSet BuiltIn(const Content& content);

    struct Entry {
        std::string clip;         // its address
        bool oneAtATime = false;  // many who do the same sound like one
        float volumePercent = 1;
    };

    std::vector<std::pair<SoundType, Entry>> soundEffectSets;
    std::vector<std::pair<AbilityType, Entry>> abilityAudioSets;
};

}  // namespace zandrel
