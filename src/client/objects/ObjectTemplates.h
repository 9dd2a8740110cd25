#pragma once

#include <string>

#include "schema/Types.h"

namespace zandrel {

class SceneObject;
enum class Fighting;

/// What the templates of a match's objects consist of. There are four patterns; everything else that tells one kind
/// from another is its picture and, for what stands, its behaviour. A name without a picture shows nothing.
namespace object_templates {

/// A guardian or a creature.
void BuildMoving(SceneObject& object, ObjectType type, const std::string& picture, bool isPlayer, Fighting fighting);
/// What stands or lies in the world. The caller adds its behaviour.
void BuildStanding(SceneObject& object, ObjectType type, const std::string& picture);
/// A ring around the foot of a building, in the colour of whoever it belongs to.
void AddOwnersRing(SceneObject& building);
/// Water and the like, which is in the way. There is much of it, and the ground shows it.
void BuildGround(SceneObject& object);
void BuildProjectile(SceneObject& object, const std::string& picture);

}  // namespace object_templates

}  // namespace zandrel
