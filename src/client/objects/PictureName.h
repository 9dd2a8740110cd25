#pragma once

#include <algorithm>
#include <cctype>
#include <string>

#include "schema/Names.h"
#include "schema/Types.h"

namespace zandrel {

/// How the picture of a kind is called: that of STRONG_WALL is "strong-wall".
template <SchemaEnum Enum>
std::string PictureName(Enum kind) {
    std::string name = Declared(kind);
    std::ranges::transform(name, name.begin(), [](unsigned char letter) {
        return letter == '_' ? '-' : static_cast<char>(std::tolower(letter));
    });
    return name;
}

/// Of somebody whom a player can choose.
inline std::string GuardianPicture(ObjectType character) {
    return "guardians/" + PictureName(character);
}

inline std::string AbilityPicture(AbilityType ability) {
    return "icons/abilities/" + PictureName(ability);
}

inline std::string EmotePicture(MetaID emote) {
    return "emotes/" + PictureName(emote);
}

}  // namespace zandrel
