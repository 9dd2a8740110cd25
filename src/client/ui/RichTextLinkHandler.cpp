/*
 * Passes the address of a clicked link to the device; the text must be on the object before this
 * is created.
 */
#include "client/ui/RichTextLinkHandler.h"

#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "engine/platform/Device.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Text.h"

namespace zandrel {

void RichTextLinkHandler::OnCreated() {
    object.Get<Text>().LinkClicked.Add(
        [this](const std::string& address) { gameManager.services.device.OpenWebAddress(address); });
}

}  // namespace zandrel
