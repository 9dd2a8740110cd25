/*
 * Films moving guardians into textures that the views on screen share, one guardian at a time.
 * Setup ties a view to the entry of its address, which holds the texture, the loaded figure and
 * the views. Once the figure is loaded, RefreshCurrent picks who is filmed, and it runs again
 * whenever a view comes, goes, pauses or plays. Release drops a view, and an entry without views
 * gives its texture back to a pool a frame later. The functions at the end find or make the helper
 * for a size and provide the figures.
 */
#include "client/ui/GuardianRenderTextureHelper.h"

#include <algorithm>
#include <utility>

#include "ConfigData.pb.h"
#include "Configuration.pb.h"

#include "client/app/AssetLoader.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/ui/AddressableCharacterAnimation.h"
#include "client/ui/ItemPictures.h"
#include "core/Format.h"
#include "engine/animation/Animator.h"
#include "engine/content/Content.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/Texture.h"
#include "engine/figures/Figure.h"
#include "engine/figures/FigureMoves.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

const Template GuardianRenderTextureHelper::LOOK{
    "GuardianRenderTextureHelper", [](SceneObject& helper) { helper.Add<GuardianRenderTextureHelper>(); }};

GuardianRenderTextureHelper::GuardianRenderTextureHelper() : guardianCamera(object.Child("Camera").Add<Camera>()) {
    // Half the height, since the camera measures from its middle; set at the centre of AREA, it
    // sees exactly that height.
    guardianCamera.halfHeight = AREA.height / 2;
    guardianCamera.transform.SetLocalPosition(AREA.Centre());
    // It stays off until RefreshCurrent has somebody to film and a texture to film into.
    guardianCamera.object.SetActive(false);
}

void GuardianRenderTextureHelper::Initialize(int renderTextureSize) {
    size = renderTextureSize;
    // Textures in the pool have the former size and must not be handed out for the new one.
    renderTexturePool.clear();
}

std::shared_ptr<Texture> GuardianRenderTextureHelper::GetRenderTexture() {
    if (renderTexturePool.empty()) {
        ++rtCount;
        return Texture::MakeTarget(size, size);
    }
    // A used texture may still hold the picture of its last guardian until the camera draws into
    // it again.
    std::shared_ptr<Texture> texture = std::move(renderTexturePool.back());
    renderTexturePool.pop_back();
    return texture;
}

// --- Who is shown ----------------------------------------------------------------------------------------------------

void GuardianRenderTextureHelper::Setup(const std::string& address, Vector2 offset,
                                        AddressableCharacterAnimation& characterAnimation) {
    const auto* known = addressableInfoMap.Find(address);
    if (!known) {
        auto made = std::make_unique<AddressableInfo>();
        made->offset = offset;
        made->renderTexture = GetRenderTexture();
        known = &addressableInfoMap.Set(address, std::move(made));
    }
    // Entries are held by pointer, so this reference, and current too, stay good while other
    // addresses come and go in the map.
    AddressableInfo& info = **known;
    auto& views = info.characterAnimations;
    // A view that is set up twice is listed once, so a single Release is enough to remove it.
    if (std::ranges::find(views, &characterAnimation) == views.end()) views.push_back(&characterAnimation);
    characterAnimation.SetTexture(info.renderTexture);
    // Told here, because RefreshCurrent returns early while the filmed guardian goes on playing
    // and would pass over a newcomer.
    if (info.guardianInstance && &info == current) characterAnimation.ShowMoving(true);
    // A release begun when the last view left is called off, now that there is a view again.
    info.delayReleaseCR.Stop();
    if (info.guardianInstance) return RefreshCurrent();
    // The figure is on its way already, and PlaceGuardian will refresh when it arrives.
    if (info.handle.Valid()) return;
    // The address is copied into the callback, which may run after the caller's string is gone.
    gameManager.assetLoader.CallAfterAddressablesInit(WhileOpen([this, address] { LoadAddressableAsset(address); }));
}

void GuardianRenderTextureHelper::LoadAddressableAsset(const std::string& address) {
    const auto* known = addressableInfoMap.Find(address);
    // Looked up afresh, since the entry may have been released while the call was waiting.
    if (!known || gameManager.assetLoader.BundlesVersion() < FIRST_BUNDLES_VERSION) return;
    AddressableInfo& info = **known;
    // Several views may have asked before the first call came through; only the first one loads.
    // If the content doesn't know the address, the handle stays empty and a later Setup tries
    // again.
    if (info.handle.Valid() || !gameManager.services.content.Has(address)) return;
    info.handle = gameManager.services.content.Load<Template>(address);
    info.handle.OnDone([this, &info] {
        if (info.handle.Succeeded()) PlaceGuardian(info);
    });
}

void GuardianRenderTextureHelper::PlaceGuardian(AddressableInfo& info) {
    info.guardianInstance = &object.Child(*info.handle.Result());
    info.guardianInstance->transform.SetLocalPosition(info.offset);
    // Hidden at first: only the guardian that is being filmed is active, so no two stand before
    // the camera together.
    info.guardianInstance->SetActive(false);
    RefreshCurrent();
}

void GuardianRenderTextureHelper::Release(const std::string& address,
                                          const AddressableCharacterAnimation& characterAnimation) {
    const auto* known = addressableInfoMap.Find(address);
    // A view that was not listed changes nothing, so releasing twice does no harm.
    if (!known || std::erase((*known)->characterAnimations, &characterAnimation) == 0) return;
    if ((*known)->characterAnimations.empty() && IsActive()) Start(DelayRelease(address), (*known)->delayReleaseCR);
    // If the last playing view of the filmed guardian went, the camera moves on at once. It also
    // means that current no longer points to an entry without views when DelayRelease erases it.
    RefreshCurrent();
}

/// A screen that is put together anew in one frame keeps everybody.
Routine GuardianRenderTextureHelper::DelayRelease(std::string address) {
    co_await NextUpdate();
    const auto* known = addressableInfoMap.Find(address);
    // Views may have come back during the wait, and then the entry stays.
    if (!known || !(*known)->characterAnimations.empty()) co_return;
    AddressableInfo& info = **known;
    // The texture is saved for the next address before the entry that owns it is erased.
    renderTexturePool.push_back(std::move(info.renderTexture));
    if (info.guardianInstance) info.guardianInstance->Destroy();
    addressableInfoMap.Erase(address);
}

// --- Who moves -------------------------------------------------------------------------------------------------------

bool GuardianRenderTextureHelper::IsActiveAndPlaying(const AddressableInfo& info) {
    // Without views this is false, so a figure that nobody shows is never filmed.
    return info.guardianInstance && std::ranges::any_of(info.characterAnimations, [](const auto* characterAnimation) {
               return characterAnimation->IsPlaying();
           });
}

void GuardianRenderTextureHelper::OnPausedOrEnabledChange(const std::string& address) {
    const auto* known = addressableInfoMap.Find(address);
    // Others can neither lose the camera nor claim it, so their changes are passed over.
    if (known && (known->get() == current || IsActiveAndPlaying(**known))) RefreshCurrent();
}

void GuardianRenderTextureHelper::RefreshCurrent() {
    // Whoever is filmed keeps the camera while one of its views plays. If A is playing and B
    // starts, B waits until A stops.
    if (current && IsActiveAndPlaying(*current)) return;
    AddressableInfo* const previous = std::exchange(current, nullptr);
    for (const auto& [address, info] : addressableInfoMap) {
        // The first playing one in the order of the map wins; the check on current keeps later
        // ones from replacing it.
        if (!current && IsActiveAndPlaying(*info)) current = info.get();
    }
    // The previous one was not playing, so it can't have been chosen again: the two are equal only
    // when both are none.
    if (current == previous) return;
    // The old figure is hidden before the new one appears, as both stand in the same place before
    // the one camera.
    if (previous) Rest(*previous);
    guardianCamera.object.SetActive(current != nullptr);
    if (!current) return;
    current->guardianInstance->SetActive(true);
    current->movesSince = scene.time.now;
    guardianCamera.target = current->renderTexture;
    for (AddressableCharacterAnimation* characterAnimation : current->characterAnimations)
        characterAnimation->ShowMoving(true);
}

/// Who was not filmed in between has no last picture to keep.
void GuardianRenderTextureHelper::Rest(AddressableInfo& info) {
    info.guardianInstance->SetActive(false);
    // An earlier start means that at least one frame may have been drawn, and its last picture
    // stays as a still. The same time means that it came and went within one frame, so its views
    // turn back from the moving picture.
    if (info.movesSince < scene.time.now) return;
    for (AddressableCharacterAnimation* characterAnimation : info.characterAnimations)
        characterAnimation->ShowMoving(false);
}

// --- Where they are found --------------------------------------------------------------------------------------------

GuardianRenderTextureHelper& GetGuardianRenderTextureHelper(GameManager& hub, int renderTextureSize) {
    constexpr int LARGE = 1024;
    const bool isLarge = renderTextureSize >= LARGE;
    for (auto* helper : hub.object.FindAllBelow<GuardianRenderTextureHelper>()) {
        // There are two kinds only, large and not large. After a call for 512, a call for 256 gets
        // that same helper with its textures of 512.
        if (helper->object.name.ends_with("_1024px") == isLarge) return *helper;
    }
    SceneObject& made = hub.object.Child(GuardianRenderTextureHelper::LOOK);
    // The search above knows the large helper by this ending, so a size of 2048 is also named
    // "_1024px", though its textures are made with 2048.
    made.name += Format("_{0}px", isLarge ? LARGE : renderTextureSize);
    // Far from everything that other cameras see.
    const float away = isLarge ? -1000 : -5000;
    // The two kinds stand apart from each other as well, so that neither camera sees the other's
    // guardian.
    made.transform.SetPosition({away, away});
    auto& helper = made.Get<GuardianRenderTextureHelper>();
    helper.Initialize(renderTextureSize);
    return helper;
}

// Setup needs this very address to find what ProvideMovingGuardians has provided for a drawing.
std::string AddressOfMovingGuardian(const std::string& drawing) {
    return drawing + "/moving";
}

void ProvideMovingGuardians(GameManager& hub) {
    const ConfigurationManager& configuration = *hub.sharedGameManager->configurationManager;
    for (const auto& entry : configuration.Configuration().configdatas()) {
        // Skins and characters pass; every other kind of item has no figure to move.
        if (!entry.has_characterskindata() && !configuration.IsCharacter(entry.metaid())) continue;
        const std::string drawing = LookOfItem(hub.scene.sprites, configuration, entry.metaid()).name;
        hub.services.content.Provide<Template>(AddressOfMovingGuardian(drawing),
                                               std::make_shared<Template>("Guardian", [drawing](SceneObject& guardian) {
                                                   // The drawing is captured by value, because the
                                                   // template is used long after this loop's string is
                                                   // gone.
                                                   guardian.Add<Figure>(drawing);
                                                   guardian.Add<Animator>(FigureMoves(Fighting::SLASH));
                                               }));
    }
}

}  // namespace zandrel
