/*
 * Puts a sprite on the object's Image by address, with something else in its place until it comes
 * or when it fails. SetSpriteAddress notes the request in `wanted` and `instead`, and Load answers
 * through Take, or through OnMissing, which may load a second address.
 */
#include "client/ui/AddressableImage.h"

#include <utility>

#include "engine/draw/SpriteIndex.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"

namespace zandrel {

// The Image must already be on the object, and the sprite it has now is the default from here on.
AddressableImage::AddressableImage() : image(object.Get<Image>()), defaultSprite(image.sprite) {}

void AddressableImage::SetSpriteAddress(const std::string& address, Otherwise otherwise) {
    wanted = address;
    instead = std::move(otherwise);
    image.sprite = instead.fallbackSprite ? instead.fallbackSprite : defaultSprite;
    // An earlier request with `hideUntilCompleted` may have left the image switched off.
    image.SetEnabled(true);
    Load(
        address, [this](const SpritePtr& loaded) { Take(loaded); }, [this] { OnMissing(); });
}

// Hiding waits until a list is known to name the address, so one that is missing leaves the
// substitute in sight.
void AddressableImage::OnLoading() {
    if (instead.hideUntilCompleted) image.SetEnabled(false);
}

void AddressableImage::ClearAsset() {
    Release();
    image.sprite = nullptr;
}

void AddressableImage::Take(const SpritePtr& loaded) {
    if (!loaded) return OnFailed();
    image.sprite = loaded;
    image.SetEnabled(true);
}

void AddressableImage::OnMissing() {
    const std::string other = std::exchange(instead.fallbackAddress, "");
    // A copy, since `tell` may ask for another sprite and so replace `instead`, the function in it
    // included.
    const std::function<void()> tell = instead.doesntExist;
    if (instead.fallbackSprite || other.empty()) {
        OnFailed();
    } else {
        Load(
            other, [this](const SpritePtr& loaded) { Take(loaded); }, [this] { OnFailed(); });
    }
    if (tell) tell();
}

void AddressableImage::OnFailed() {
    // Looks under the address first asked for, even when it was the fallback address that failed.
    // A fallback sprite given by the caller goes before this.
    if (!instead.fallbackSprite && scene.sprites.Has(wanted)) image.sprite = scene.sprites.Find(wanted);
}

void AddressableImage::ShowIfThere(const std::string& address, std::function<void()> found) {
    object.SetActive(false);
    gameManager.assetLoader.CallAfterAddressablesInit(WhileOpen([this, address, found = std::move(found)] {
        if (!gameManager.services.content.Has(address)) return;
        object.SetActive(true);
        SetSpriteAddress(address, {.hideUntilCompleted = true});
        if (found) found();
    }));
}

AddressableImage& AddressableImage::AddTo(SceneObject& parent) {
    SceneObject& place = parent.Child("Hosted");
    place.Rect().Stretch();
    // Has to come before the AddressableImage, whose constructor fetches the Image.
    Image& picture = place.Add<Image>();
    picture.keepsAspect = true;
    picture.catchesPointer = false;
    auto& hosted = place.Add<AddressableImage>();
    place.SetActive(false);
    return hosted;
}

}  // namespace zandrel
