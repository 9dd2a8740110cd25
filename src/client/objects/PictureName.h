#pragma once

#include "schema/PictureName.h"

namespace zandrel {

/// Of somebody whom a player can choose.
inline std::string GuardianPicture(ObjectType character) {
    return "guardians/" + PictureName(character);
}

inline std::string EmotePicture(MetaID emote) {
    return "emotes/" + PictureName(emote);
}

}  // namespace zandrel
