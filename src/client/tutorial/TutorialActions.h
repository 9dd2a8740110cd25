#pragma once

#include <string>
#include <vector>

#include "client/tutorial/Tutorial.h"
#include "client/tutorial/TutorialHint.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Vector2.h"
#include "schema/Types.h"

namespace zandrel {

struct Template;

// What can happen in a step of a tutorial. Places are those of the world. Whatever still runs when the match is left
// ends with it.

/// Into a match that nobody else is in. Ends when the player stands on the map, which its id names, or else its file.
struct TutorialActionLoadMap {
    std::string mapID;
    std::string mapFilename;

    Routine Run(GameManager& hub) const;
};

/// Until the tutorial is over.
struct TutorialActionSelectCharacter {
    ObjectType characterType = ObjectType::WIZARD;
    AbilityType abilityType = AbilityType::UNINITIALIZED;  // as it is
    std::vector<AbilityType> abilitiesWhitelist;           // empty: every one that is found gets a button

    Routine Run(GameManager& hub) const;
};

struct TutorialActionSetAimStickMode {
    TutorialAimStickMode aimStickMode = TutorialAimStickMode::Default;

    Routine Run(GameManager& hub) const;
};

/// Ends when the player is in there.
struct TutorialActionSetTargetArea {
    Rectangle bounds;
    bool showArrowOffscreen = true;

    Routine Run(GameManager& hub) const;
};

/// Ends when the player is so near.
struct TutorialActionSetTargetPosition {
    Vector2 gridPosition;
    float radius = 1;
    bool showArrowOffscreen = true;

    Routine Run(GameManager& hub) const;
};

/// Without anything to show, the display of the tutorial goes away.
struct TutorialActionSetText {
    std::string locID;
    bool showHowToHoldDevice = false;  // to who plays by touch
    TutorialHint hint;

    Routine Run(GameManager& hub) const;
};

struct TutorialActionSetUIVisibility {
    TutorialUIVisibility visibleMask = TutorialUIVisibility::All;

    Routine Run(GameManager& hub) const;
};

/// Ends when no dialog is open any more.
struct TutorialActionShowDialog {
    const Template* content = nullptr;

    Routine Run(GameManager& hub) const;
};

struct TutorialActionSpawnDroppedItem {
    AbilityType itemType = AbilityType::UNINITIALIZED;
    Vector2 gridPosition;

    Routine Run(GameManager& hub) const;
};

struct TutorialActionSpawnEnemy {
    ObjectType enemyType = ObjectType::UNINITIALIZED;
    Vector2 gridPosition;
    float initialHealth = 0;  // as usual
    bool canAttack = true;
    bool canChase = true;
    bool showArrowOffscreen = true;

    Routine Run(GameManager& hub) const;
};

/// A key, a click or a touch.
struct TutorialActionWaitForInput {
    Routine Run(GameManager& hub) const;
};

struct TutorialActionWaitForSeconds {
    float seconds = 1;

    Routine Run(GameManager& hub) const;
};

}  // namespace zandrel
