/*
 * Builds the body and the numbers of one object from its definition, and takes the body out of the
 * physics world at the end. The constructor fills statistics and abilities by level and leaves the
 * body to AddBody. Questions about the owner and the categories look at bodies at the time of
 * asking, so their answers can change while the object lives.
 */
#include "SideObject.h"

#include "ObjectData.pb.h"

#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"
#include "rules/physics/KessamarManager.h"
#include "rules/players/SharedPlayerComponent.h"

namespace zandrel {

// The initializers read the parameter, as the member shared is declared last and is not yet set
// while they run.
SideObject::SideObject(SharedGameManager& sharedGameManager, const CreateObjectEvent& event)
    : creation(event),
      ownerID(event.ownerID),
      teamID(event.teamID),
      numbers(std::make_unique<SharedAbilityHandler>(sharedGameManager)),
      sharedPlayer(sharedGameManager.gameData->IsPlayerType(event.objectType)
                       ? std::make_unique<SharedPlayerComponent>(sharedGameManager, nullptr, false)
                       : nullptr),
      shared(sharedGameManager) {
    const GameData& data = *shared.gameData;
    const ObjectType type = creation.objectType;
    numbers->owner = this;
    numbers->objectType = type;
    if (data.UsesStatistics(type)) numbers->ResetStartStatistics(type, event.metaLevel);
    if (data.UsesAbilities(type)) numbers->ResetStartAbilities(type, event.metaLevel);
    AddBody();
}

SideObject::~SideObject() {
    shared.kessamarManager->RemoveBody(body.Get());
}

void SideObject::AddBody() {
    const ObjectType type = creation.objectType;
    const KessVec2 position{creation.xStartPosition, creation.yStartPosition};
    KessamarManager& physics = *shared.kessamarManager;
    for (const auto& component : shared.configurationManager->GetObjectData(type).components()) {
        if (!component.has_physicscomponent()) continue;
        const auto& shape = component.physicscomponent();
        if (shape.has_roundbody()) {
            const auto& round = shape.roundbody();
            body = physics.AddDynamicCircleToWorld(position, 0, *this, round.radius(), round.maxspeed(), {});
            // Only round bodies get this filter, and only if the world gave one.
            if (body) body->collisionFilter = KessBodyFilter::Bind<&KessamarManager::DefaultObjectMoveFilter>(physics);
        } else if (shape.has_bulletbody()) {
            const auto& bullet = shape.bulletbody();
            body = physics.AddBulletToWorld(position, bullet.radius(), bullet.maxspeed(), 0, *this);
        } else if (shape.has_dynamicsquaretrigger() || shared.ShouldSquareObjectHavePassthroughBody(type)) {
            body = physics.AddDynamicSquareTriggerToWorld(position, 0, *this);
        } else {
            // Also takes shapes without a case of their own: a main tower's rectangleBody of 2 by
            // 2 becomes a square like that of a wall.
            body = physics.AddStaticSquareToWorld(position, 0, *this);
        }
    }
    // A definition without a physics component leaves the body null, and Has then answers false
    // for every category.
    if (body) body->SetQueryFilterBits(shared.gameData->GetFilterBits(type));
}

// The owner is found through its body, so an owner without one counts as none, and both getters
// below give -1.
const IKessamarPhysicsComponent* SideObject::Owner() const {
    const KessBody* owner = shared.kessamarManager->GetBodyByServerID(ownerID);
    return owner ? owner->userData : nullptr;
}

int SideObject::GetOwnerTeamID() const {
    return Owner() ? Owner()->GetTeamID() : -1;
}

int SideObject::GetOwnerServerID() const {
    return Owner() ? ownerID : -1;
}

PlayerState SideObject::GetPlayerState() const {
    return sharedPlayer ? sharedPlayer->playerState : PlayerState::UNINITIALIZED;
}

bool SideObject::Has(std::uint16_t categories) const {
    return body && (body->QueryFilterBits() & categories) != 0;
}

}  // namespace zandrel
