/*
 * Checks that pictures loaded by address end up on the right Image, with the right substitute when
 * there is nothing at the address. Sprites are told apart by name alone. Loading takes some time,
 * so the tests set an address or an item, run the client for 0.2 seconds and then look at the
 * image; checks made without running see the state in between.
 */
#include <gtest/gtest.h>

#include "Configuration.pb.h"

#include "client/TestClient.h"
#include "client/account/MobileStoreImageLocalization.h"
#include "client/app/LumoLocalization.h"
#include "client/ui/AddressableImage.h"
#include "client/ui/MetaIDItem.h"
#include "client/ui/MetaIDWidgets.h"
#include "client/ui/UIManager.h"
#include "engine/ui/Image.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {
namespace {

SpritePtr Picture(const char* name) {
    auto sprite = std::make_shared<Sprite>();
    sprite->name = name;
    return sprite;
}

TEST(AddressableImageTest, ShowsWhatWasAskedForLastOrWhatStandsInForIt) {
    TestClient client;
    for (const char* address : {"News/Summer", "News/Winter"})
        client.content.Provide<Sprite>(address, Picture(address));
    SceneObject& object = client.hub->uiManager->Layer(ScreenLayer::PANELS).Child("News");
    auto& image = object.Add<Image>(Picture("usual"));
    auto& shown = object.Add<AddressableImage>();
    // Lets the loading finish before it reads the name. Reading image.sprite directly shows what
    // is there before any time has passed.
    const auto name = [&] {
        client.Run(0.2);
        return image.sprite->name;
    };

    shown.SetSpriteAddress("News/Summer");
    EXPECT_EQ(image.sprite->name, "usual");
    // Asked for while the summer picture is still on its way, which must not replace this one when
    // it arrives.
    shown.SetSpriteAddress("News/Winter");
    EXPECT_EQ(name(), "News/Winter");

    int numMissing = 0;
    const auto count = [&] { ++numMissing; };
    // Nothing is provided for spring, so the fallback is loaded from its own address. The count
    // shows that the missing picture is reported even though a substitute was found.
    shown.SetSpriteAddress("News/Spring", {.fallbackAddress = "News/Summer", .doesntExist = count});
    EXPECT_EQ(name(), "News/Summer");
    shown.SetSpriteAddress("News/Spring", {.fallbackSprite = Picture("instead"), .doesntExist = count});
    EXPECT_EQ(name(), "instead");
    EXPECT_EQ(numMissing, 2);
    shown.SetSpriteAddress("News/Spring", {.hideUntilCompleted = true});
    client.Run(0.2);
    // An image hidden until completion must also come back when the loading fails, or it would
    // stay invisible.
    EXPECT_TRUE(image.IsEnabled()) << "nothing will come in its place";
    shown.SetSpriteAddress("News/Winter", {.hideUntilCompleted = true});
    // Has to stand before name(), which lets the time pass that ends the hiding.
    EXPECT_FALSE(image.IsEnabled());
    EXPECT_EQ(name(), "News/Winter");
    EXPECT_TRUE(image.IsEnabled());
}

TEST(CosmeticPictureTest, AHostsOwnPictureOfAnEmoteIsSeenWhereverTheEmoteIs) {
    TestClient client;
    client.content.Provide<Sprite>("Emotes/Cool", Picture("of the host"));
    // The configuration is handed out as const, so the cast is what allows an entry to be altered
    // in place. This happens before the item and its image are added, which then find the altered
    // entry from the start.
    auto& rules = const_cast<::Configuration::Configuration&>(
        client.hub->sharedGameManager->configurationManager->Configuration());
    for (auto& entry : *rules.mutable_configdatas()) {
        if (entry.metaid() != MetaID::EMOTE_DEFAULT_COOL) continue;
        entry.mutable_emotedata()->set_spriteaddress("Emotes/Cool");
        entry.mutable_emotedata()->set_widthmultiplier(0.5F);
    }
    SceneObject& place = client.hub->uiManager->Layer(ScreenLayer::PANELS).Child("Card");
    auto& item = place.Add<MetaIDItem>(MetaID::EMOTE_DEFAULT_COOL);
    place.Add<MetaIDImage>();
    client.Run(0.2);
    const auto& image = *place.FindBelow<Image>();
    EXPECT_EQ(image.sprite->name, "of the host");
    // The multiplier of 0.5 narrows the width and leaves the height at 1.
    EXPECT_EQ(image.transform.LocalScale(), Vector2(0.5F, 1));
    item.Set(MetaID::EMOTE_DEFAULT_LAUGH);
    client.Run(0.2);
    EXPECT_NE(image.sprite->name, "of the host");
    // The next item has no such entry, so the narrower width of the previous one must not stay
    // behind.
    EXPECT_EQ(image.transform.LocalScale(), Vector2(1, 1));
}

/// Both badges are those of the player's language, or else the usual ones.
TEST(MobileStoreImageTest, SpeaksThePlayersLanguageWhereItCan) {
    TestClient client;
    client.scene.System<LumoLocalization>().SetCurrentLanguage("German");
    // There is no picture at Apple/English, so a wrong choice of language could not show the
    // expected name by chance. The badges for Play below have no German entry and must fall back
    // to English.
    for (const char* address : {"Apple/German", "Play/English"})
        client.content.Provide<Sprite>(address, Picture(address));
    SceneObject& panel = client.hub->uiManager->Layer(ScreenLayer::PANELS).Child("Stores");
    const auto addImage = [&panel](const char* name) -> Image& {
        // Starts with a picture of another name, so that an image left untouched is noticed.
        return panel.Child(name).Add<Image>(Picture("none"));
    };
    Image& apple = addImage("Apple");
    Image& play = addImage("Play");
    panel.Add<MobileStoreImageLocalization>(
        apple.object.Add<AddressableImage>(),
        MobileStoreImageLocalization::Badges{{"English", "Apple/English"}, {"German", "Apple/German"}},
        play.object.Add<AddressableImage>(), MobileStoreImageLocalization::Badges{{"English", "Play/English"}});
    client.Run(0.2);
    EXPECT_EQ(apple.sprite->name, "Apple/German");
    EXPECT_EQ(play.sprite->name, "Play/English");
}

}  // namespace
}  // namespace zandrel
