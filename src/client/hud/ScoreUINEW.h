#pragma once

#include <string>
#include <vector>

#include "engine/draw/Color.h"
#include "engine/scene/Component.h"

namespace zandrel {

class FigureImage;
class Image;
class Template;
class Text;

/// One line of a leaderboard: a player, or a team with all its members.
class ScoreUINEW final : public Component {
public:
    struct Player {
        std::string name;
        std::string picture;  // of its guardian
    };
    struct Values {
        int position = 1;
        std::vector<Player> players;
        Color color;  // of their names
        int score = 0;
        int built = 0;
        bool isOwn = false;
        bool hasCrown = false;
    };

    static constexpr std::size_t MOST_PLAYERS = 3;  // of a team

    /// In a corner of the screen during a match, and large when the match is over.
    static const Template SMALL;
    static constexpr float SMALL_HEIGHT = 26;
    static constexpr float LARGE_HEIGHT = 56;
    // The large one ends with the score and with what was built.
    static constexpr float NUMBER_WIDTH = 60;
    static constexpr float NUMBER_GAP = 10;
    static const Template LARGE;

    void SetValues(const Values& values);
    /// As wide as the small one needs to be so that no name is cut.
    float WholeWidth() const;

    // Laid out by the templates. Numbers and faces may be none.

    Text* positionText = nullptr;
    SceneObject* crown = nullptr;
    std::vector<Text*> playerNameTexts;
    std::vector<FigureImage*> faces;  // beside the names
    Text* scoreText = nullptr;
    Text* builtText = nullptr;
    Image* ground = nullptr;
    /// Names share the line: where there is no room for all of them, only those that are longer are cut.
    float shortName = 0;
    Color usualGround;
    Color ownGround;
};

}  // namespace zandrel
