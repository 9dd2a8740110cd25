#pragma once

#include <string>

#include "client/app/ClientManager.h"

namespace zandrel {

class Image;
class Text;

/// Stands for somebody of whom the name is known: its first letter, in a colour that stays theirs.
class PlayerDisc final : public ClientManagerBehaviour {
public:
    static constexpr float SIZE = 54;

    explicit PlayerDisc(float size = SIZE);

    void ShowName(const std::string& playerName);
    /// The small sign at its edge: can they be reached, and do they play? Hidden until it is told.
    void ShowPresence(const std::string& playerId);

private:
    Image* ground = nullptr;
    Text* letter = nullptr;
    Image* presence = nullptr;
};

}  // namespace zandrel
