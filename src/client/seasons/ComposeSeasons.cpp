/*
 * Connects the season panels to the lobby: rankings always, the battle pass and the medal road
 * only if their flags are on. Openers run when a panel is asked for and can ask for a nickname
 * first or explain that no season is running. The battle pass also offers the lobby a prompt,
 * which decides on each call whether its advertisement is due.
 */
#include "Configuration.pb.h"
#include "EventData.pb.h"

#include "client/account/NicknameFirst.h"
#include "client/app/ClientServices.h"
#include "client/app/Compose.h"
#include "client/app/GameManager.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/app/StringFormatManager.h"
#include "client/app/TimeManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/seasons/BattlePassController.h"
#include "client/seasons/BuyBattlePassDialogContent.h"
#include "client/seasons/MedalRoadController.h"
#include "client/seasons/RankingsUI_NEW.h"
#include "client/ui/DialogManager.h"
#include "core/Text.h"
#include "engine/platform/Device.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

/// The season is advertised on arrival in the lobby, but not every day, and never to who has bought it or has yet to
/// play.
EventualPointer StartCheckForBattlePassMarketingDialog(GameManager& hub) {
    // Three days in milliseconds, 259,200,000, the unit of the times compared below.
    constexpr std::int64_t PAUSE = 3LL * 24 * 3600 * 1000;
    const ::EventData::EventData* season = hub.metagameManager->GetActiveBattlePassEvent();
    const UserEventData* state = season ? hub.metagameManager->FindUserEventData(season->id()) : nullptr;
    // A missing record does not stop the advertisement; only a recorded purchase does. The null
    // eventual tells the lobby that there is nothing to show.
    if (!season || (state && state->Paid) || hub.metagameManager->GetMetaXP() <= 0) return NullEventual::Instance();
    const std::string here = hub.playerPrefsManager->prefs.GetString("marketing/" + season->id(), "0");
    // The later of the account's time and the one noted on this device counts. A note that is
    // missing or is not a number becomes 0, which means not shown yet.
    const std::int64_t last =
        std::max(state ? state->MarketingLastShownTime : 0, ParseNumber<std::int64_t>(here).value_or(0));
    if (last > 0 && hub.timeManager->UtcNow() - last < PAUSE) return NullEventual::Instance();
    // The lobby's callback is passed on as the one for closing, so that the prompt ends with the
    // dialog, or at once if none can be shown.
    return std::make_shared<Eventual>([&hub, season](const IEventual::Completed& completed) {
        ShowBattlePassMarketingDialog(hub, *season, "automatic_popup", completed);
    });
}

/// A machine whose clock is wrong may be too early for any.
void ShowThereIsNoSeason(GameManager& hub) {
    const std::string date =
        hub.stringFormatManager->FormatDateTime(hub.services.device.LocalTime(hub.timeManager->UtcNow()));
    hub.dialogManager->Tell("BattlePass/None/Title", "BattlePass/None/Body", {{"date", date}});
}

}  // namespace

void ComposeSeasons(GameManager& hub) {
    hub.lobbyUIManager->AddPanel({OverlayState::RANKINGS, RankingsUI_NEW::LOOK, true});
    hub.lobbyUIManager->AddOpener(OverlayState::RANKINGS, [&hub] {
        WithNickname(hub, [&hub] { hub.lobbyUIManager->PushUI(OverlayState::RANKINGS); });
    });
    const ConfigurationManager& configuration = *hub.sharedGameManager->configurationManager;
    // The flags are read once, while the lobby is put together; a later change adds no panel.
    if (configuration.IsFlagEnabled(FeatureFlag::ENABLE_BATTLE_PASS)) {
        hub.lobbyUIManager->AddPanel({OverlayState::BATTLE_PASS, BattlePassController::LOOK});
        hub.lobbyUIManager->AddOpener(OverlayState::BATTLE_PASS, [&hub] {
            // Asked at each opening, as a season can end while the game runs.
            if (!hub.metagameManager->GetActiveBattlePassEvent()) return ShowThereIsNoSeason(hub);
            hub.lobbyUIManager->PushUI(OverlayState::BATTLE_PASS);
        });
        hub.lobbyUIManager->prompts.Offer(LobbyPrompt::BATTLE_PASS_MARKETING,
                                          [&hub] { return StartCheckForBattlePassMarketingDialog(hub); });
    }
    if (configuration.IsFlagEnabled(FeatureFlag::ENABLE_MEDAL_ROAD)) {
        hub.lobbyUIManager->AddPanel({OverlayState::MEDAL_ROAD, MedalRoadController::LOOK});
    }
}

}  // namespace zandrel
