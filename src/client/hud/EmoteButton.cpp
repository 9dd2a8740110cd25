/*
 * Fits the picture of an emote into an icon that already has a size. Add measures the icon once,
 * so it must have its size by then. Initialize multiplies that measure by the share that
 * CosmeticPicture gives back, so each new emote starts from the usual size and not from the last
 * one's.
 */
#include "client/hud/EmoteButton.h"

#include "ConfigData.pb.h"

#include "client/objects/PictureName.h"
#include "client/ui/CosmeticPicture.h"
#include "core/LoggerBase.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

EmoteButton& EmoteButton::Add(SceneObject& icon) {
    icon.Add<CosmeticPicture>();
    auto& button = icon.Add<EmoteButton>();
    button.usualSize = icon.Rect().Size();
    return button;
}

void EmoteButton::Initialize(MetaID newEmoteMetaID) {
    const bool isNone = newEmoteMetaID == MetaID::UNINITIALIZED;
    // UNINITIALIZED goes on even when nothing has changed: the field starts with it, and the first
    // call must still hide the icon.
    if (emoteMetaID == newEmoteMetaID && !isNone) return;
    object.SetActive(!isNone);
    const auto* entry = Shared().configurationManager->FindConfigData(newEmoteMetaID);
    if (!isNone && (!entry || !entry->has_emotedata())) {
        return Log().Error("Emote button given meta if with no EmoteData, metaId: {0}",
                           static_cast<int>(newEmoteMetaID));
    }
    emoteMetaID = newEmoteMetaID;
    if (isNone) return;
    const SpritePtr usual = scene.sprites.Find(EmotePicture(emoteMetaID));
    object.Rect().SetSize(usualSize * object.Get<CosmeticPicture>().Show(*entry, usual));
}

}  // namespace zandrel
