/*
 * Keeps one button in step with the sign-in, the team and the player's own progress. Three
 * subscriptions lead to the same update, which reads the whole state afresh, so it does not matter
 * which of them fires first. A click changes nothing here: it goes to the lobby, and the new words
 * come back through the events.
 */
#include "client/people/PlayReadyButton.h"

#include <utility>

#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/People.h"
#include "client/people/TeamStart.h"
#include "client/ui/BasicButton.h"
#include "engine/animation/Tweens.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointers.h"
#include "engine/ui/Text.h"

namespace zandrel {

void PlayReadyButton::OnCreated() {
    BasicButton& button = object.Get<BasicButton>();
    text = &button.label.object.Add<LumoLocalizedText>("Lobby/Play");
    SceneObject& light = object.Child("Highlight");
    light.MakeFirstSibling();  // the words stay readable
    light.Rect().Stretch();
    highlight = &light.Add<Image>("interface/button");
    highlight->color = WHITE.WithAlpha(0);
    highlight->catchesPointer = false;
    button.SetClickCallback([this] {
        // Each click is remembered, also one that is not passed on. In a quick series only the
        // first one counts, until there has been a long enough pause.
        const double before = std::exchange(lastClick, scene.time.realNow);
        if (lastClick - before >= Pointers::DOUBLE_CLICK) gameManager.lobbyUIManager->OnPlayReadyButtonHit();
    });

    const auto update = [this] { UpdatePlayButton(); };
    subscriptions.push_back(gameManager.people->teamStart->PlayReadyStateChangedEvent.Subscribe(update));
    subscriptions.push_back(gameManager.metagameManager->PlayerMetaInformationChangedEvent.Subscribe(update));
    subscriptions.push_back(gameManager.backendService->onConnectionStateChanged.Subscribe(
        [this](GameConnectionState) { UpdatePlayButton(); }));
    // The events only tell of later changes, so the first state is read here.
    UpdatePlayButton();
}

void PlayReadyButton::UpdatePlayButton() {
    const bool isSigningIn =
        gameManager.backendService->ConnectionState() == GameConnectionState::DEVICEAUTH_WAITING_RESPONSE;
    BasicButton& button = object.Get<BasicButton>();
    button.button.interactable = !isSigningIn;
    if (isSigningIn) {
        // Without this the glow would go on over a button that cannot be pressed.
        JuiceReady(false);
        return button.SetText("...");
    }
    const TeamStart& team = *gameManager.people->teamStart;
    const PlayReadyButtonState state = team.GetPlayReadyButtonState();
    const bool isAlone = state == PlayReadyButtonState::PLAY;
    const std::string fighting = isAlone ? "" : team.FindFightingTeammate();
    // The teammate's name is only shown while the player is not ready. Once they are, the button
    // must offer to cancel, whoever still fights.
    if (state == PlayReadyButtonState::NOT_READY && !fighting.empty()) {
        text->SetTranslation("Lobby/PlayerStatus/StillFights", {{"playerName", fighting}});
    } else {
        text->SetTranslation(isAlone                                ? "Lobby/Play"
                             : state == PlayReadyButtonState::READY ? "Generic/Cancel"
                                                                    : "Lobby/PlayerStatus/Ready");
    }
    // Somebody alone is only drawn to the button before their first round; in a team it glows when
    // the others wait.
    JuiceReady(isAlone ? gameManager.metagameManager->NumRoundsPlayed() == 0 : team.IsWaitedFor());
}

void PlayReadyButton::JuiceReady(bool glows) {
    // Updates come often, and a glow already running must not start again from dark.
    if (glows == glow.IsPlaying()) return;
    glow.Kill();
    highlight->color = WHITE.WithAlpha(0);
    if (!glows) return;
    glow = FadeTo(*highlight, 0.6F, 0.5F).SetEase(Ease::IN_QUAD).SetLoops(Tween::ENDLESS, Loop::BACK_AND_FORTH);
}

}  // namespace zandrel
