/*
 * Shows a character either as a still picture that a film covers or, without a render texture
 * size, through an animator on its own object. OnCreated settles which, and the pointer of the
 * other way stays null. Show, pausing, enabling and the lobby switch all lead to MoveOrStand,
 * which sets the animator's speed or takes or gives up the helper.
 */
#include "client/ui/AddressableCharacterAnimation.h"

#include <utility>

#include "client/app/GameManager.h"
#include "client/app/PerformanceManager.h"
#include "client/ui/GuardianRenderTextureHelper.h"
#include "client/ui/ItemPictures.h"
#include "engine/animation/Animator.h"
#include "engine/figures/FigureImage.h"
#include "engine/figures/FigureMoves.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/RawImage.h"

namespace zandrel {

void AddressableCharacterAnimation::OnCreated() {
    staticImage = object.Find<FigureImage>();
    if (!staticImage) staticImage = &object.Add<FigureImage>();
    if (renderTextureSize > 0) {
        rawImage = &object.Child("Moving").Add<RawImage>();
        rawImage->catchesPointer = false;
        rawImage->rect.SetAnchors({0.5F, 0});
        rawImage->SetEnabled(false);
    } else {
        animator = &object.Add<Animator>(FigureMoves(Fighting::SLASH));
    }
    features = gameManager.performanceManager->LobbyFeatureChangedEvent().Subscribe([this] { MoveOrStand(); });
}

void AddressableCharacterAnimation::Show(ObjectType character, int skinId) {
    if (character == ObjectType::UNINITIALIZED) return;
    std::string wanted = GuardianDrawing(scene.sprites, character, skinId);
    // Only while a helper is held is the same drawing left alone. Otherwise it is set again, and
    // filming gets another try.
    if (helper && wanted == drawing) return;
    // TryLoadHiResAnimation does nothing while a helper is held, so without this the new drawing
    // would never be asked for.
    ReleaseHelper();
    drawing = std::move(wanted);
    staticImage->SetDrawing(drawing);
    MoveOrStand();
}

void AddressableCharacterAnimation::SetAnimationPaused(bool paused) {
    isPaused = paused;
    MoveOrStand();
    // Pausing does not give up the helper. It is told only now, when IsPlaying() already answers
    // by the new state.
    if (helper) helper->OnPausedOrEnabledChange(address);
}

void AddressableCharacterAnimation::OnEnabled() {
    MoveOrStand();
}

void AddressableCharacterAnimation::OnDisabled() {
    ReleaseHelper();
}

void AddressableCharacterAnimation::MoveOrStand() {
    const bool mayMove = gameManager.performanceManager->IsLobbyFeatureEnabled(LobbyFeature::GUARDIAN_ANIMATIONS);
    if (animator) {
        animator->speed = mayMove && !isPaused ? 1 : 0;
    } else {
        mayMove ? TryLoadHiResAnimation() : ReleaseHelper();
    }
}

// --- Filmed ----------------------------------------------------------------------------------------------------------

void AddressableCharacterAnimation::TryLoadHiResAnimation() {
    // Show and the lobby switch can both call this while the object is inactive, and the switch
    // also before any drawing is known.
    if (helper || drawing.empty() || !IsActive()) return;
    helper = &GetGuardianRenderTextureHelper(gameManager, renderTextureSize);
    // Kept apart from `drawing`, so that ReleaseHelper gives back the same address that was set
    // up.
    address = AddressOfMovingGuardian(drawing);
    helper->Setup(address, {}, *this);
}

void AddressableCharacterAnimation::ReleaseHelper() {
    // Who moves by an animator has no raw image, and ShowMoving would follow a null pointer.
    if (!rawImage) return;
    // The member is emptied first, so that a call that comes back here during Release finds
    // nothing to give up twice.
    const Ref<GuardianRenderTextureHelper> left = std::exchange(helper, nullptr);
    if (left) left->Release(address, *this);
    ShowMoving(false);
}

void AddressableCharacterAnimation::SetTexture(std::shared_ptr<const Texture> texture) const {
    rawImage->texture = std::move(texture);
}

void AddressableCharacterAnimation::ShowMoving(bool moving) const {
    staticImage->SetEnabled(!moving);
    rawImage->SetEnabled(moving);
}

/// The film covers exactly what the still picture does.
void AddressableCharacterAnimation::OnLateFrame() {
    if (!rawImage || !rawImage->IsEnabled()) return;
    constexpr Rectangle AREA = GuardianRenderTextureHelper::AREA;
    const float scale = staticImage->Scale();
    rawImage->rect.SetSize(AREA.Size() * scale);
    rawImage->rect.SetAnchoredPosition(AREA.Centre() * scale);
}

}  // namespace zandrel
