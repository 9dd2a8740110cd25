#pragma once

#include <cstdint>
#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

class Bar;
class Image;
class TeamCrystalHealthDisplay;
class TeamTowers;
class Text;

/// How one of two camps stands: its score, its health, its people and its towers.
class TeamScoreUI final : public Component {
public:
    /// Beside the time there is so much room on a phone, up to the buttons in the corner.
    static constexpr Vector2 SIZE{240, 68};
    /// The right one is the mirror of the left one.
    static TeamScoreUI& Add(SceneObject& parent, const TeamTowers& towers, bool isRight);

    /// `percent` is what is left of the camp. The number swells when it has changed.
    void SetScore(int score, int percent);
    void SetTeam(std::uint16_t teamID, const std::string& name);
    /// Below the card.
    void SetNumberOfPlayers(int humans, int bots);
    std::uint16_t TeamID() const;

    // Laid out by `Add`.
    Text* scoreText = nullptr;
    Text* healthText = nullptr;
    Text* nameText = nullptr;
    SceneObject* people = nullptr;
    Text* humansText = nullptr;
    Text* botsText = nullptr;
    Bar* bar = nullptr;
    Image* flag = nullptr;
    TeamCrystalHealthDisplay* crystalDisplay = nullptr;

private:
    int lastScore = 0;
};

}  // namespace zandrel
