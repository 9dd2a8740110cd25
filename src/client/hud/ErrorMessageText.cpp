/*
 * Turns messages about the player's actions into a short line of text with a sound. PlayerNews
 * raises a message, ShowErrorText looks up its words, sound and color and sets the end time, and
 * OnFrame hides the text when that time has come. The kind now shown is remembered, so that a
 * message raised again and again is prolonged and not started anew.
 */
#include "client/hud/ErrorMessageText.h"

#include <optional>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/SoundType.h"
#include "client/controls/InputManager.h"
#include "client/player/PlayerNews.h"
#include "core/KindTable.h"
#include "engine/scene/Scene.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

using Kind = PlayerMessageType;

// A row names only what differs from these defaults: most give just the words and so get the error
// sound and the reddish color, while UPGRADED sets all three because it is good news.
struct ShownMessage {
    const char* words = nullptr;  // below "InGame/ErrorMessage/"
    SoundType sound = SoundType::ERROR;
    Color color = Color::Hex(0xFF8D80);
};
constexpr KindRow<Kind, ShownMessage> ROWS[] = {
    {Kind::NOT_ENOUGH_MANA, {"NotEnoughMana"}},
    {Kind::NOT_ENOUGH_ATTACK_CHARGE, {"WaitForReload"}},
    {Kind::NOT_ENOUGH_RESOURCES, {"NotEnoughResources"}},
    {Kind::NOT_ENOUGH_WOOD, {"NotEnoughResources"}},
    {Kind::NOT_ENOUGH_STONE, {"NotEnoughResources"}},
    {Kind::NOT_ENOUGH_GOLD, {"NotEnoughGold"}},
    {Kind::BUILD_LIMIT_REACHED, {"BuildLimitReached"}},
    {Kind::ABILITIES_FULL, {"InventoryFull", SoundType::NONE}},
    {Kind::ABILITY_ALREADY_OWNED, {"AlreadyHaveAbility", SoundType::NONE}},
    {Kind::COOLDOWN, {"WaitForCooldown"}},
    {Kind::RESOURCE_LIMIT_REACHED, {"ResourceLimitReached"}},
    {Kind::WOOD_LIMIT_REACHED, {"ResourceLimitReached"}},
    {Kind::STONE_LIMIT_REACHED, {"ResourceLimitReached"}},
    {Kind::MUST_BE_MOVING, {"MustBeMoving"}},
    {Kind::CANT_BE_UPGRADED, {"CannotBeUpgraded"}},
    {Kind::UPGRADED, {"Upgraded", SoundType::ABILITY_PICKED_UP, WHITE}},
    {Kind::CANT_DIG_HERE, {"CantDigHere", SoundType::NONE}},
};
constexpr KindTable<ROWS> MESSAGES;

}  // namespace

void ErrorMessageText::OnCreated() {
    // The text must exist before the first message can arrive, since ShowErrorText uses it without
    // a check.
    Build();
    gameManager.playerNews->MessageShown.Add([this](PlayerMessageType message) { ShowErrorText(message); });
}

bool ErrorMessageText::IsShownIn(UIState state) const {
    return state == UIState::PLAYING || state == UIState::WAITING_AREA;
}

void ErrorMessageText::ShowErrorText(PlayerMessageType messageType) {
    constexpr double SECONDS = 1;
    constexpr float BETWEEN_THUMBS = 300;
    // Set before the comparison, so that a repeated message stays longer without a second sound.
    // Shown at 10.0 it would end at 11.0; asked for again at 10.6 it ends at 11.6. Another kind
    // replaces it at once.
    endTime = scene.time.now + SECONDS;
    if (messageType == currentMessageShown) return;
    currentMessageShown = messageType;
    const ShownMessage& message = MESSAGES[messageType];
    if (message.words) {
        std::string id = std::string("InGame/ErrorMessage/") + message.words;
        const bool playsByTouch = gameManager.inputManager->PlaysByTouch();
        // Full hands are emptied in another way by touch.
        if (messageType == Kind::ABILITIES_FULL) id += playsByTouch ? "Mobile" : "WebPC";
        // By touch the words are held to a width of 300, between the controls at both sides;
        // otherwise the limit is taken away again, as the player may have changed to other
        // controls.
        room->preferredWidth = playsByTouch ? std::optional(BETWEEN_THUMBS) : std::nullopt;
        messageText->SetText(Translate(object, id));
        messageText->color = message.color;
    }
    gameManager.audioManager->PlaySound(message.sound);
    messageText->object.SetActive(true);
}

void ErrorMessageText::OnFrame() {
    if (!messageText->object.IsActive() || scene.time.now < endTime) return;
    // Forgotten together with the text, or the same message would be taken for a repeated one next
    // time and would stay hidden.
    currentMessageShown = Kind::UNINITIALIZED;
    messageText->object.SetActive(false);
}

}  // namespace zandrel
