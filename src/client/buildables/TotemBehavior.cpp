/*
 * Lays an effect area below the totem on creation and, once the totem is in the scene, gives that
 * area its configured radius and lets the picture breathe.
 */
#include "client/buildables/TotemBehavior.h"

#include "ObjectData.pb.h"

#include "client/buildables/EffectArea.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "engine/animation/Tweens.h"
#include "rules/configuration/ConfigurationManager.h"

namespace zandrel {

void TotemBehavior::OnCreated() {
    BuildableBehavior::OnCreated();
    area = &EffectArea::Below(object);
}

void TotemBehavior::OnAddedToScene() {
    using Definition = ::ComponentData::ComponentData;
    constexpr float SECONDS_PER_BREATH = 2;
    const Definition* totem = identity->objectData ? ConfigurationManager::GetComponentData(*identity->objectData,
                                                                                            Definition::kTotemComponent)
                                                   : nullptr;
    // Without object data or a totem component there is no radius to show, so neither the area nor
    // the breathing starts.
    if (!totem) return;
    area->Show(totem->totemcomponent().aoeradius());
    area->Pulse();
    ScaleTo(object, Vector2{1, 1.08F}, SECONDS_PER_BREATH)
        .SetEase(Ease::LINEAR)
        .SetLoops(Tween::ENDLESS, Loop::BACK_AND_FORTH);
}

}  // namespace zandrel
