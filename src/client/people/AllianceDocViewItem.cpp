/*
 * Fills one list row from an AllianceDoc and wires its buttons to the AllianceManager. A friend
 * request lays out a row of its own, with the person above two answers, while invitations and open
 * alliances go through BuildAlliance for their common part and then append their buttons. The
 * button callbacks hold copies of the ids and names they need, so the document has to live only as
 * long as the setup call. Setting up adds objects and removes none, which is why a second call on
 * the same row would double its contents.
 */
#include "client/people/AllianceDocViewItem.h"

#include <utility>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/app/StringFormatManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/people/PlayerDisc.h"
#include "client/people/SocialLooks.h"
#include "client/ui/BasicButton.h"
#include "core/Format.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

using AllianceType::ALLIANCE;
// Shared by accepting a friend and joining an alliance, so that agreeing looks the same in both
// kinds of row.
constexpr Color YES = Hsv(style::GREEN, 0.8, 0.75);

}  // namespace

/// Above its two answers.
void AllianceDocViewItem::SetFriendData(const AllianceDoc& request) {
    constexpr float PERSON = 60;
    constexpr float ANSWERS = 58;
    AllianceManager& alliances = *gameManager.people->allianceManager;
    // The 16 is the padding of 6 above and 6 below plus the gap of 4 between the two parts, so the
    // whole row is 60 + 58 + 16 = 134 high. Changing the padding or the spacing means changing
    // this sum too.
    object.Add<LayoutSize>(std::nullopt, PERSON + ANSWERS + 16);
    object.Add<Image>("interface/tab").color = style::WELL.WithAlpha(0.8F);
    auto& column = object.Add<ColumnLayout>(4);
    column.padding = {10, 6, 10, 6};
    column.align = LayoutAlign::FILL;

    SceneObject& person = object.Child("Person");
    person.Add<LayoutSize>(std::nullopt, PERSON);
    person.Add<RowLayout>(8);
    person.Child("Disc").Add<PlayerDisc>().ShowName(request.allianceOwnerName);
    const NameAndLine texts = AddNameAndLine(person);
    texts.name.SetText(request.allianceOwnerName);
    texts.line.SetText(Translate(object, "Social/WantsToBeFriends"));
    texts.line.color = style::FAINT_TEXT;
    AddMedals(person).SetText(gameManager.stringFormatManager->FormatInt(request.totalMedals));

    SceneObject& answers = object.Child("Answers");
    answers.Add<LayoutSize>(std::nullopt, ANSWERS);
    answers.Add<RowLayout>(8).align = LayoutAlign::FILL;
    // Both buttons start at width 0 and grow by their share, so with shares of 1 and 2 the refusal
    // gets a third of the free width and the acceptance two thirds.
    const auto addAnswer = [&](const char* text, float share, const Color& color, std::function<void()> action) {
        BasicButton& button = AddRowButton(answers);
        button.object.Add<LayoutSize>(0, ANSWERS).widthGrowth = share;
        button.SetText(Translate(object, text));
        button.SetColor(color);
        button.SetClickCallback(std::move(action));
    };
    // Refusing names the request by its allianceId, whereas accepting names the person by the
    // owner's id. The two are not interchangeable.
    addAnswer("Generic/No", 1, FAINT_BUTTON, [&alliances, id = request.allianceId] {
        alliances.AllianceRemoveInvite(id, AllianceType::FRIENDS_LIST);
    });
    addAnswer("Generic/Accept", 2, YES, [&alliances, id = request.owner] { alliances.AcceptFriendRequest(id, {}); });
}

void AllianceDocViewItem::SetInviteData(const AllianceDoc& alliance) {
    BuildAlliance(alliance);
    AllianceManager& alliances = *gameManager.people->allianceManager;
    // The row hides as soon as it is pressed, without waiting for the backend, so the same
    // invitation cannot be pressed twice.
    AddActionButton("Generic/Join", YES, [this, &alliances, id = alliance.allianceId, name = alliance.allianceName] {
        alliances.JoinInvitedAlliance(id, name, ALLIANCE, {});
        object.SetActive(false);
    });
    // Refusing does not hide the row. It goes when the list is filled again from newer invites.
    AddCrossButton(AddPlace(object, "Remove", SOCIAL_BUTTON)).SetClickCallback([&alliances, id = alliance.allianceId] {
        alliances.AllianceRemoveInvite(id, ALLIANCE);
    });
}

void AllianceDocViewItem::SetRequestData(const AllianceDoc& alliance) {
    BuildAlliance(alliance);
    // Whoever has asked already gets no button, so no second request can start from this row.
    // BuildAlliance has by then replaced the description with the text for a pending request.
    if (alliance.hasAsked) return;
    AllianceManager& alliances = *gameManager.people->allianceManager;
    AddActionButton("Generic/Request", style::BUTTON,
                    [&alliances, id = alliance.allianceId, name = alliance.allianceName] {
                        alliances.RequestAllianceMembership(id, name, ALLIANCE);
                    });
}

// Lays out the shield, the two lines of text and the counts. The callers add their buttons
// afterwards, so those come last in the row.
void AllianceDocViewItem::BuildAlliance(const AllianceDoc& alliance) {
    constexpr float HEIGHT = 84;
    constexpr float SHIELD = 58;
    AddSocialRow(object, HEIGHT);
    SceneObject& shield = object.Child("Shield");
    shield.Add<LayoutSize>(SHIELD, SHIELD);
    shield.Add<Image>("icons/alliance");
    const NameAndLine texts = AddNameAndLine(object);
    texts.name.SetText(alliance.allianceName);
    texts.line.SetText(alliance.hasAsked ? Translate(object, "Social/Invited") : alliance.allianceDescription);
    texts.line.color = style::FAINT_TEXT;
    // With 12 members and room for 50 this reads "12/50".
    const std::string members = Format("{0}/{1}", alliance.numMembers, alliance.maxTeamSize);
    if (gameManager.screenManager->IsScreenSmall()) {
        AddCount(object, "icons/friends").SetText(members);  // the name needs the room
        return;
    }
    AddCount(object, "icons/friends", 146).SetText(members + " " + Translate(object, "Generic/Allies"));
    AddMedals(object).SetText(gameManager.stringFormatManager->FormatInt(alliance.totalMedals));
}

// Takes the key of a text and not the text itself, since it is translated here.
void AllianceDocViewItem::AddActionButton(const char* textId, const Color& color, std::function<void()> action) {
    SceneObject& place = AddPlace(object, "Action", 136);
    BasicButton& button = AddRowButton(place);
    FitWidthToLabel(place, button.label);
    button.SetText(Translate(object, textId));
    button.SetColor(color);
    button.SetClickCallback(std::move(action));
}

}  // namespace zandrel
