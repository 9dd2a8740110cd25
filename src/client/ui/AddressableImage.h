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
    /// No picture at all.
    void ClearAsset();

    void OnCreated() override;

private:
    void OnLoading() override;
    void Take(const SpritePtr& loaded);
    void OnMissing();
    void OnFailed();

    Image* image = nullptr;
    SpritePtr defaultSprite;
    std::string wanted;
    Otherwise instead;
};

}  // namespace zandrel
