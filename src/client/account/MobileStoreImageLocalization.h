#pragma once

#include <map>
#include <string>

#include "client/app/ClientManager.h"

namespace zandrel {

class AddressableImage;

/// The signs of the two app stores in the player's language. Whoever taps one comes to the game's page there, if it has
/// one (`WebPages`).
class MobileStoreImageLocalization final : public ClientManagerBehaviour {
public:
    /// The addresses of the pictures, by language.
    using Badges = std::map<std::string, std::string>;

    MobileStoreImageLocalization(AddressableImage& apple, Badges ofApple, AddressableImage& playStore,
                                 Badges ofPlayStore);

    void OnCreated() override;

    void AppleBadgeClicked() const;
    void PlayStoreBadgeClicked() const;

    std::string defaultLanguage = "English";

private:
    void Show(AddressableImage& image, const Badges& badges) const;

    AddressableImage& appleImage;
    Badges appleImages;
    AddressableImage& playStoreImage;
    Badges playStoreImages;
};

}  // namespace zandrel
