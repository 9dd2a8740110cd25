#include "client/hud/EmoteButton.h"

#include "ConfigData.pb.h"

#include "client/objects/PictureName.h"
#include "client/ui/AddressableAnimation.h"
#include "client/ui/AddressableImage.h"
#include "core/LoggerBase.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

EmoteButton& EmoteButton::Add(SceneObject& icon) {
    icon.Add<AddressableImage>();
    icon.Add<Animator>();
    icon.Add<AddressableAnimation>();
    auto& button = icon.Add<EmoteButton>();
    button.usualSize = icon.Rect().Size();
    return button;
}

void EmoteButton::OnCreated() {
    isCreated = true;
    if (emoteMetaID != MetaID::UNINITIALIZED) Show();
}

void EmoteButton::Initialize(MetaID newEmoteMetaID) {
    if (emoteMetaID == newEmoteMetaID) return;
    const auto* entry = Shared().configurationManager->FindConfigData(newEmoteMetaID);
    if (!entry || !entry->has_emotedata()) {
        return Log().Error("Emote button given meta if with no EmoteData, metaId: {0}",
                           static_cast<int>(newEmoteMetaID));
    }
    emoteMetaID = newEmoteMetaID;
    if (isCreated) Show();  // in a hidden place it waits until it is seen
}

void EmoteButton::Show() {
    const auto& emote = Shared().configurationManager->GetConfigData(emoteMetaID).emotedata();
    auto& animation = object.Get<AddressableAnimation>();
    animation.ClearAsset();
    object.Get<AddressableImage>().SetSpriteAddress(emote.spriteaddress(),
                                                    {.fallbackSprite = scene.sprites.Find(EmotePicture(emoteMetaID))});
    if (!emote.animoverrideaddress().empty()) animation.SetAnimatorController(emote.animoverrideaddress());
    const auto share = [](float multiplier) { return multiplier == 0 ? 1 : multiplier; };
    object.Rect().SetSize(usualSize * Vector2{share(emote.widthmultiplier()), share(emote.heightmultiplier())});
}

}  // namespace zandrel
