/*
 * Keeps the display over a moving object in step with it. The display is recycled: SetTarget binds
 * it to an object, resets what the last one left and subscribes to changes of statistics and team;
 * OnDespawned undoes the binding. Statistics refresh the bars and icons through
 * UpdateVisualsForStatistics, while OnLateFrame handles fading, the end of speech and the
 * position. Emotes and chat share one bubble, and both go through Speak, which sets how long it
 * stays.
 */
#include "client/hud/MovingObjectUI.h"

#include <algorithm>
#include <string>
#include <utility>

#include "client/app/AudioManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/developer/ClientDebugManager.h"
#include "client/hud/EmoteButton.h"
#include "client/hud/ResourceUI.h"
#include "client/objects/ClientObjectNetworkHandler.h"
#include "client/objects/GraphicsHandler.h"
#include "client/objects/PictureName.h"
#include "client/objects/ScavenoRecyclableObject.h"
#include "client/objects/ZandrelObjectComponent.h"
#include "client/people/People.h"
#include "client/people/WordFilter.h"
#include "client/player/ClientMovingObjectHandler.h"
#include "client/tutorial/TutorialManager.h"
#include "client/ui/Bar.h"
#include "client/ui/Side.h"
#include "core/LoggerBase.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/Scene.h"
#include "engine/text/Utf16.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/Text.h"
#include "rules/abilities/SharedAbilityHandler.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr Color DASH_COLOR = Color::Hex(0x66F2FF);
constexpr Color SPENT = Color::Hex(0xFF3232);

void Fade(Graphic& graphic, float alpha) {
    graphic.tint.a = alpha;
    // Something fully faded is switched off as well, not just drawn with zero alpha.
    graphic.object.SetActive(alpha > 0);
}

/// Each step takes a larger share of what is left.
float AlphaOfSpeech(double secondsAfterEnd) {
    constexpr int STEPS = 20;
    constexpr double SECONDS_EACH = 0.1;
    // Before the end no step applies and alpha stays 1. After 0.25 seconds steps 0 to 2 have run:
    // 1 * 0.95 * 0.9 = 0.855. Step 20 multiplies by 0, so the speech is gone exactly 2 seconds
    // after its end.
    float alpha = 1;
    for (int step = 0; step <= STEPS && step * SECONDS_EACH <= secondsAfterEnd; ++step)
        alpha *= 1 - static_cast<float>(step) / STEPS;
    return alpha;
}

}  // namespace

// --- Whose it is ----------------------------------------------------------------------------------------------------

void MovingObjectUI::OnCreated() {
    dashFading.secondsToStay = 1;
    dashFading.secondsOut = 2;
    object.Get<ScavenoRecyclableObject>().Bind(*this, 0, nullptr, nullptr, &MovingObjectUI::OnDespawned);
}

void MovingObjectUI::OnDespawned() {
    // Both callbacks have to end here, or the old object would go on changing a display that may
    // already belong to another. The other pointers keep their old values, so target is what tells
    // whether they may be used.
    statisticsChanges.End();
    teamChanges.End();
    target = nullptr;
}

void MovingObjectUI::SetTarget(ClientMovingObjectHandler& newTarget) {
    target = Ref(&newTarget);
    // The target has to carry these three components, as they are used below without a check.
    network = newTarget.object.Find<ClientObjectNetworkHandler>();
    graphics = newTarget.object.Find<GraphicsHandler>();
    identity = newTarget.object.Find<ZandrelObjectComponent>();
    // The type and the two flags come first, since DivideAttackCharge, UpdateTeamName and the
    // statistics below depend on them.
    type = identity->objectType;
    isPlayer = Shared().gameData->IsPlayerType(type);
    isOwn = identity->IsLocalPlayer();
    offsetY = type == ObjectType::ROCK_THROWER ? 0.7F : 1;

    // With lastHealth at 0 the first reading does not count as healing, and with maxShield at 0
    // the next shield sets its own full size.
    lastHealth = maxShield = 0;
    // No level equals -1, so ShowLevel writes the text anew even if the last target had the same
    // level or showed debug text.
    shownLevel = -1;
    // Lies so far back that the speech of the last target counts as long faded.
    speechEnd = LONG_AGO;
    fading.Reset();
    dashFading.Reset();
    HideCrown();
    LiftName(0);
    health->SetPulsing(false);
    health->SetShareAtOnce(1);
    attackCharge->object.SetActive(isOwn);
    DivideAttackCharge();
    const bool isPupil = isOwn && gameManager.tutorialManager->IsTutorialActive();
    // Decided only here: a later change of showPlayerNames or the tutorial does not reach a
    // display that is already bound.
    playerNameText->object.SetActive(isPlayer && !isPupil && gameManager.clientDebugManager->showPlayerNames);
    if (isPlayer) SetPlayerNameText(gameManager.GetPlayerNameFromID(identity->serverObjectID));
    UpdateTeamName();
    UpdateVisualsForStatistics();
    statisticsChanges = newTarget.StatisticsShown.Subscribe([this] { UpdateVisualsForStatistics(); });
    teamChanges = network->TeamChanged.Subscribe([this] { UpdateTeamName(); });
}

/// A part for each attack that a full charge is worth, unless they take it as a whole.
void MovingObjectUI::DivideAttackCharge() {
    const GameData& data = *Shared().gameData;
    const std::vector<StatisticValue>* costs = data.abilityCosts.Find(data.GetAttackAbilityForOwner(type));
    attackCharge->parts = 1;
    // Set before the early return, so that an undivided bar still has a full value to compare
    // with.
    fullCharge = data.GetStartStatisticForObjectType(type, StatisticType::ATTACK_CHARGE, true);
    if (!isOwn || !costs || type == ObjectType::SPINNER) return;
    const float cost = StatisticValueTools::GetStatisticValueByType(*costs, StatisticType::ATTACK_CHARGE);
    // Rules out a division by zero, and a cost that would leave fewer than one whole part.
    if (cost <= 0 || cost >= fullCharge) return;
    attackCharge->parts = static_cast<int>(fullCharge / cost);
    // Cut down to whole attacks so that the parts line up with them: a charge of 100 at a cost of
    // 30 makes 3 parts and a full value of 90, and a charge of 30 then fills exactly one part.
    fullCharge = cost * static_cast<float>(attackCharge->parts);
}

void MovingObjectUI::SetPlayerNameText(std::string_view newPlayerName) {
    playerNameText->SetText(newPlayerName);
}

bool MovingObjectUI::ShowsName() const {
    return target && group->alpha > 0 && playerNameText->object.IsActive();
}

void MovingObjectUI::UpdateTeamName() {
    const SideColors& colors = SideColors::Of(SideOf(*identity));
    playerNameText->color = levelText->color = colors.name;
    health->color = colors.bar;
    health->ground = colors.barGround;
    // Called for the text's sake as well as the statistics', but returns early while the level is
    // unchanged; the colour above is set either way.
    ShowLevel();
}

/// Where power orbs are found, it rises during the match. A lesson has no use for it.
void MovingObjectUI::ShowLevel() {
    const bool hasLevel = isPlayer && Shared().UsePowerOrbs() && !gameManager.tutorialManager->IsTutorialActive();
    // Level 0 stands for none and hides the text.
    const int level = hasLevel ? network->GetMetaLevel() : 0;
    if (std::exchange(shownLevel, level) == level) return;
    levelText->object.SetActive(level > 0);
    if (level == 0) return;
    const std::string caption = Translate(object, "Generic/LevelAbbreviation");
    levelText->SetText(caption + std::to_string(level));
}

void MovingObjectUI::SetAIDebugText(std::string_view text) {
    // Leaves shownLevel alone, so ShowLevel does not overwrite this text until the level itself
    // changes.
    levelText->SetText(text);
    levelText->object.SetActive(true);
}

// --- Its numbers ----------------------------------------------------------------------------------------------------

const SharedAbilityHandler* MovingObjectUI::FindAbilities() const {
    return network->sharedAbilityHandler.get();
}

float MovingObjectUI::Statistic(StatisticType statistic) const {
    return network->GetStatistic(statistic);
}

void MovingObjectUI::UpdateVisualsForStatistics() {
    // The callback may come before the abilities exist. ShowDash and ShowIcons dereference them,
    // so nothing is refreshed until they do.
    if (!target || !FindAbilities()) return;
    ShowLevel();
    ShowHealth();
    ShowShield();
    if (isOwn) ShowAttackCharge();
    ShowDash();
    ShowIcons();
}

void MovingObjectUI::ShowHealth() {
    constexpr float RESTED = 0.5F;
    const float now = Statistic(StatisticType::HEALTH);
    const float most = Shared().gameData->GetStartHealthForObjectType(type, network->GetMetaLevel());
    const bool isWhole = now == most;
    const float share = most > 0 ? now / most : 0;
    // A full bar jumps to its value, while other changes go through SetShare.
    if (isWhole) {
        health->SetShareAtOnce(share);
    } else {
        health->SetShare(share);
    }
    // Players show their health all the time, other objects only while it differs from the full
    // value.
    health->object.SetActive(isPlayer || !isWhole);
    const bool isResting = isOwn && Statistic(StatisticType::HEAL_COOLDOWN) <= RESTED;
    // Pulses for the living who are hurt and either rest or have just gained health. Going from 40
    // to 55 of 100 pulses; another update at 55 stops it, unless the own player's heal cooldown is
    // at most 0.5.
    health->SetPulsing(now < most && now > 0 && (isResting || (lastHealth > 0 && now > lastHealth)));
    lastHealth = now;
}

void MovingObjectUI::ShowShield() {
    const float shield = Statistic(StatisticType::SHIELD);
    if (shield <= 0) {
        maxShield = 0;
    } else if (maxShield == 0) {
        // The first reading of a shield counts as its full size until it is used up: 50 at first
        // and 20 later cover 0.4 of the bar.
        maxShield = shield;
    }
    health->cover = shield > 0 ? shield / maxShield : 0;
}

void MovingObjectUI::ShowAttackCharge() {
    // The full value can be 0 for a type without attack charge, and must not be divided by.
    if (fullCharge > 0) attackCharge->SetShareAtOnce(Statistic(StatisticType::ATTACK_CHARGE) / fullCharge);
}

void MovingObjectUI::ShowDash() {
    const GameData& data = *Shared().gameData;
    const AbilityType ability = target->dashVariantAbilityType;
    const SharedAbilityHandler& abilities = *FindAbilities();
    // A full share also lets the bar fade out, because OnLateFrame keeps it visible only while the
    // share is below 1.
    if (ability == AbilityType::UNINITIALIZED || !abilities.DoesHaveAbility(ability, 0)) return dash->SetShareAtOnce(1);
    const float wait = abilities.GetCurrentCooldownForAbility(ability);
    dash->color = wait > 0 ? SPENT : DASH_COLOR;
    // The plain dash is measured by the dash time it has left, other variants by their cooldown: 2
    // of 8 seconds still to wait give 0.75. Without a maximum the bar counts as full.
    if (ability == AbilityType::DASH) {
        const float most = data.GetStartStatisticForObjectType(type, StatisticType::DASH_TIME, true);
        dash->SetShareAtOnce(most > 0 ? Statistic(StatisticType::DASH_TIME) / most : 1);
    } else {
        const float whole = data.GetAbilityCooldown(ability, type);
        dash->SetShareAtOnce(whole > 0 ? 1 - wait / whole : 1);
    }
}

// --- What hinders and marks it --------------------------------------------------------------------------------------

void MovingObjectUI::ShowIcons() {
    using Flag = ConfigurationManager::Flag;
    // Players always show that they are silenced, other objects only if the configuration flag is
    // on.
    const bool isSilenced = FindAbilities()->GetMaxStatusEffectTicksLeftFor(StatusEffectType::SILENCE) > 0 &&
                            (isPlayer || Shared().configurationManager->IsFlagEnabled(Flag::SILENCE_MINIONS));
    silencedIcon->object.SetActive(isSilenced);
    ShowSelectedAbility();
    ShowCarriedGold();
    const auto& all = icons->Children();
    // Comes after the icons have been switched, as the row is shown only if at least one of them
    // is active. The crown counts too.
    icons->SetActive(std::ranges::any_of(all, [](const auto& icon) { return icon->IsActive(); }));
}

void MovingObjectUI::ShowSelectedAbility() {
    const auto selected =
        isPlayer ? static_cast<AbilityType>(Statistic(StatisticType::SELECTED_ABILITY)) : AbilityType::UNINITIALIZED;
    // Not reset in SetTarget: it describes what the image shows now, which remains true when the
    // display is recycled.
    if (std::exchange(shownAbility, selected) == selected) return;
    const bool isSelected = selected != AbilityType::UNINITIALIZED;
    selectedAbilityImage->object.SetActive(isSelected);
    if (isSelected) selectedAbilityImage->sprite = scene.sprites.Find(AbilityPicture(selected));
}

void MovingObjectUI::ShowCarriedGold() {
    // Fractions are cut off, so 0.9 gold counts as none and the icon stays hidden.
    const int gold = isPlayer ? static_cast<int>(Statistic(StatisticType::GOLD)) : 0;
    const bool isBot = Shared().IsAIPlayerId(identity->serverObjectID, true);
    const bool isShown = gold >= 1 && !(isBot && Shared().IsDefenseMode());
    carriedGold->object.SetActive(isShown);
    if (isShown) carriedGold->SetValue(gold);
}

void MovingObjectUI::ShowCrown() {
    crownImage->object.SetActive(true);
    // Shows the row at once instead of at the next change of statistics. HideCrown leaves the row
    // to ShowIcons.
    icons->SetActive(true);
}

void MovingObjectUI::HideCrown() {
    crownImage->object.SetActive(false);
}

void MovingObjectUI::SetEmoteImage(MetaID emote) {
    if (!Shared().configurationManager->FindConfigData(emote)) {
        // Returns before anything is changed, so an unknown emote leaves the current speech in
        // place.
        return Log().Error("Could not find configData for metaId: {0}", static_cast<int>(emote));
    }
    emoteDisplay->Initialize(emote);
    emoteDisplay->object.SetActive(true);
    phrasePicture->object.SetActive(false);
    // Both pictures have to be switched before this, because Speak reads them to decide whether
    // the bubble stays.
    Speak({});
}

void MovingObjectUI::SetChatText(std::string_view text, std::string_view picture) {
    const WordFilter& filter = *gameManager.people->wordFilter;
    emoteDisplay->object.SetActive(false);
    // A phrase may come without a picture; the one from an earlier phrase must then go.
    phrasePicture->object.SetActive(!picture.empty());
    if (!picture.empty()) phrasePicture->sprite = scene.sprites.Find(picture);
    // The length is counted in UTF-16 units, not in the bytes of the text.
    Speak(filter.FilterText(text, false, false, ToUtf16(text).size(), "***"));
    gameManager.audioManager->PlaySound(SoundType::NEW_CHAT_MESSAGE);
}

void MovingObjectUI::Speak(std::string_view text) {
    constexpr double SECONDS_SHOWN = 3;
    constexpr float WIDEST = 240;
    chatMessageText->object.SetActive(!text.empty());
    chatMessageText->SetText(text);
    // Measured after the text is set. A short text keeps its own width, while a long one is held
    // to 240.
    chatMessageText->object.Get<LayoutSize>().preferredWidth = std::min(chatMessageText->PreferredWidth(), WIDEST);
    const bool hasPicture = emoteDisplay->object.IsActive() || phrasePicture->object.IsActive();
    // An empty text without a picture ends the speech at once, otherwise each call starts the 3
    // seconds again.
    speechEnd = hasPicture || !text.empty() ? scene.time.now + SECONDS_SHOWN : LONG_AGO;
}

// --- Each frame -----------------------------------------------------------------------------------------------------

bool MovingObjectUI::IsVisible() const {
    // A disguise hides the display from others, as it would give the player away, but its owner
    // still sees it.
    const bool isDisguised = !isOwn && Statistic(StatisticType::DISGUISE_TIME_REMAINING) > 0;
    return graphics->GetGraphicsEnabled() && graphics->IsCurrentlyVisibleForLocalPlayer() && !isDisguised;
}

void MovingObjectUI::OnLateFrame() {
    if (!target) return;
    const double now = scene.time.now;
    group->alpha = fading.Follow(IsVisible(), now);
    // These go on while nobody sees them, or they would be old when they are seen again.
    Fade(*dash, dashFading.Follow(dash->Share() < 1, now));
    // Negative while the speech still runs, which AlphaOfSpeech turns into full alpha.
    speech->alpha = AlphaOfSpeech(now - speechEnd);
    speech->object.SetActive(speech->alpha > 0);
    // Nobody sees the position of a faded display, so it is left where it was and caught up on the
    // first visible frame.
    if (group->alpha <= 0) return;
    // The height statistic is added to the offset, so the display rises along with an object that
    // leaves the ground.
    transform.SetPosition(target->transform.Position() + Vector3{0, offsetY + Statistic(StatisticType::HEIGHT)});
}

}  // namespace zandrel
