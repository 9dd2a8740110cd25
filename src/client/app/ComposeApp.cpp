#include "client/app/ClientServices.h"
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/ScreenManager.h"
#include "client/app/StringFormatManager.h"
#include "client/app/TimeManager.h"
#include "engine/scene/Scene.h"

namespace zandrel {

namespace {

/// The player's choice, or the language of the device, which is the choice from then on.
void InitializeLanguage(LumoLocalization& localization, PlayerPrefsManager& prefs) {
    const std::string chosen = prefs.GetPrefString(PlayerPrefKey::LANGUAGE);
    if (chosen.empty()) {
        prefs.SetPrefString(PlayerPrefKey::LANGUAGE, localization.CurrentLanguage());
    } else {
        localization.SetCurrentLanguage(chosen);
    }
}

}  // namespace

void ComposeApp(GameManager& hub) {
    hub.playerPrefsManager = hub.Make<PlayerPrefsManager>(hub.services.settings, hub.Log());

    auto& localization = hub.scene.System<LumoLocalization>();
    localization.Open(hub.services.resources, hub.services.device);
    InitializeLanguage(localization, *hub.playerPrefsManager);
    hub.localizationManager = hub.Make<LocalizationManager>(hub.Log());
    hub.stringFormatManager = hub.Make<StringFormatManager>(localization);

    hub.timeManager = &hub.object.Add<TimeManager>();
    hub.screenManager = &hub.object.Add<ScreenManager>();
}

}  // namespace zandrel
