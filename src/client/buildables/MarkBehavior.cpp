/*
 * Gives a mark its picture once its statistics are known, then removes it after a fixed time.
 * OnCreated only registers for the end of spawning; InitializeMarkSprite does the rest and starts
 * the timer.
 */
#include "client/buildables/MarkBehavior.h"

#include "ConfigData.pb.h"

#include "client/app/GameManager.h"
#include "client/objects/ClientObjectManager.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/PictureName.h"
#include "client/ui/AddressableSpriteRenderer.h"
#include "core/LoggerBase.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

void MarkBehavior::OnCreated() {
    object.Add<AddressableSpriteRenderer>();
    clientObjectNetworkHandler = object.Find<ClientObjectNetworkHandler>();
    // The mark's ID is itself a statistic, so the picture has to wait until spawning has filled it
    // in.
    clientObjectNetworkHandler->SpawnInitCompleted.Add([this] { InitializeMarkSprite(); });
}

void MarkBehavior::InitializeMarkSprite() {
    const auto mark = static_cast<MetaID>(clientObjectNetworkHandler->GetStatistic(StatisticType::MARK_ID));
    const bool isMark = Shared().configurationManager->IsMark(mark);
    if (!isMark) {
        // An unknown ID is logged but does not stop the work: the mark gets the general picture
        // and still expires.
        Log().Error("Expected mark data but got none, metaID: {0}", NameOf(mark));
    }
    const std::string picture = "items/" + PictureName(mark);
    // The item's own picture needs both a valid mark and an entry in the sprite index; if either
    // is lacking, objects/mark stands in.
    const std::string shown = isMark && scene.sprites.Has(picture) ? picture : "objects/mark";
    object.Get<SpriteRenderer>().sprite = scene.sprites.Find(shown);
    const std::string& address = Shared().configurationManager->GetConfigData(mark).markdata().spriteaddress();
    object.Get<AddressableSpriteRenderer>().SetSpriteAddress(address);
    Start(DieAfterTime());
}

Routine MarkBehavior::DieAfterTime() {
    // Counted from the end of spawning, and the removal waits for no word from the server.
    co_await Seconds(MARK_DURATION_SECONDS);
    gameManager.objectManager->RemoveNonPlayerObject(clientObjectNetworkHandler->serverObjectID);
}

}  // namespace zandrel
