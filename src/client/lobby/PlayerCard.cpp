/*
 * Shows the name, level and progress of the player on a panel that leads to the account settings
 * when pressed. The constructor creates the parts without content, and Refresh fills them from the
 * managers. OnCreated subscribes Refresh to changes of progress, sign-in, screen and user name,
 * and it also runs whenever the card is enabled. Nothing is remembered between two calls, so
 * Refresh may run at any time after construction.
 */
#include "client/lobby/PlayerCard.h"

#include <algorithm>

#include "accounts/DrovanBackendService.h"
#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/app/StringFormatManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/settings/SettingsUI.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Text.h"
#include "rules/configuration/GameData.h"

namespace zandrel {

namespace {

constexpr float BADGE = 78;
constexpr float SMALLEST_NAME = 15;

/// Experience beyond the current level, as a share of what the next one takes.
float ShareOfLevel(int xp, int level) {
    const auto begin = GameData::GetXPRequiredForLevel(level);
    const auto end = GameData::GetXPRequiredForLevel(level + 1);
    // Guards the division where the next level needs no more experience than this one. Otherwise,
    // with levels at 100 and 300, 150 experience gives 50 / 200 = 0.25.
    if (end <= begin) return 0;
    return std::clamp(static_cast<float>(xp - begin) / static_cast<float>(end - begin), 0.0F, 1.0F);
}

}  // namespace

PlayerCard::PlayerCard() {
    object.Add<Image>("interface/panel");
    Image& diamond = AddImage(object, "Level", "interface/diamond", {0, 0.5F}, {28, 2}, {BADGE, BADGE});
    diamond.color = Hsv(style::TEAL, 0.6, 0.8);
    diamond.catchesPointer = false;
    levelText = &AddTitle(diamond.object, "", 24);
    levelText->rect.SetAnchoredPosition({0, 3});
    playerName = &AddLabel(object, "", 21);
    playerName->style.align = TextAlign::START;
    playerName->style.wraps = false;
    playerName->style.shortens = true;
    // The diamond is centred at 28 and 78 wide, so it ends at 67 and the name begins at 70.
    playerName->rect.Stretch(70, 28, 14, 4);
    metaXPBar = &AddProgressBar(object, {184, 20}, style::MARK);
    metaXPBar->rect.SetCorner({0, 0}, {68, 10});
    object.Add<Button>().Clicked.Add([this] {
        // If this gives a warning, the press ends here and the settings stay closed.
        if (gameManager.people->teamStart->WarnAboutReadyState()) return;
        ShowSettingsDialog(gameManager, SettingsUIState::Account);
    });
    object.Add<ButtonSound>(*gameManager.audioManager);
}

void PlayerCard::OnCreated() {
    const auto refresh = [this] { Refresh(); };
    changes.push_back(gameManager.metagameManager->PlayerMetaInformationChangedEvent.Subscribe(refresh));
    changes.push_back(gameManager.backendService->onAuthStateChanged.Subscribe(refresh));
    changes.push_back(
        gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](auto...) { Refresh(); }));
    changes.push_back(
        gameManager.backendService->onUserNameChanged.Subscribe([this](const std::string&) { Refresh(); }));
}

void PlayerCard::Refresh() {
    const MetagameManager& metagame = *gameManager.metagameManager;
    const int level = std::max(1, metagame.GetMetaLevel());
    const std::string name = gameManager.GetPlayerNameForConnection();
    const bool hasRoom = !gameManager.screenManager->IsScreenSmall();
    // Set anew each time, because a change of resolution can turn a small screen into a large one
    // or back.
    playerName->style.smallestSize = hasRoom ? SMALLEST_NAME : style::TEXT_SIZE;
    if (hasRoom && gameManager.backendService->GetUserName().empty()) {
        const std::string guest = Translate(object, "LoginRegister/Guest");
        playerName->SetText(gameManager.lumoLocalization.CurrentCulture().UpperCase(guest) + " " + name);
        // Estimates the width at the smallest size from that at the usual one: 280 at size 21
        // becomes 200 at size 15. If even that does not fit, the word for a guest is dropped and
        // the name stands alone. The text has to be set before it can be measured.
        const float narrowest = playerName->PreferredWidth() * SMALLEST_NAME / playerName->style.size;
        if (narrowest > playerName->rect.Width()) playerName->SetText(name);
    } else {
        playerName->SetText(name);
    }
    levelText->SetText(gameManager.stringFormatManager->FormatInt(level));
    metaXPBar->SetFilled(ShareOfLevel(metagame.GetMetaXP(), level));
}

}  // namespace zandrel
