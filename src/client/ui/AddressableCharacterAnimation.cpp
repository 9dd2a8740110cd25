#include "client/ui/AddressableCharacterAnimation.h"

#include "client/app/GameManager.h"
#include "client/app/PerformanceManager.h"
#include "client/ui/ItemPictures.h"
#include "engine/animation/Animator.h"
#include "engine/figures/FigureImage.h"
#include "engine/figures/FigureMoves.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

void AddressableCharacterAnimation::OnCreated() {
    figure = object.Find<FigureImage>();
    if (!figure) figure = &object.Add<FigureImage>();
    animator = &object.Add<Animator>(FigureMoves(Fighting::SLASH));
    features = gameManager.performanceManager->LobbyFeatureChangedEvent().Subscribe([this] { MoveOrStand(); });
    MoveOrStand();
}

void AddressableCharacterAnimation::Show(ObjectType character, int skinId) {
    if (character == ObjectType::UNINITIALIZED) return;
    figure->SetDrawing(GuardianDrawing(scene.sprites, character, skinId));
}

void AddressableCharacterAnimation::SetAnimationPaused(bool paused) {
    isPaused = paused;
    MoveOrStand();
}

void AddressableCharacterAnimation::MoveOrStand() {
    const bool moves =
        !isPaused && gameManager.performanceManager->IsLobbyFeatureEnabled(LobbyFeature::GUARDIAN_ANIMATIONS);
    animator->speed = moves ? 1 : 0;
}

}  // namespace zandrel
