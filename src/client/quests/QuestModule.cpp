/*
 * Draws one quest as a card with picture, goal text, progress bar and key reward, and plays what a
 * match has added to it. The constructor builds the widgets once from its `Model`; after that
 * `SetProgressValue` and `ShowAsCompleted` are the two ways in which its state reaches the screen,
 * for the still card as for the animation. Picture and touch go by the quest's first condition,
 * while the text looks through all of them. `ChooseWhatItAsksFor` passes the wanted guardian,
 * ability or mode on to the lobby.
 */
#include "client/quests/QuestModule.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "NetworkGameMode.pb.h"
#include "QuestData.pb.h"

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/StringFormatManager.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/ModeRotationManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/people/AllianceManager.h"
#include "client/people/People.h"
#include "client/seasons/BattlePassKeySlider.h"
#include "client/ui/ItemCard.h"
#include "client/ui/MetaIDWidgets.h"
#include "client/ui/ModePictures.h"
#include "core/CompleteTable.h"
#include "core/LoggerBase.h"
#include "engine/animation/Tweens.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ProgressBar.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"
#include "schema/MetaIDType.h"
#include "schema/Names.h"

namespace zandrel {

namespace {

using Requirement = ::QuestData::QuestRequirement;

constexpr float PICTURE = 76;
constexpr float LEFT = 100;   // of the words
constexpr float BAR = 0.24F;  // its place above the lower edge, as a share of the height

/// What a quest counts: its texts for one mode, for one guardian or ability, and for whatever is played, and the
/// picture of quests that name nobody and nothing.
struct GoalLook {
    ::QuestData::QuestGoalType goal;
    const char* picture;
    // Comes before the other two: `GetGoalText` takes it whenever a mode is named, even if the
    // quest names a guardian or ability as well.
    const char* inMode;
    const char* withItem;
    const char* plain;
};
// `LookOf` finds a row by its goal, so each goal that quests use needs one. Rows with the same
// text three times read alike whatever the conditions are. The row for no goal has empty texts,
// which `GetGoalText` never translates.
constexpr GoalLook GOALS[] = {
    {::QuestData::QUEST_GOAL_TYPE_NONE, "icons/skull", "", "", ""},
    {::QuestData::QUEST_GOAL_TYPE_WIN_COUNT, "icons/crown", "Quests/Goal/WinCountInGameMode",
     "Quests/Goal/WinCountWithCharacterAbility", "Quests/Goal/WinCount"},
    {::QuestData::QUEST_GOAL_TYPE_UPGRADE_COUNT, "icons/guardians", "Quests/Goal/UpgradeCount",
     "Quests/Goal/UpgradeCount", "Quests/Goal/UpgradeCount"},
    {::QuestData::QUEST_GOAL_TYPE_ABILITY_COUNT, "icons/skull", "Quests/Goal/AbilityCount", "Quests/Goal/AbilityCount",
     "Quests/Goal/AbilityCount"},
    {::QuestData::QUEST_GOAL_TYPE_ENEMY_COUNT, "icons/skull", "Quests/Goal/EnemyCountInGameMode",
     "Quests/Goal/EnemyCountWithCharacterAbility", "Quests/Goal/EnemyCount"},
    {::QuestData::QUEST_GOAL_TYPE_DAMAGE, "interface/icon-sword", "Quests/Goal/DamageInGameMode",
     "Quests/Goal/DamageWithCharacterAbility", "Quests/Goal/Damage"},
    {::QuestData::QUEST_GOAL_TYPE_HEAL, "interface/icon-heart", "Quests/Goal/HealInGameMode",
     "Quests/Goal/HealWithCharacterAbility", "Quests/Goal/Heal"},
    {::QuestData::QUEST_GOAL_TYPE_CRATE_COUNT, "items/chest-common", "Quests/Goal/CrateCountInGameMode",
     "Quests/Goal/CrateCountWithCharacterAbility", "Quests/Goal/CrateCount"},
    {::QuestData::QUEST_GOAL_TYPE_CREEP_COUNT, "icons/skull", "Quests/Goal/CreepCountInGameMode",
     "Quests/Goal/CreepCountWithCharacterAbility", "Quests/Goal/CreepCount"},
    {::QuestData::QUEST_GOAL_TYPE_TOP_HALF_RANK, "icons/crown", "Quests/Goal/TopHalfRankInGameMode",
     "Quests/Goal/TopHalfRankWithCharacterAbility", "Quests/Goal/TopHalfRank"},
    {::QuestData::QUEST_GOAL_TYPE_GOLD, "icons/gold", "Quests/Goal/Gold", "Quests/Goal/Gold", "Quests/Goal/Gold"},
    {::QuestData::QUEST_GOAL_TYPE_BUILD_COUNT, "icons/abilities/wall", "Quests/Goal/BuildCountInGameMode",
     "Quests/Goal/BuildWithCharacterAbility", "Quests/Goal/BuildCount"},
    {::QuestData::QUEST_GOAL_TYPE_ALLIANCE_REWARDS_COUNT, "icons/alliance", "Quests/Goal/AllianceRewardsCount",
     "Quests/Goal/AllianceRewardsCount", "Quests/Goal/AllianceRewardsCount"},
};

const GoalLook& LookOf(const ::QuestData::QuestData& quest) {
    return CompleteTable<GOALS, &GoalLook::goal>()[quest.goal().goaltype()];
}

/// What the first condition asks for, or else what is counted.
const char* PictureOf(const ::QuestData::QuestData& quest) {
    // Emptiness is tested first, because a repeated field must not be indexed beyond its end.
    const bool isForAbility = !quest.requirements().empty() && quest.requirements(0).has_questrequirementanyability();
    return isForAbility ? "icons/abilities" : LookOf(quest).picture;
}

/// Empty for a condition that is about something else.
std::string ModeOf(const Requirement& requirement, const QuestUserData& state) {
    // A random mode was drawn for this player and stands in the state, not in the quest. For a
    // condition of another kind, protobuf hands out the default message, whose mode is empty.
    return requirement.has_questrequirementrandomgamemode() ? state.GameMode
                                                            : requirement.questrequirementgamemode().mode();
}

/// `UNINITIALIZED` for a name that no mode has.
NetworkRoomMode FindRoomMode(const SharedGameManager& shared, const std::string& name) {
    NetworkGameMode mode{};
    // An empty name does not parse either, so a condition without a mode ends up as
    // `UNINITIALIZED` too.
    const bool isKnown = ::NetworkGameMode::NetworkGameMode_Parse(name, &mode);
    return isKnown ? shared.GetRoomModeForGameMode(mode) : NetworkRoomMode::UNINITIALIZED;
}

}  // namespace

std::vector<QuestModule::Model> QuestModule::FindMoved(MetagameManager& metagame) {
    std::vector<Model> moved;
    for (const auto& [questID, delta] : metagame.QuestProgressDeltas) {
        const ::QuestData::QuestData* quest = metagame.FindQuestData(questID);
        // The deltas know only quest IDs, so the groups are searched for the player's state and
        // for whether the quest is locked. A quest without data or without state is left out.
        for (const auto& [groupID, group] : metagame.UserQuestGroupDatas()) {
            const QuestUserData* state = group.Quests.Find(questID);
            if (quest && state) moved.push_back({quest, *state, metagame.IsQuestGroupLocked(groupID)});
        }
    }
    std::ranges::sort(moved, CompareQuestModules);
    return moved;
}

bool QuestModule::CompareQuestModules(const Model& first, const Model& second) {
    const auto place = [](const Model& quest) {
        // False sorts before true: finished is (false, false), open is (false, true) and locked is
        // (true, false), whether finished or not. The ID settles ties, which keeps the order the
        // same each time, as the sort itself is not stable.
        return std::tuple(quest.isLocked, !quest.isLocked && !quest.userData.isCompleted, quest.questData->id());
    };
    return place(first) < place(second);
}

QuestModule::QuestModule(Model shown) : model(std::move(shown)) {
    // Must come before `Build`, whose goal text names the count. At least 1, since
    // `SetProgressValue` divides by it.
    targetCount = std::max(1, MetagameManager::GetQuestGoalTargetCount(*model.questData, model.userData));
    Build();
    // A completed quest is shown full even if its stored progress is below the target. Both calls
    // use widgets that `Build` has made.
    SetProgressValue(static_cast<float>(model.userData.isCompleted ? targetCount : model.userData.progressValue));
    ShowAsCompleted(model.userData.isCompleted && !model.isLocked);
}

const std::string& QuestModule::QuestID() const {
    return model.questData->id();
}

int QuestModule::Model::GetKeysEarned() const {
    // Worked out from the model alone, since a model can be asked before it has a card. It goes by
    // progress and not by `isCompleted`: with a target of 5 and 10 keys, progress 4 gives 0 and
    // progress 5 gives 10, or 0 if locked.
    const int target = std::max(1, MetagameManager::GetQuestGoalTargetCount(*questData, userData));
    return !isLocked && userData.progressValue >= target ? questData->rewardkeycount() : 0;
}

// --- How it looks ----------------------------------------------------------------------------------------------------

void QuestModule::Build() {
    constexpr float REWARD = 96;
    ground = &object.Add<Image>("interface/button");
    BuildPicture();
    words = &AddLabel(object, GetGoalText());
    words->style.align = TextAlign::START;
    words->style.smallestSize = 11;
    words->style.readableSize = style::SMALL_SIZE;
    words->rect.SetAnchors({0, BAR + 0.13F}, {1, 1});  // for three lines on a phone
    words->rect.SetOffsetMin({LEFT, 0});

    progressBar = &AddProgressBar(object, {0, 26}, style::MARK);
    progressBar->rect.SetAnchors({0, BAR}, {1, BAR});
    // Both anchors lie at the same height, so the offsets -13 and 13 alone make the bar 26 high.
    // On a card 400 wide it runs from 100 to 304 and leaves 96 for the reward.
    progressBar->rect.SetOffsetMin({LEFT, -13});
    progressBar->rect.SetOffsetMax({-REWARD, 13});
    progressText = &AddLabel(progressBar->object, "", style::SMALL_SIZE);
    progressText->style.wraps = false;
    progressText->style.smallestSize = 13;  // for tens of thousands on the narrow cards after a match
    progressText->outline = style::OUTLINE;
    progressText->rect.Stretch();
    BuildReward();

    object.Add<Button>().Clicked.Add([this] {
        // Read at the click, so the owner can set it after construction; until then a touch does
        // nothing.
        if (touched) touched();
    });
    object.Add<ButtonSound>(*gameManager.audioManager);
    // Locked quests get no sign, just as they add nothing to the badge for new tags. This returns
    // early, so whatever every card needs must be built above it.
    if (model.isLocked || !gameManager.newTagsManager->HasNewTag(QuestID())) return;
    SceneObject& sign = AddNewSign(object);  // above the picture, since words reach the other corner
    sign.Rect().SetPlace({0, 1}, {44, -13});
}

void QuestModule::BuildPicture() {
    Image& well = AddImage(object, "Picture", "interface/disc", {0, 0.5F}, {LEFT / 2 + 2, 1}, {PICTURE, PICTURE});
    // The pictures let the pointer through, so that the whole card acts as one button.
    well.catchesPointer = false;
    well.color = style::WELL;
    SceneObject& picture = well.object.Child("What");
    picture.Rect().Stretch(10, 10, 10, 10);
    // The most telling picture wins: first a guardian or ability, then a mode, and last what the
    // goal itself shows.
    if (const MetaID item = RequiredItem(); item != MetaID::UNINITIALIZED) {
        // Heads are drawn beyond their place, upwards above all.
        if (Shared().configurationManager->IsCharacter(item)) picture.Rect().Stretch(18, 11, 18, 25);
        picture.Add<MetaIDItem>(item);
        picture.Add<MetaIDImage>(MetaIDImage::ImageType::THUMBNAIL);
        return;
    }
    const NetworkRoomMode mode = RequiredMode();
    Image& sign = picture.Add<Image>(mode == NetworkRoomMode::UNINITIALIZED ? PictureOf(*model.questData)
                                                                            : GetIconForRoomMode(mode));
    sign.keepsAspect = true;
    sign.catchesPointer = false;
}

void QuestModule::BuildReward() {
    AddImage(object, "Key", "items/regular-keys", {1, BAR}, {-76, 0}, {34, 34}).catchesPointer = false;
    rewardText = &AddTitle(object, std::to_string(model.questData->rewardkeycount()), 24);
    rewardText->color = style::MARK;
    rewardText->rect.SetPlace({1, BAR}, {-36, 1});

    // Seal and lock share one corner. They do not meet, because each caller of
    // `ShowAsCompleted(true)` first makes sure that the quest is not locked, directly or through
    // `GetKeysEarned`, which is 0 for locked ones.
    Image& seal = AddImage(object, "Done", "interface/round", {1, 1}, {-12, -10}, {40, 40});
    seal.color = Hsv(style::GREEN, 0.8, 0.7);
    seal.catchesPointer = false;
    // Kept for `ShowAsCompleted`, which switches the seal on and off and is called only after
    // `Build`.
    checkMark = &seal.object;
    AddRectangle(*checkMark, "Check", {26, 26}).Add<Image>("interface/check").catchesPointer = false;
    if (!model.isLocked) return;
    Image& lock = AddImage(object, "Lock", "interface/round", {1, 1}, {-12, -10}, {36, 36});
    lock.color = style::EDGE;
    AddRectangle(lock.object, "Sign", {24, 24}).Add<Image>("icons/lock").catchesPointer = false;
}

void QuestModule::SetProgressValue(float value) {
    // Cut to a whole number while the bar keeps the fraction, so the bar glides and the count
    // steps. With a target of 10, a value of 3.7 shows 3 of 10 and a bar at 0.37; a value of 12
    // shows 10 of 10 and a full bar.
    const int shown = std::min(static_cast<int>(value), targetCount);
    const StringFormatManager& formats = *gameManager.stringFormatManager;
    progressText->SetText(formats.FormatInt(shown) + "/" + formats.FormatInt(targetCount));
    progressBar->SetFilled(std::min(value, static_cast<float>(targetCount)) / static_cast<float>(targetCount));
}

void QuestModule::ShowAsCompleted(bool isDone) {
    checkMark->SetActive(isDone);
    const bool hasSign = isDone || model.isLocked;  // in the corner
    // Words keep 34 free on the right when a sign is in the corner, otherwise 14, so this has to
    // follow each change of the seal.
    words->rect.SetOffsetMax({hasSign ? -34.0F : -14.0F, -2});
    ground->color = isDone           ? Hsv(style::GREEN, 0.6, 0.5)
                    : model.isLocked ? Hsv(style::VIOLET, 0.35, 0.42)
                                     : Hsv(style::TEAL, 0.5, 0.46);
}

// --- What it asks for ------------------------------------------------------------------------------------------------

MetaID QuestModule::RequiredItem() const {
    if (model.questData->requirements().empty()) return MetaID::UNINITIALIZED;
    const Requirement& first = model.questData->requirements(0);
    // For the random kinds the quest only says that something is drawn; what this player got is in
    // the state. Conditions about a mode or about any ability name no item and fall to the
    // default.
    switch (first.req_case()) {
        case Requirement::kQuestRequirementAbility:
            return first.questrequirementability().metaid();
        case Requirement::kQuestRequirementGuardian:
            return first.questrequirementguardian().metaid();
        case Requirement::kQuestRequirementRandomAbility:
            return model.userData.AbilityMetaID;
        case Requirement::kQuestRequirementRandomGuardian:
            return model.userData.GuardianMetaID;
        default:
            return MetaID::UNINITIALIZED;
    }
}

NetworkRoomMode QuestModule::RequiredMode() const {
    const auto& conditions = model.questData->requirements();
    return conditions.empty() ? NetworkRoomMode::UNINITIALIZED
                              : FindRoomMode(Shared(), ModeOf(conditions[0], model.userData));
}

std::string QuestModule::NamedMode() const {
    std::string name;
    for (const Requirement& requirement : model.questData->requirements()) {
        // Later conditions overwrite earlier ones, but one that names no mode leaves the name
        // found so far.
        if (std::string mode = ModeOf(requirement, model.userData); !mode.empty()) name = std::move(mode);
    }
    return name;
}

std::string QuestModule::GetGoalText() const {
    const GoalLook& goal = LookOf(*model.questData);
    if (goal.goal == ::QuestData::QUEST_GOAL_TYPE_NONE) return "";
    const std::string count = gameManager.stringFormatManager->FormatInt(targetCount);
    const MetaID item = NamedItem();
    const std::string name =
        item == MetaID::UNINITIALIZED ? Translate(object, "Quests/Goal/AnyAbility") : GetLocalizedName(item);
    if (std::string mode = NamedMode(); !mode.empty()) {
        // A mode that the game knows gets its translated name; any other name goes into the text
        // as it stands.
        if (const NetworkRoomMode known = FindRoomMode(Shared(), mode); known != NetworkRoomMode::UNINITIALIZED) {
            mode = Translate(object, gameManager.localizationManager->MakeModeNameLocId(known, 0));
        }
        return Translate(object, goal.inMode, {{"count", count}, {"name", name}, {"gameMode", mode}});
    }
    // "Any ability" counts as named although there is no item, so that quest gets the text with an
    // item, filled with the words for any ability.
    const bool isNamed =
        item != MetaID::UNINITIALIZED ||
        std::ranges::any_of(model.questData->requirements(), &Requirement::has_questrequirementanyability);
    return Translate(object, isNamed ? goal.withItem : goal.plain, {{"count", count}, {"name", name}});
}

MetaID QuestModule::NamedItem() const {
    MetaID guardian = MetaID::UNINITIALIZED;
    MetaID ability = MetaID::UNINITIALIZED;
    for (const Requirement& requirement : model.questData->requirements()) {
        if (requirement.has_questrequirementguardian()) guardian = requirement.questrequirementguardian().metaid();
        if (requirement.has_questrequirementrandomguardian()) guardian = model.userData.GuardianMetaID;
        if (requirement.has_questrequirementability()) ability = requirement.questrequirementability().metaid();
        if (requirement.has_questrequirementrandomability()) ability = model.userData.AbilityMetaID;
    }
    // A guardian goes before an ability whatever their order in the quest. If no guardian was
    // found, or the state holds none yet, the ability is named.
    return guardian != MetaID::UNINITIALIZED ? guardian : ability;
}

std::string QuestModule::GetLocalizedName(MetaID item) const {
    const ConfigurationManager& configuration = *Shared().configurationManager;
    const ::ConfigData::ConfigData* entry = configuration.FindConfigData(item);
    // Only abilities and characters have a name to translate here. Anything else is logged and
    // shown by its schema name, so that the card still says something.
    if (entry && IsAbilityOrCharacter(*entry)) {
        return Translate(object, LocalizationManager::MakeObjectNameLocId(item, configuration));
    }
    Log().Warn("QuestModule.GetLocalizedName: {0} {1}",
               entry ? "unsupported metaID" : "configData not found for metaID", NameOf(item));
    return NameOf(item);
}

bool QuestModule::ChooseWhatItAsksFor() {
    if (IsCompleted() || IsLocked()) return false;
    LobbyUIManager& lobby = *gameManager.lobbyUIManager;
    const ConfigurationManager& configuration = *Shared().configurationManager;
    // An item settles the matter: if the player does not own it, this gives up and does not try a
    // mode instead.
    if (const MetaID item = RequiredItem(); item != MetaID::UNINITIALIZED) {
        const MetaIDType type = GetMetaIDType(configuration.GetConfigData(item));
        if (!lobby.IsOwned(item)) return false;
        if (type == MetaIDType::ABILITY) lobby.SetDesiredAbilityType(configuration.GetAbilityType(item));
        if (type == MetaIDType::CHARACTER) lobby.SetDesiredCharacterType(configuration.GetObjectType(item));
        return type == MetaIDType::ABILITY || type == MetaIDType::CHARACTER;
    }
    return ChooseMode(RequiredMode());
}

/// With room for the whole team, whose owner chooses for all of it.
bool QuestModule::ChooseMode(NetworkRoomMode mode) const {
    const LobbyModes& modes = *gameManager.lobby->modes;
    const ModeRotationManager& rotation = *gameManager.modeRotationManager;
    // May be empty for a mode without a usual size, so it is tested before it is read below.
    const auto usualSize = rotation.GetDefaultTeamSizeForMode(mode);
    if (mode == NetworkRoomMode::UNINITIALIZED || !usualSize || modes.IsModeChosenByOthers()) return false;
    const int numPlayers = gameManager.people->allianceManager->GetCountOfMembersInAlliance(AllianceType::TEAM);
    // A usual size of 2 with 3 players in the team becomes 3, and with 1 player it stays 2.
    ModeInformation wanted{mode, std::max(*usualSize, numPlayers)};
    if (!rotation.GetNextAvailabilityData(mode, wanted.teamSize).isAvailable) return false;
    // Replaced only after the check, so that the rotation is asked about the real team size and
    // not about `EVERYBODY`.
    if (mode == NetworkRoomMode::DEFENSE) wanted = {mode, ModeInformation::EVERYBODY, modes.NextStageId()};
    gameManager.lobbyUIManager->SetDesiredMode(wanted);
    return true;
}

// --- What a match has brought ----------------------------------------------------------------------------------------

void QuestModule::ShowBefore(int delta) {
    // Progress 5 with a delta of 2 starts again from 3. The seal goes too if the quest has earned
    // its keys, for it is put back when the bar has filled.
    SetProgressValue(static_cast<float>(model.userData.progressValue - delta));
    if (model.GetKeysEarned() > 0) ShowAsCompleted(false);
}

void QuestModule::AnimateDelta(int delta, BattlePassKeySlider* slider, Sequence& sequence) {
    const auto end = static_cast<float>(model.userData.progressValue);
    const float start = end - static_cast<float>(delta);
    // Done at once, while the steps below wait for the sequence to play; otherwise the card would
    // show the result before its turn.
    ShowBefore(delta);
    constexpr float WIDER = 24;  // as much as there is room beside a card that fills its list
    // Adds a fixed width instead of a fixed share, so that wide cards do not outgrow their list:
    // one 300 wide goes to 1 + 24 / 300 = 1.08, one 600 wide only to 1.04.
    const auto grow = [this](float added) { object.transform.SetLocalScale(1 + added / object.Rect().Width()); };
    sequence.Append(Change(object, 0, WIDER, 0.25F, grow)).Append(Change(object, start, end, 0.5F, [this](float value) {
        SetProgressValue(value);
    }));
    if (model.GetKeysEarned() > 0) {
        // Queued behind the bar, so that the seal appears only once the progress has arrived. It
        // starts at half size and overshoots a little before it settles.
        sequence.Call([this] {
            ShowAsCompleted(true);
            checkMark->transform.SetLocalScale(0.5F);
            ScaleTo(*checkMark, 1, 0.2F).SetEase(Ease::OUT_BACK);
        });
        if (slider) {
            // The keys are fixed now, but the slider is used when the step plays, so card and
            // slider must both live until then. Without a slider the quest is still sealed, and no
            // keys fly.
            sequence.Call([this, slider, keys = model.GetKeysEarned()] {
                int& queued = gameManager.metagameManager->QueuedBattlePassKeys;
                slider->SetDooberSource(&rewardText->object);
                slider->AnimatePartialDelta(keys);
                // These keys are now shown, so they leave the queue: 30 queued and 10 earned leave
                // 20. With fewer queued than earned nothing is taken, which keeps the number from
                // falling below zero.
                if (queued >= keys) queued -= keys;
            });
        }
    }
    // Back to its own size, whether or not the quest was finished.
    sequence.Append(ScaleTo(object, 1, 0.25F));
}

void QuestModule::CompleteAnimation() {
    // Jumps to the end state without the steps between. It leaves the card's scale, the slider and
    // the queued keys alone and stops no sequence, so those remain with the caller.
    SetProgressValue(static_cast<float>(model.userData.progressValue));
    if (model.GetKeysEarned() > 0) ShowAsCompleted(true);
}

}  // namespace zandrel
