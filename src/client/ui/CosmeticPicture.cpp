/*
 * Shows the picture or animation of a mark or an emote on one object; the constructor adds the
 * components that Show later looks up.
 */
#include "client/ui/CosmeticPicture.h"

#include "ConfigData.pb.h"

#include "client/ui/AddressableAnimation.h"
#include "client/ui/AddressableImage.h"

namespace zandrel {

namespace {

// Refers to strings inside the item and must not outlive it.
struct Addresses {
    const std::string& picture;
    const std::string& animation;  // instead of it
};

Addresses AddressesOf(const ::ConfigData::ConfigData& item) {
    const auto& mark = item.markdata();
    const auto& emote = item.emotedata();
    // Without either kind of data the protobuf getters give empty strings, and HasAddress is
    // false.
    return item.has_markdata() ? Addresses{mark.spriteaddress(), mark.animoverrideaddress()}
                               : Addresses{emote.spriteaddress(), emote.animoverrideaddress()};
}

}  // namespace

CosmeticPicture::CosmeticPicture() {
    object.Add<AddressableImage>();
    object.Add<Animator>();
    object.Add<AddressableAnimation>();
}

bool CosmeticPicture::HasAddress(const ::ConfigData::ConfigData& item) {
    const Addresses addresses = AddressesOf(item);
    return !addresses.picture.empty() || !addresses.animation.empty();
}

Vector2 CosmeticPicture::Show(const ::ConfigData::ConfigData& item, const SpritePtr& usual) const {
    const Addresses addresses = AddressesOf(item);
    auto& animation = object.Get<AddressableAnimation>();
    // Otherwise the animation of the last item could stay on one that has none.
    animation.ClearAsset();
    object.Get<AddressableImage>().SetSpriteAddress(addresses.picture, {.fallbackSprite = usual});
    if (!addresses.animation.empty()) animation.SetAnimatorController(addresses.animation);
    // 0 counts as not set: multipliers of 0 and 1.5 give {1, 1.5}.
    const auto share = [](float multiplier) { return multiplier == 0 ? 1 : multiplier; };
    return {share(item.emotedata().widthmultiplier()), share(item.emotedata().heightmultiplier())};
}

}  // namespace zandrel
