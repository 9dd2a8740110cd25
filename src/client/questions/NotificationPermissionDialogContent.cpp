/*
 * Builds the dialog that asks for permission to send notifications, and logs how the player
 * answers. LOOK creates the content and connects its buttons: one closes it as a cancel, which
 * OnClose logs as a decline, while the other goes through YesPressed to the callback of whoever
 * opened it.
 */
#include "client/questions/NotificationPermissionDialogContent.h"

#include "accounts/CustomMetricsManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/ui/BasicButton.h"
#include "client/ui/DialogLooks.h"
#include "engine/scene/Template.h"
#include "engine/ui/Text.h"

namespace zandrel {

const Template NotificationPermissionDialogContent::LOOK{
    "NotificationPermission", [](SceneObject& content) {
        AddDialogColumn(content, style::FORM_WIDTH);
        auto& dialog = content.Add<NotificationPermissionDialogContent>();
        AddDialogText(content).SetText(Translate(content, "Notifications/Permissions/Message"));
        const auto buttons = AddDialogButtons(
            content, {{Translate(content, "Generic/NotNow")}, {Translate(content, "Generic/Yes"), style::MAIN_BUTTON}});
        // The true marks a cancel and must stay, since OnClose logs a decline only for that.
        buttons[0]->SetClickCallback([&dialog] { dialog.Close(true); });
        buttons[1]->SetClickCallback([&dialog] { dialog.YesPressed(); });
    }};

void NotificationPermissionDialogContent::OnCreated() {
    gameManager.customMetricsManager->LogEvent("notifications/permissions/shown");
}

void NotificationPermissionDialogContent::YesPressed() {
    gameManager.customMetricsManager->LogEvent("notifications/permissions/accept");
    // The opener sets this callback after the dialog has been made, so it may be empty.
    if (OnOkayPressed) OnOkayPressed();
    Close();
}

void NotificationPermissionDialogContent::OnClose(bool isCancel) {
    if (isCancel) gameManager.customMetricsManager->LogEvent("notifications/permissions/decline");
}

}  // namespace zandrel
