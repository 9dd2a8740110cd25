/*
 * Makes one button of the mode dialog, with an icon per team member, the words, a check mark, and
 * a line above it for the time left. AddNetworkRoomConfig creates the parts and puts the behaviour
 * on the object of the button. The constructor leaves it unchosen; Setup then fetches the
 * availability, which decides whether the button can be pressed and what the line says. The time
 * is worked out in Setup and stands still until the next call. Colours follow from two things that
 * are read back from the scene: whether the button is interactable and whether the mark is active.
 */
#include "client/lobby/NetworkRoomConfig.h"

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/app/TimeManager.h"
#include "client/ui/BasicButton.h"
#include "core/LoggerBase.h"
#include "core/Names.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float HEIGHT = 48;
constexpr float ICON = 24;
constexpr float ICON_STEP = 18;  // they stand close together
constexpr float STEP_OF_MANY = 15;
// The mark is centred 26 from the right edge and 34 wide, so it reaches 43 inwards and the words
// stop just before it.
constexpr float MARK_WIDTH = 44;  // where the chosen one has its mark
constexpr Color AVAILABLE = Hsv(style::GOLD, 0.8, 0.8);
constexpr Color UNAVAILABLE = Hsv(style::GOLD, 0.12, 0.6);

}  // namespace

// Smaller units are dropped and not rounded: 190,000,000 ms are 190,000 s, shown as 2 days and 4
// hours, and 5,400,000 ms are just 1 hour. Anything below a second, also a time that has already
// passed, falls through to the last line.
std::string NicifyDateTime(LumoLocalization& texts, std::int64_t milliseconds) {
    const auto amount = [&texts](const char* unit, std::int64_t count) {
        return texts.GetTranslationText(std::string("Generic/Time/") + unit, {{"count", std::to_string(count)}});
    };
    const std::int64_t seconds = milliseconds / 1000;
    const std::int64_t days = seconds / 86'400;
    const std::int64_t hours = seconds / 3600 % 24;
    const std::int64_t minutes = seconds / 60 % 60;
    if (days >= 1) {
        const std::string shown = amount("Days", days);
        return hours > 0 ? shown + " " + amount("Hours", hours) : shown;
    }
    if (hours >= 1) return amount("Hours", hours);
    if (minutes >= 1) return amount("Minutes", minutes);
    if (seconds >= 1) return amount("Seconds", seconds);
    return "<" + amount("Seconds", 1);
}

NetworkRoomConfig::NetworkRoomConfig(BasicButton& pressed, Text& timeLeft, NetworkRoomMode mode, int size)
    : roomMode(mode), teamSize(size), button(pressed), countdown(timeLeft) {
    PopulateTeamIconContainer();
    chosenMark = &AddImage(object, "Chosen", "interface/check", {1, 0.5F}, {-26, 2}, {34, 34});
    chosenMark->color = style::DARK_TEXT;
    chosenMark->catchesPointer = false;
    // Has to come last: it colours the icons and reads the mark, so both must exist.
    ShowChosen(false);
}

/// One for each member of the team.
void NetworkRoomConfig::PopulateTeamIconContainer() {
    // On a phone there is only room for the words that say so, too.
    const int numIcons = teamSize > 3 && gameManager.screenManager->IsScreenSmall() ? 0 : teamSize;
    // Five members stand 15 apart at 28, 43, 58, 73 and 88, and the words begin at 28 + 75 = 103.
    // Three stand 18 apart, with the words from 82. Without icons the words begin at 16.
    const float step = numIcons > 3 ? STEP_OF_MANY : ICON_STEP;
    for (int member = 0; member < numIcons; ++member) {
        const Vector2 place{28 + step * static_cast<float>(member), 2};
        teamIcons.push_back(&AddImage(object, "Member", "icons/member", {0, 0.5F}, place, {ICON, ICON}));
        teamIcons.back()->catchesPointer = false;
    }
    button.label.display = false;
    button.label.outline = 0;
    button.label.style.size = 20;
    button.label.style.smallestSize = 12;
    button.label.style.wraps = false;
    button.label.style.align = TextAlign::START;
    button.label.rect.Stretch(numIcons > 0 ? 28 + step * static_cast<float>(numIcons) : 16, 9, MARK_WIDTH, 4);
}

void NetworkRoomConfig::Setup(bool forceAvailable) {
    availability = gameManager.modeRotationManager->GetNextAvailabilityData(roomMode, teamSize);
    // Must be set before the text below is made, because AvailabilityText stays empty for what is
    // always available.
    isAlwaysAvailable = forceAvailable;
    button.button.interactable = availability.isAvailable || forceAvailable;
    // A combination missing from the rotation is only logged. The button stays, without a time,
    // and can be pressed if it is forced or reported as available.
    if (availability.notFound) {
        Log().Warn("Mode selection game mode and team size combo not present in config.mode: {0}, teamSize: {1}",
                   NameOf(roomMode), teamSize);
    }
    countdown.SetText(AvailabilityText());
    countdown.color = availability.isAvailable ? Hsv(style::RED, 0.6, 1) : style::MARK;
    // The parent is the row with the clock, so an empty text hides the clock as well.
    countdown.object.Parent()->SetActive(!countdown.GetText().empty());
    ShowColors();
}

void NetworkRoomConfig::ShowChosen(bool isChosen) {
    // The active state of the mark is the only record of the choice, and ShowColors reads it, so
    // it is set first.
    chosenMark->object.SetActive(isChosen);
    ShowColors();
}

void NetworkRoomConfig::ShowColors() const {
    const bool isUsable = button.button.interactable;
    const bool isChosen = chosenMark->object.IsActive();
    // Not being usable counts for more than being chosen: a chosen button that cannot be pressed
    // still looks unavailable.
    button.SetColor(!isUsable ? UNAVAILABLE : isChosen ? style::MAIN_BUTTON : AVAILABLE);
    const Color shade = Hsv(style::GOLD, 0.6, isUsable ? 0.3 : 0.15);
    button.label.color = shade;
    for (Image* icon : teamIcons)
        icon->color = shade;
}

std::string NetworkRoomConfig::AvailabilityText() const {
    if (isAlwaysAvailable || availability.notFound || availability.isPermanent) return {};
    auto& texts = gameManager.lumoLocalization;
    // Counts down to the end of the offer while it runs, and to its return otherwise. Both are in
    // milliseconds, like UtcNow. With 90 minutes left the text says that it ends in 1 hour.
    const std::int64_t change =
        availability.isAvailable ? availability.availableUntil : availability.nextAvailableUtcDate;
    const std::string left = NicifyDateTime(texts, change - gameManager.timeManager->UtcNow());
    return texts.GetTranslationText(availability.isAvailable ? "Lobby/Dialog/EndsIn" : "Lobby/Dialog/StartsIn",
                                    {{"timeLeft", left}});
}

NetworkRoomConfig& AddNetworkRoomConfig(SceneObject& card, NetworkRoomMode mode, int teamSize, const char* name) {
    constexpr float CLOCK = 20;
    // Created before the button, so that the column shows the time above it.
    SceneObject& time = card.Child("Availability");
    time.Add<RowLayout>(6).spread = LayoutAlign::MIDDLE;
    SceneObject& clock = time.Child("Clock");
    clock.Add<LayoutSize>(CLOCK, CLOCK).leastWidth = CLOCK;
    clock.Add<Image>("icons/timer");
    Text& timeLeft = AddLabel(time, "", style::SMALL_SIZE);
    timeLeft.style.wraps = false;
    timeLeft.style.smallestSize = 10;
    BasicButton& button = AddBasicButton(card, "", AVAILABLE);
    button.object.Add<LayoutSize>(std::nullopt, HEIGHT);
    button.label.object.Add<LumoLocalizedText>(name);
    // Sits on the object of the button, so callers reach the LayoutSize added above through
    // `object` of the result.
    return button.object.Add<NetworkRoomConfig>(button, timeLeft, mode, teamSize);
}

}  // namespace zandrel
