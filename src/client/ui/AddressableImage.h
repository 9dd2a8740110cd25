#pragma once

#include "client/ui/AddressableContent.h"
#include "engine/draw/Sprite.h"

namespace zandrel {

class Image;

/// Gives the `Image` on its object a picture by its address: `image.SetSpriteAddress("News/Summer")`. What it shows
/// meanwhile, and when there is no such picture, is up to the caller, or else the one of that name which came with the
/// game.
class AddressableImage final : public AddressableContent<Sprite> {
public:
    AddressableImage();

    struct Otherwise {
        std::string fallbackAddress;
        SpritePtr fallbackSprite;
        /// Nothing is seen while it comes, nor when that fails.
        bool hideUntilCompleted = false;
        /// When no list names the address.
        std::function<void()> doesntExist;
    };
    void SetSpriteAddress(const std::string& address) { SetSpriteAddress(address, Otherwise()); }
    void SetSpriteAddress(const std::string& address, Otherwise otherwise);
    /// For a picture that only a host can have: the object is hidden while no list names the address. Else `found` is
    /// called, such as to hide what is otherwise in its place.
    void ShowIfThere(const std::string& address, std::function<void()> found = {});
    /// One for that, as large as `parent`.
    static AddressableImage& AddTo(SceneObject& parent);
    /// No picture at all.
    void ClearAsset();

private:
    void OnLoading() override;
    void Take(const SpritePtr& loaded);
    void OnMissing();
    void OnFailed();

    Image& image;
    SpritePtr defaultSprite;
    std::string wanted;
    Otherwise instead;
};

}  // namespace zandrel
