/*
 * Shows one suggested friend on a card, follows whether they are playing, and sends them an
 * invitation on a click. `Show` must come first: it sets the member on whom the status line and
 * the button depend. When the card is switched off, the member and the subscription are dropped,
 * and the button stays dead until the next `Show`.
 */
#include "client/people/SuggestedTeammateUI.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/people/AllianceManager.h"
#include "client/people/Invitations.h"
#include "client/people/People.h"
#include "client/ui/BasicButton.h"
#include "client/ui/UIUtility.h"
#include "core/LoggerBase.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr Vector2 CARD_SIZE{176, 138};
constexpr float WORDS = 23;  // on a phone the picture around them is smaller
constexpr Vector2 BUTTON{160, 50};

}  // namespace

SuggestedTeammateUI::SuggestedTeammateUI() {
    object.Rect().SetSize(CARD_SIZE);
    // The card keeps its lower edge in place, whatever its height.
    object.Rect().SetPivot({0.5F, 0});
    object.Add<Image>("interface/panel");
    auto& column = object.Add<ColumnLayout>(4);
    column.padding = {10, 10, 10, 12};
    column.spread = LayoutAlign::MIDDLE;
    teammateNameText = &AddLabel(object, "", WORDS);
    teammateNameText->style.wraps = false;
    teammateNameText->style.shortens = true;
    // The card's width without the padding of 10 on either side; a longer name is shortened.
    teammateNameText->object.Add<LayoutSize>(CARD_SIZE.x - 20, std::nullopt);
    Text& line = AddLabel(object, "", WORDS);
    line.color = Hsv(style::GREEN, 0.5, 1);
    status = &line.object.Add<LumoLocalizedText>("Lobby/PlayerStatus/Online");
    inviteButton = &AddBasicButton(object, "", style::MAIN_BUTTON);
    inviteButton->object.Rect().SetSize(BUTTON);
    inviteButton->label.object.Add<LumoLocalizedText>("Social/Invite");
    inviteButton->SetClickCallback([this] { OnInviteClicked(); });
    cantInviteTip = &AddRectangle(inviteButton->object, "CannotInvite", {190, 34});
    cantInviteTip->Rect().SetAnchors({0.5F, 1});
    cantInviteTip->Add<Image>("interface/tab").color = style::EDGE;
    AddLabel(*cantInviteTip, "", style::SMALL_SIZE).object.Add<LumoLocalizedText>("StatusActivity/Playing");
    cantInviteTip->SetActive(false);
}

void SuggestedTeammateUI::Show(const AllianceMember& suggestedPlayer) {
    shownMember = suggestedPlayer;
    teammateNameText->SetText(suggestedPlayer.playerName);
    // An earlier invitation or `OnDisabled` may have left the button off.
    inviteButton->button.interactable = true;
    presence = gameManager.people->allianceManager->PresenceChanged.Subscribe([this] { ShowWhatTheyDo(); });
    // The signal only reports later changes, so the present state is read once by hand.
    ShowWhatTheyDo();
}

void SuggestedTeammateUI::ShowWhatTheyDo() {
    const bool isPlaying = shownMember && gameManager.people->allianceManager->IsPlaying(shownMember->playerId);
    status->SetTranslation(isPlaying ? "StatusActivity/Playing" : "Lobby/PlayerStatus/Online");
}

void SuggestedTeammateUI::OnDisabled() {
    // While the object itself still counts as active, the member stays, and the card can be seen
    // again without another `Show`.
    if (object.IsActive()) return;  // something else only lies over home
    shownMember.reset();
    presence = {};
    inviteButton->button.interactable = false;
}

void SuggestedTeammateUI::OnInviteClicked() {
    if (!shownMember) {
        Log().Error("No one was associated with the suggestion UI. Ignoring invite button!");
        return;
    }
    // Asked again at the click. The button stays enabled for somebody who plays, so that pressing
    // it can explain why they cannot be invited.
    if (gameManager.people->allianceManager->IsPlaying(shownMember->playerId)) {
        return UIUtility::DisplayAndFadeTooltip(*cantInviteTip);
    }
    // Prevents a second invitation while the first is on its way. Only a failure enables the
    // button again; after a success it stays off until the next `Show`.
    inviteButton->button.interactable = false;
    const auto answered = [this](bool isInvited) {
        if (!isInvited) inviteButton->button.interactable = true;
    };
    InviteToTeam(gameManager, shownMember->playerName, WhileOpen(answered));
}

}  // namespace zandrel
