#pragma once

#include <memory>
#include <string>

#include "client/app/ClientManager.h"
#include "core/Ref.h"
#include "core/Signal.h"
#include "schema/Types.h"

namespace zandrel {

class Animator;
class FigureImage;
class GuardianRenderTextureHelper;
class RawImage;
class Texture;

/// A guardian on a screen of the lobby, who stands still when the player has switched such movements off.
class AddressableCharacterAnimation final : public ClientManagerBehaviour {
public:
    /// With a size in pixels, for one of many: who moves is filmed, and only one of them does at a time.
    explicit AddressableCharacterAnimation(int ownRenderTextureSize = 0) : renderTextureSize(ownRenderTextureSize) {}

    void Show(ObjectType character, int skinId);
    void SetAnimationPaused(bool paused);
    bool IsPlaying() const { return !isPaused && IsActive(); }

    // For whoever films it.

    void SetTexture(std::shared_ptr<const Texture> texture) const;
    /// Instead of the still picture.
    void ShowMoving(bool moving) const;

    void OnCreated() override;
    void OnEnabled() override;
    void OnLateFrame() override;
    void OnDisabled() override;

private:
    void MoveOrStand();
    void TryLoadHiResAnimation();
    void ReleaseHelper();

    int renderTextureSize;
    FigureImage* staticImage = nullptr;
    RawImage* rawImage = nullptr;  // of what was filmed; none for who moves by itself
    Animator* animator = nullptr;  // of who moves by itself
    Ref<GuardianRenderTextureHelper> helper;
    std::string drawing;
    std::string address;  // at the helper
    bool isPaused = false;
    Subscription features;
};

}  // namespace zandrel
