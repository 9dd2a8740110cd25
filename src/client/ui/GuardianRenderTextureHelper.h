#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "core/OrderedMap.h"
#include "core/Pending.h"
#include "engine/scene/Rectangle.h"

namespace zandrel {

class AddressableCharacterAnimation;
class Camera;
class Template;
class Texture;

/// Films guardians for pictures that move. Whoever shows the same one shares its picture, and only one of them moves at
/// a time, however many there are on a screen: the others keep what was filmed last.
class GuardianRenderTextureHelper final : public ClientManagerBehaviour {
public:
    static const Template LOOK;

    GuardianRenderTextureHelper();

    /// What its pictures show, in cells around a guardian's feet.
    static constexpr Rectangle AREA{-1, -0.3F, 2, 2};
    /// Of the content that has guardians who move.
    static constexpr int FIRST_BUNDLES_VERSION = 7;

    /// In pixels, for all of its pictures.
    void Initialize(int renderTextureSize);

    /// The guardian at this address of the content; it comes in a later frame. Until `Release`, the view is told when
    /// there is something to see.
    void Setup(const std::string& address, Vector2 offset, AddressableCharacterAnimation& characterAnimation);
    void Release(const std::string& address, const AddressableCharacterAnimation& characterAnimation);
    void OnPausedOrEnabledChange(const std::string& address);

    int NumTextures() const { return rtCount; }

private:
    struct AddressableInfo {
        Vector2 offset;
        std::shared_ptr<Texture> renderTexture;
        std::vector<AddressableCharacterAnimation*> characterAnimations;
        Pending<std::shared_ptr<const Template>> handle;
        SceneObject* guardianInstance = nullptr;  // none until it was loaded
        RoutineHandle delayReleaseCR;
        double movesSince = 0;  // scene time
    };

    std::shared_ptr<Texture> GetRenderTexture();
    void LoadAddressableAsset(const std::string& address);
    void PlaceGuardian(AddressableInfo& info);
    void RefreshCurrent();
    void Rest(AddressableInfo& info);
    static bool IsActiveAndPlaying(const AddressableInfo& info);
    Routine DelayRelease(std::string address);

    OrderedMap<std::string, std::unique_ptr<AddressableInfo>> addressableInfoMap;
    std::vector<std::shared_ptr<Texture>> renderTexturePool;
    AddressableInfo* current = nullptr;  // who moves
    Camera& guardianCamera;
    int size = 0;
    int rtCount = 0;
};

/// One for small pictures and one for those of 1024 pixels and more; each keeps the size that was asked for first.
GuardianRenderTextureHelper& GetGuardianRenderTextureHelper(GameManager& hub, int renderTextureSize);

/// Puts all guardians who move where the helpers look for them.
void ProvideMovingGuardians(GameManager& hub);
std::string AddressOfMovingGuardian(const std::string& drawing);

}  // namespace zandrel
