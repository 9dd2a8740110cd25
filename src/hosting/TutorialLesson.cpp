/*
 * Fills a match with one bot and four fixed enemies, then tells when those enemies are gone. The
 * constructor keeps ids instead of object pointers, and IsOver looks each id up in the match
 * again, so the match must outlive the lesson.
 */
#include "hosting/TutorialLesson.h"

#include <algorithm>

#include "rules/match/SharedGameManager.h"
#include "simulation/bots/ServerAIPlayerManager.h"
#include "simulation/runtime/ServerObjectManager.h"
#include "simulation/runtime/ZandrelManager.h"
#include "simulation/runtime/ZandrelObject.h"

namespace zandrel {

namespace {

struct Enemy {
    ObjectType type;
    KessVec2 place;
};

/// In the yard, and in the arena behind it.
constexpr Enemy ENEMIES[] = {{ObjectType::RAT, {-7, 2}},
                             {ObjectType::PIKEMAN, {-7, -2}},
                             {ObjectType::PIKEMAN, {16, 3}},
                             {ObjectType::FIRE_ELEMENTAL, {18, -3}}};

}  // namespace

TutorialLesson::TutorialLesson(ZandrelManager& tutorialMatch) : match(tutorialMatch) {
    match.aiPlayerManager->CreateServerAIPlayers(1, 1, "", false);
    for (const Enemy& enemy : ENEMIES) {
        const ZandrelObject* created =
            match.objectManager->CreateObject(enemy.type, 0, SharedGameManager::SOLA_TEAM_ID, enemy.place, 1);
        // An enemy that was not created is not waited for; with no ids at all, IsOver is true at
        // once.
        if (created) enemies.push_back(created->serverObjectID);
    }
}

bool TutorialLesson::IsOver() const {
    return std::none_of(enemies.begin(), enemies.end(),
                        [&](std::uint16_t id) { return match.GetServerObject(id) != nullptr; });
}

}  // namespace zandrel
