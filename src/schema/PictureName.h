#pragma once

#include <algorithm>
#include <cctype>
#include <string>

#include "schema/Messages.h"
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

/// With the folder in which the pictures of such objects lie.
std::string ObjectPicture(const ::ObjectData::ObjectData& object);
/// Of a thing that somebody can own. That of a skin is a figure.
std::string ItemPicture(MetaID id, const ::ConfigData::ConfigData& entry);

inline std::string AbilityPicture(AbilityType ability) {
    return "icons/abilities/" + PictureName(ability);
}

}  // namespace zandrel
