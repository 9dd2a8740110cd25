/*
 * Draws one reward of a progression as a card, shows by signs how it stands and answers when it is
 * touched. The owner sets the state from outside; a touch on a claimable card only raises a
 * signal, and the owner asks the server and later hands the reply back to show what was won. Until
 * then the card keeps its state. The last reward of the step gives the card its picture, name and
 * amount, though a step can give several. Tweens for attention run partly inside a sequence and
 * partly beside it, so both must be stopped.
 */
#include "client/seasons/NodeBehavior.h"

#include <algorithm>
#include <utility>

#include "ConfigData.pb.h"
#include "ProgressionEvents.pb.h"

#include "accounts/DataWrapper.h"
#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/StringFormatManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/rewards/Doobers.h"
#include "client/rewards/OpenChestModel.h"
#include "client/rewards/RewardChecks.h"
#include "client/rewards/Rewards.h"
#include "client/seasons/KeyDoublerDialogContent.h"
#include "client/seasons/MetaItemDialogContent.h"
#include "client/ui/AddressableCharacterAnimation.h"
#include "client/ui/DialogManager.h"
#include "client/ui/ItemCard.h"
#include "client/ui/ItemPictures.h"
#include "client/ui/MetaIDItem.h"
#include "client/ui/MetaIDWidgets.h"
#include "client/ui/TurningLight.h"
#include "engine/animation/Tweens.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

using Node = ::ProgressionEvents::ProgressionNode;

// Whatever is not the paid track counts as the free one.
const auto& GetCreditsForTrackIndex(const Node& node, MetagameManager::Track track) {
    return track == MetagameManager::PAID_TRACK ? node.paidcredit() : node.freecredit();
}

/// On the upper right corner.
SceneObject& AddSeal(SceneObject& parent, const char* picture, const Color& color) {
    Image& ground = AddImage(parent, "Seal", "interface/round", {1, 1}, {-8, -8}, {40, 40});
    ground.color = color;
    // Neither ground nor sign catches the pointer, so a touch on the seal still reaches the button
    // of the card.
    ground.catchesPointer = false;
    AddRectangle(ground.object, "Sign", {26, 26}).Add<Image>(picture).catchesPointer = false;
    return ground.object;
}

}  // namespace

// To be asked before a NodeBehavior is made: without credits there would be no item to draw.
bool ProgressionNodeHasTrackIndex(const Node& node, MetagameManager::Track track) {
    return !GetCreditsForTrackIndex(node, track).empty();
}

// The place holds a reference to the configured node, which must outlive this object. Each credit
// overwrites the one before: from 50 of one item and then 3 of another, the card shows the second
// with 3. Without credits the item stays UNINITIALIZED and the count 0.
NodeBehavior::NodeBehavior(const Place& stands, Vector2 size) : place(stands) {
    for (const auto& credit : GetCreditsForTrackIndex(place.node, place.track)) {
        metaID = static_cast<MetaID>(credit.metaid());
        rewardCount = static_cast<int>(credit.count());
    }
    Build(size);
}

std::string NodeBehavior::NodeID() const {
    return place.node.id();
}

// In the configured order and with repeats, unlike the card, which knows just the last.
std::vector<MetaID> NodeBehavior::Rewards() const {
    std::vector<MetaID> rewards;
    for (const auto& credit : GetCreditsForTrackIndex(place.node, place.track))
        rewards.push_back(static_cast<MetaID>(credit.metaid()));
    return rewards;
}

void NodeBehavior::Build(Vector2 size) {
    const ItemCard item = AddItemCard(object, metaID, size);
    // A single item gets no number.
    if (rewardCount > 1) item.SetAmount("×" + gameManager.stringFormatManager->FormatInt(rewardCount));
    SceneObject& ground = item.item.object;
    // Items without a figure leave the character null, and HasCharacter then says no. A figure
    // stands still until the road lets it move.
    if (auto* somebody = ground.FindBelow<FigureImage>(SceneObject::Finding::ALL)) {
        character = &somebody->object.Add<AddressableCharacterAnimation>();
        character->SetAnimationPaused(true);
    }
    // The picture is used without a check, so the card of each reward has to contain a
    // MetaIDImage.
    picture = &ground.FindBelow<MetaIDImage>(SceneObject::Finding::ALL)->object;
    light = &AddTurningLight(ground, std::min(size.x, size.y));
    // Dark until the card calls for attention.
    light->object.SetActive(false);
    card = &ground.Add<ElementGroup>();
    ground.Add<Button>().Clicked.Add([this] { StartClaim(); });
    ground.Add<ButtonSound>(*gameManager.audioManager);

    // 14 wider and higher than the card, so that the outline shows around it.
    frame = &AddRectangle(ground, "Frame", size + Vector2{14, 14});
    Image& outline = frame->Add<Image>("interface/chosen");
    outline.hasMiddle = false;
    outline.catchesPointer = false;
    // Only a sign: the whole card takes the prize.
    takeSign = &AddRectangle(ground, "Take", {size.x - 28, 46});
    // Away from the way, where it hides nothing.
    const float side = place.track == MetagameManager::PAID_TRACK ? 1.0F : -1.0F;
    // The sign changes sides with the track: on a card 200 high it stands 104 from the middle, in
    // opposite directions for paid and free.
    takeSign->Rect().SetAnchoredPosition({0, side * (size.y / 2 + 4)});
    takeSign->Add<Image>("interface/button").color = Hsv(style::GREEN, 0.8, 0.75);
    Text& word = AddTitle(*takeSign, "", 24);
    word.style.smallestSize = 12;
    word.rect.Stretch(8, 8, 8, 4);
    word.object.Add<LumoLocalizedText>("Event/Progression/Take");
    seal = &AddSeal(ground, "interface/check", Hsv(style::GREEN, 0.8, 0.7));
    lock = &AddSeal(ground, "icons/lock", style::EDGE);
}

void NodeBehavior::SetState(NodeState newState) {
    // A repeatable reward never looks used up: taken, it is shown as claimable.
    if (newState == NodeState::CLAIMED && place.isRepeatable) newState = NodeState::CLAIMABLE;
    state = newState;
    // NONE shows no sign at all, and just a claimed card is half transparent.
    card->alpha = state == NodeState::CLAIMED ? 0.5F : 1;
    seal->SetActive(state == NodeState::CLAIMED);
    lock->SetActive(state == NodeState::LOCKED);
    frame->SetActive(state == NodeState::CLAIMABLE);
    takeSign->SetActive(state == NodeState::CLAIMABLE);
}

void NodeBehavior::PlayClaimableAnimation(float delay) {
    // A second call does nothing, not even with another delay, so the owner may call it after
    // every change.
    if (std::exchange(isHighlighted, true)) return;
    highlight = Sequence(object);
    highlight.Wait(delay + 0.5F)
        .Call([this] {
            // The light starts small and opaque. Its growth here and the endless fade at the end
            // are tweens of their own, not steps of the sequence.
            light->object.SetActive(true);
            light->color.a = 1;
            light->transform.SetLocalScale(0.1F);
            ScaleTo(light->object, 1, 0.3F);
        })
        .Append(ScaleTo(*picture, 1.2F, 0.3F).SetLoops(2, Loop::BACK_AND_FORTH))
        .Call([this] { FadeTo(*light, 0.1F, 1).SetLoops(Tween::ENDLESS, Loop::BACK_AND_FORTH); });
}

void NodeBehavior::StopClaimableAnimation() {
    isHighlighted = false;
    // The sequence goes first, or a later step of it could light the card again. Its end does not
    // reach the tweens it has started on the light, so these are killed apart.
    highlight.Kill();
    KillTweens(light->object);
    light->object.SetActive(false);
    // It may have been stopped while the picture was swollen.
    picture->transform.SetLocalScale(1);
}

void NodeBehavior::SetCharacterAnimationEnabled(bool enabled) const {
    // Called often while the road moves, so the animation is touched just when something changes.
    if (character && character->IsPlaying() != enabled) character->SetAnimationPaused(!enabled);
}

// --- Touched ---------------------------------------------------------------------------------------------------------

void NodeBehavior::StartClaim() {
    switch (state) {
        case NodeState::CLAIMABLE:
            // The state is not changed here; that waits until the owner knows the outcome.
            if (!TryShowCharacterSkinRequirement()) ClaimStarted.Raise(*this);
            return;
        case NodeState::CLAIMED:
            gameManager.dialogManager->ShowOneButton(
                NameOfReward(), Translate(object, "Event/Progression/Claimed/Body"), Translate(object, "Generic/OK"));
            return;
        case NodeState::LOCKED:
            return ShowInformation("BattlePass/Progression/Locked/Body");
        case NodeState::UNCLAIMABLE:
            return ShowInformation(place.isInSeason ? "BattlePass/Progression/Unclaimable/Body"
                                                    : "Event/Progression/Unclaimable/Body");
        default:
            return;
    }
}

std::string NodeBehavior::NameOfReward() const {
    return Translate(object, LocalizationManager::MakeMetaNameLocID(metaID, *Shared().configurationManager));
}

void NodeBehavior::ShowInformation(const char* message) {
    gameManager.dialogManager->ShowFramed<MetaItemDialogContent>(NameOfReward())
        .Initialize(metaID, Translate(object, message), Translate(object, "Generic/OK"));
}

/// A look needs somebody who wears it.
bool NodeBehavior::TryShowCharacterSkinRequirement() {
    // True means that the player was told and the claim must not go on. False lets it go on: the
    // item belongs to no character, or to one that the player owns. Only the reward that the card
    // shows is looked at.
    const ConfigurationManager& configuration = *Shared().configurationManager;
    const MetaID owner = configuration.GetConfigData(metaID).characterskindata().charactermetaid();
    if (owner == MetaID::UNINITIALIZED || gameManager.metagameManager->IsOwned(owner)) return false;
    const std::string name = Translate(object, LocalizationManager::MakeMetaNameLocID(owner, configuration));
    gameManager.dialogManager->Tell("Generic/Error", "Event/Progression/UnclaimableSkin/Body",
                                    {{"characterName", name}});
    return true;
}

// --- Taken -----------------------------------------------------------------------------------------------------------

void NodeBehavior::CompleteClaim(const DataWrapper& reply, const Counters& counters) {
    // The first case that fits wins: scrolls, promised money, key doublers, and for the rest the
    // overlay that opens chests. The first three are skipped when the first entry has a chest
    // type, so whatever came in a chest is shown by the overlay.
    auto chests = std::make_shared<OpenChestModel>(reply);
    if (chests->openChestDatas.empty()) return;
    const std::vector<InventoryItem>& contents = *chests->openChestDatas.front().rewardList;
    // The pointer leads into the reward list of the model and holds no copy, so it is good only as
    // long as the model lives.
    const auto find = [&contents](MetaID wanted) {
        const auto found = std::ranges::find(contents, wanted, &InventoryItem::metaID);
        return found == contents.end() ? nullptr : &*found;
    };
    const bool comesInChest = chests->openChestDatas.front().chestType != MetaID::UNINITIALIZED;
    for (const MetaID scrolls : {MetaID::CURRENCY_ABILITY_SCROLLS, MetaID::CURRENCY_CHARACTER_SCROLLS}) {
        if (comesInChest || !find(scrolls)) continue;
        const char* source = place.isInSeason ? "battle_pass" : "medal_road";
        return gameManager.rewards->rewardChecks->StartCheckForUnassignedScrolls(scrolls, source)->Execute({});
    }
    for (const MetaID money : {MetaID::COINS, MetaID::GEMS}) {
        const InventoryItem* item = find(money);
        // Money that the node did not promise came for something else, so it does not fly but goes
        // on to the cases below. Coins promised and received fly; coins received for a skin do
        // not.
        const bool isPromised = std::ranges::any_of(GetCreditsForTrackIndex(place.node, place.track),
                                                    [money](const auto& credit) { return credit.metaid() == money; });
        if (comesInChest || !item || !isPromised) continue;
        ShowDoobers({.picture = LookOfItem(scene.sprites, *Shared().configurationManager, money).name,
                     .count = item->GetUnspentPoints(),
                     .source = object,
                     .destination = money == MetaID::GEMS ? counters.gems : counters.coins,
                     .endsWithDestination = true,
                     .sound = money == MetaID::GEMS ? SoundType::COLLECT_GEM : SoundType::COLLECT_GOLD});
        // Just one kind flies; coins come before gems.
        return;
    }
    if (const InventoryItem* doublers = find(MetaID::CURRENCY_KEY_DOUBLERS); doublers && !comesInChest) {
        const std::string name =
            LocalizationManager::MakeMetaNameLocID(doublers->metaID, *Shared().configurationManager);
        return gameManager.dialogManager->ShowFramed<KeyDoublerDialogContent>(Translate(object, name))
            .Initialize(doublers->GetUnspentPoints());
    }
    // The model is shared with the overlay, which can use it after this method has ended.
    gameManager.lobbyUIManager->PushUI(OverlayState::OPEN_CHEST, chests);
}

}  // namespace zandrel
