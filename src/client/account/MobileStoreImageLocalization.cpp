/*
 * Picks a store badge for each of two images by the current language, and opens the store pages on
 * a click. The choice is made once, in OnCreated, so a different `defaultLanguage` must be set
 * before that. Each click is logged before the page is opened.
 */
#include "client/account/MobileStoreImageLocalization.h"

#include "accounts/CustomMetricsManager.h"
#include "client/account/WebPages.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/ui/AddressableImage.h"
#include "core/LoggerBase.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"

namespace zandrel {

// The images are kept by reference and must outlive this object; the maps are its own.
MobileStoreImageLocalization::MobileStoreImageLocalization(AddressableImage& apple, Badges ofApple,
                                                           AddressableImage& playStore, Badges ofPlayStore)
    : appleImage(apple),
      appleImages(std::move(ofApple)),
      playStoreImage(playStore),
      playStoreImages(std::move(ofPlayStore)) {}

void MobileStoreImageLocalization::OnCreated() {
    Show(appleImage, appleImages);
    Show(playStoreImage, playStoreImages);
}

// Tries the current language, then `defaultLanguage`. With badges for English and German only, a
// player with French gets a warning in the log and the English badge.
void MobileStoreImageLocalization::Show(AddressableImage& image, const Badges& badges) const {
    const std::string& language = gameManager.lumoLocalization.CurrentLanguage();
    auto badge = badges.find(language);
    if (badge == badges.end()) {
        Log().Warn("Could not find language: {0} for mobile platform badge", language);
        badge = badges.find(defaultLanguage);
    }
    // With neither language in the map the image keeps the picture it has.
    if (badge == badges.end()) {
        Log().Error("default fallback language is also not present! default: {0}", defaultLanguage);
        return;
    }
    image.SetSpriteAddress(badge->second);
}

void MobileStoreImageLocalization::AppleBadgeClicked() const {
    gameManager.customMetricsManager->LogEvent("ui/ios_store_clicked");
    gameManager.services.device.OpenWebAddress(gameManager.webPages.appleStore);
}

void MobileStoreImageLocalization::PlayStoreBadgeClicked() const {
    gameManager.customMetricsManager->LogEvent("ui/google_store_clicked");
    gameManager.services.device.OpenWebAddress(gameManager.webPages.playStore);
}

}  // namespace zandrel
