/*
 * Sorts the player's quests into those of the day, of the season and of its paid track, and shows
 * them as modules. UpdateQuestGroups fills the three lists from the configuration and the player's
 * state, then builds the daily column and lets ShowSeasonQuests build one of the two season pages.
 * Show does this first and then starts AnimateProgress, which sets moved quests back to their
 * earlier state and plays their progress one by one. The list modules holds plain pointers to what
 * is on display, so it has to be pruned whenever those objects are destroyed, and a running
 * animation has to be completed before that.
 */
#include "client/quests/QuestsController.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Configuration.pb.h"
#include "QuestData.pb.h"

#include "accounts/DrovanBackendService.h"
#include "client/adverts/AdvertButtons.h"
#include "client/adverts/Adverts.h"
#include "client/adverts/RewardedAdManager.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/ScreenManager.h"
#include "client/app/TimeManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/seasons/BattlePassKeySlider.h"
#include "client/seasons/BuyBattlePassDialogContent.h"
#include "client/ui/ChoiceButtons.h"
#include "client/ui/Countdown.h"
#include "client/ui/PageArrows.h"
#include "core/Format.h"
#include "core/LoggerBase.h"
#include "engine/animation/Tweens.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// Both the most quests of a day that are shown and the number of quests in one column of the
// season's road.
constexpr std::size_t ROWS = 3;
// In milliseconds: 24 * 3600 * 1000 = 86,400,000.
constexpr std::int64_t DAY = 24LL * 3600 * 1000;

bool Holds(const std::vector<QuestModule::Model>& quests, const std::string& questID) {
    return std::ranges::any_of(
        quests, [&questID](const QuestModule::Model& quest) { return quest.questData->id() == questID; });
}

}  // namespace

QuestsController::QuestsController() {
    Build();
}

void QuestsController::OnCreated() {
    const auto refresh = [this] {
        // News that comes while the panel is inactive may be passed over, because Show rebuilds
        // everything anyway.
        if (IsActive()) UpdateQuestGroups();
    };
    news.push_back(gameManager.metagameManager->QuestsChanged.Subscribe(refresh));
    news.push_back(
        gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([refresh](auto...) { refresh(); }));
    news.push_back(gameManager.metagameManager->EventChanged.Subscribe([refresh](const std::string&) { refresh(); }));
}

/// The canvas follows the window a moment later than the news of it.
void QuestsController::OnLateFrame() {
    // WidthOfColumn stores the width it has measured, so the rebuild makes the two equal again and
    // this runs once for each change rather than on every frame.
    if (seasonRoad->object.Rect().Width() != measuredWidth) UpdateQuestGroups();
}

void QuestsController::Show() {
    UIController::Show();
    // Has to come before FindMoved, which searches the lists that are filled here.
    UpdateQuestGroups();
    const auto* asked = ModelAs<QuestsDataModel>();
    const std::string focusID = asked ? asked->focusQuestID : "";
    const std::vector<std::string> moved = FindMoved(focusID);
    const bool isOfSeason = std::ranges::any_of(moved, [this](const auto& id) { return Holds(seasonModels, id); });
    // TurnTo can turn to the page of the paid track but not back from it, so a moved quest of the
    // season would be skipped if the remembered page stayed open.
    if (showsPaidTrack && isOfSeason) ShowSeasonQuests(false);
    // An earlier run would otherwise go on beside the new one, and both would work on the same
    // deltas.
    showing.Stop();
    // The routine takes the ID by value, since a reference to this local would dangle after its
    // first pause.
    showing = Start(AnimateProgress(focusID));
}

/// The player has seen them.
void QuestsController::Hide() {
    progress.Kill();
    for (const auto* quests : {&dailyModels, &seasonModels, &paidTrackModels}) {
        for (const QuestModule::Model& quest : *quests) {
            // Locked quests keep their tag and still count as new later. Unlocked ones lose it
            // even if their page was not the one on display.
            if (!quest.isLocked) gameManager.newTagsManager->RemoveNewTag(quest.questData->id());
        }
    }
    gameManager.backendService->SavePlayerDataIfNecessary();
    UIController::Hide();
}

void QuestsController::UpdateQuestGroups() {
    progress.Complete();  // it moves what is made anew
    dailyModels.clear();
    seasonModels.clear();
    paidTrackModels.clear();
    // Set again by AddQuests if the player has a group of the active season; until then
    // NextSeasonQuests falls back to the season's end.
    seasonQuestGroup = nullptr;
    const auto& groups = Shared().configurationManager->Configuration().questgroups();
    for (const auto& [groupID, state] : gameManager.metagameManager->UserQuestGroupDatas()) {
        const auto configured = std::ranges::find(groups, groupID, [](const auto& other) { return other.id(); });
        if (configured == groups.end()) {
            // A group that the configuration no longer knows is passed over, and the others are
            // still shown.
            Log().Warn("questGroupData not found for id {0}", groupID);
        } else {
            AddQuests(*configured, state);
        }
    }
    DropSurplusOfDay();

    // Cleared before the objects go, so that ShowSeasonQuests does not follow pointers to
    // destroyed daily modules when it prunes the list. The old season modules leave the list here
    // too, and their objects are destroyed further down.
    modules.clear();
    dailyColumn->DestroyChildren();
    // In place of the last, which is done.
    const bool hasDone = !dailyModels.empty() && dailyModels.back().userData.isCompleted;
    const bool canHaveAnother = hasDone && gameManager.adverts->rewardedAdManager->IsAdAvailable("extraQuest");
    // With three quests, one of them finished, and an advert at hand, min(3, 2) = 2 are shown and
    // the offer takes the third place. With two quests both stay, and the offer fills the free
    // place.
    const std::size_t shown = std::min(dailyModels.size(), canHaveAnother ? ROWS - 1 : ROWS);
    for (std::size_t index = 0; index < shown; ++index)
        AddModule(*dailyColumn, dailyModels[index]);
    if (canHaveAnother) {
        SceneObject& place = dailyColumn->Child("Another");
        place.Add<LayoutSize>(std::nullopt, 60);
        place.Add<NewQuestRewardedAd>();
    }
    ShowSeasonQuests(showsPaidTrack);
    UpdateTimeLeftText();
}

/// Those of the day and new ones come first, the last of them before the others, and finished ones last.
void QuestsController::AddQuests(const ::QuestData::QuestGroup& group, const UserQuestGroupData& state) {
    MetagameManager& metagame = *gameManager.metagameManager;
    const auto* season = metagame.GetActiveBattlePassEvent();
    const bool isDaily = group.timeframe().has_questtimeframedaily();
    // A season's group counts only while its own event is the active one; daily groups need no
    // season.
    if (!isDaily && (!season || group.timeframe().questtimeframeseason().eventid() != season->id())) return;
    if (!isDaily) seasonQuestGroup = &group;
    const bool needsPass = !isDaily && group.requirespaidtrack();
    auto& models = isDaily ? dailyModels : needsPass ? paidTrackModels : seasonModels;
    // Counts what this group has put in front. New A, plain B, new C and plain D end up as C, A,
    // D, B. Unfinished quests of a later group also go in before everything already there, so
    // finished ones stay at the back across groups.
    std::ptrdiff_t numFirst = 0;
    for (const auto& quest : group.quests()) {
        const QuestUserData* progressOf = state.Quests.Find(quest.id());
        // Only quests for which the player has a state are shown, not all that the group could
        // offer.
        if (!progressOf) continue;
        const QuestModule::Model model{&quest, *progressOf, needsPass && metagame.IsQuestGroupLocked(group.id())};
        if (progressOf->isCompleted) {
            models.push_back(model);
        } else if (isDaily || gameManager.newTagsManager->HasNewTag(quest.id())) {
            models.insert(models.begin(), model);
            ++numFirst;
        } else {
            models.insert(models.begin() + numFirst, model);
        }
    }
}

// Cuts from the back, where the finished quests are, so unfinished ones are the last to be lost.
// The message is put together before the cut so that it names the dropped quests too.
void QuestsController::DropSurplusOfDay() {
    if (dailyModels.size() <= ROWS) return;
    std::string quests;
    for (const QuestModule::Model& quest : dailyModels)
        quests += Format("\n{0}: completed {1}", quest.questData->id(), quest.userData.isCompleted ? "True" : "False");
    Log().Error("QuestsController.UpdateQuestGroups > 3 active daily quests:{0}", quests);
    dailyModels.resize(ROWS);
}

/// As many beside each other as there is room for, so that none is cut off at an end of the road.
float QuestsController::WidthOfColumn() {
    constexpr float NARROWEST = 350;
    // Kept for OnLateFrame, which compares the road with it.
    measuredWidth = seasonRoad->object.Rect().Width();
    const auto& padding = seasonRoad->content->Get<RowLayout>().padding;
    // One gap is added because n columns have only n - 1 gaps between them; each column can then
    // be counted as its width plus a gap.
    const float room = measuredWidth - padding.left - padding.right + style::GAP;
    // With a gap of 10 and 1100 between the paddings, room is 1110; 1110 / 360 gives 3 whole
    // columns, each 1110 / 3 - 10 = 360 wide. The lower bound of 1 keeps a very narrow road from
    // dividing by zero and gives it a single narrower column.
    return room / std::max(std::floor(room / (NARROWEST + style::GAP)), 1.0F) - style::GAP;
}

/// Three below each other, and on to the right.
void QuestsController::ShowSeasonQuests(bool ofPaidTrack) {
    const float width = WidthOfColumn();
    progress.Complete();  // it moves what is made anew
    showsPaidTrack = ofPaidTrack;
    // Must run before DestroyChildren, as it reads the parents of each module. A season module
    // stands in a column within the content, hence two steps up; daily modules do not match and
    // stay.
    std::erase_if(modules, [this](const QuestModule* module) {
        return module->object.Parent()->Parent() == &*seasonRoad->content;
    });
    seasonRoad->content->DestroyChildren();
    const std::vector<QuestModule::Model>& models = ofPaidTrack ? paidTrackModels : seasonModels;
    SceneObject* column = nullptr;
    for (std::size_t index = 0; index < models.size(); ++index) {
        // Seven quests make columns of 3, 3 and 1.
        if (index % ROWS == 0) {
            column = &seasonRoad->content->Child("Column");
            column->Add<LayoutSize>(width, std::nullopt);
            auto& rows = column->Add<ColumnLayout>(style::GAP);
            rows.align = LayoutAlign::FILL;
        }
        AddModule(*column, models[index]);
    }
    emptyMessage->SetActive(models.empty());
    // An empty list may also mean that the player's data has not been loaded, and then the message
    // says so instead of claiming that there are no quests.
    const bool isAnswered = gameManager.backendService->IsUserDataLoaded();
    emptyMessage->Get<LumoLocalizedText>().SetTranslation(isAnswered ? "Quests/None" : "Loading/BackendFailed");
    // Keeps the tabs in step when the page is turned by code, as Show and TurnTo do.
    tracks->Choose(ofPaidTrack ? 1 : 0);
    seasonRoad->SetHorizontalPosition(0);
}

QuestModule& QuestsController::AddModule(SceneObject& column, const QuestModule::Model& model) {
    SceneObject& place = column.Child("Quest");
    place.Add<LayoutSize>(std::nullopt, gameManager.screenManager->IsScreenSmall() ? 106.0F : 138.0F);
    auto& module = place.Add<QuestModule>(model);
    // The reference is held by the module itself, so it does not outlive what it refers to.
    module.touched = [this, &module] { OnModuleTouched(module); };
    modules.push_back(&module);
    return module;
}

void QuestsController::OnModuleTouched(QuestModule& module) {
    // A locked quest leads to the offer of the pass, or does nothing if no season is active. An
    // open one closes the panel only if the module reports that it has made a choice.
    if (module.IsLocked()) {
        const auto* season = gameManager.metagameManager->GetActiveBattlePassEvent();
        if (season) ShowBattlePassMarketingDialog(gameManager, *season, "quest_button");
    } else if (module.ChooseWhatItAsksFor()) {
        Close();
    }
}

// Finds only what is built at the moment: a quest on the other season page, or a finished one
// whose place the advert has taken, gives null.
QuestModule* QuestsController::FindModule(const std::string& questID) const {
    const auto found = std::ranges::find(modules, questID, [](const QuestModule* module) { return module->QuestID(); });
    return found == modules.end() ? nullptr : *found;
}

void QuestsController::UpdateTimeLeftText() {
    const TimeManager& times = *gameManager.timeManager;
    dailyTime->SetEndTime(times.UtcTommorow());
    const auto* season = gameManager.metagameManager->GetActiveBattlePassEvent();
    const auto end = season ? TimeManager::FromDateText(season->enddate()) : std::nullopt;
    seasonTime->object.SetActive(end.has_value());
    // Without a season or a readable end date the season's clock stays hidden, and its old end
    // time does not matter.
    if (!end) return;
    const std::int64_t refresh = NextSeasonQuests(*season, *end);
    seasonTime->SetLocalizationID(refresh < *end ? "Quests/NewQuestsIn" : "Lobby/Dialog/EndsIn", "timeLeft");
    // If new quests would come only after the season is over, the text and the time both speak of
    // the end instead.
    seasonTime->SetEndTime(std::min(refresh, *end));
}

/// Every few days, counted from its start.
std::int64_t QuestsController::NextSeasonQuests(const ::EventData::EventData& season, std::int64_t end) const {
    const auto start = TimeManager::FromDateText(season.startdate());
    const int days = seasonQuestGroup ? seasonQuestGroup->timeframe().questtimeframeseason().refreshrate() : 0;
    if (!start || days < 1) return end;
    const std::int64_t stretch = days * DAY;
    // Whole stretches since the start, plus one. With a rate of 7 days, day 10 gives 10 / 7 + 1 =
    // 2 stretches, so day 14; day 7 itself also gives day 14, not the moment that has just come.
    return *start + ((gameManager.timeManager->UtcNow() - *start) / stretch + 1) * stretch;
}

/// What the last match has moved, one after the other, and the quest that the player came for.
Routine QuestsController::AnimateProgress(std::string focusID) {
    constexpr double UNTIL_KEYS_ARE_COUNTED = 5;
    MetagameManager& metagame = *gameManager.metagameManager;
    // This and ShowAsBefore come ahead of the first pause, so that the player sees the old state
    // before anything moves.
    HoldKeysBack();
    ShowAsBefore();
    co_await Seconds(0.5);
    // IDs rather than modules are kept over the pauses, because any rebuild in between destroys
    // the modules.
    const std::vector<std::string> moved = FindMoved(focusID);
    for (const std::string& questID : moved) {
        const QuestModule* place = TurnTo(questID);
        if (!place) continue;
        // Quests of the day are not on the road and need no scrolling.
        if (place->object.Parent() != dailyColumn) {
            arrows->ScrollTo(PositionOf(*place));
            // The arrows are built with this same duration, so the quest is in place when its
            // animation starts.
            co_await Seconds(SECONDS_TO_QUEST);
        }
        QuestModule* module = FindModule(questID);  // the player may have turned the page meanwhile
        if (!module) continue;
        Animate(*module);
        if (module->IsCompleted() && !module->IsLocked()) co_await Seconds(UNTIL_KEYS_ARE_COUNTED);
    }
    // Animate erases each delta that it plays; this drops the rest, such as those of locked quests
    // that are not on display, so they do not come up again. If the routine is stopped earlier,
    // they remain for the next Show.
    metagame.QuestProgressDeltas.Clear();
    metagame.QueuedBattlePassKeys = 0;
}

std::vector<std::string> QuestsController::FindMoved(const std::string& focusID) const {
    const auto& deltas = gameManager.metagameManager->QuestProgressDeltas;
    std::vector<std::string> moved;
    for (const auto* quests : {&dailyModels, &seasonModels, &paidTrackModels}) {
        // Marks where this list's part begins, so that sorting by ID stays within it and the order
        // of day, season and paid track is kept.
        const auto numBefore = static_cast<std::ptrdiff_t>(moved.size());
        for (const QuestModule::Model& quest : *quests) {
            const std::string& id = quest.questData->id();
            if (id == focusID || deltas.Contains(id)) moved.push_back(id);
        }
        std::sort(moved.begin() + numBefore, moved.end());
    }
    return moved;
}

QuestModule* QuestsController::TurnTo(const std::string& questID) {
    QuestModule* module = FindModule(questID);
    // Holds is tested before front(), so the list cannot be empty there. A locked track is not
    // turned to, and null makes the caller skip the quest.
    if (module || !Holds(paidTrackModels, questID) || paidTrackModels.front().isLocked) return module;
    ShowSeasonQuests(true);
    // The page has just been built with the present progress, so it has to be set back once more.
    ShowAsBefore();
    // PositionOf reads places and widths right after this, and the new modules have none that are
    // valid until they are arranged.
    LayoutGroup::Arrange(object);
    return FindModule(questID);
}

void QuestsController::ShowAsBefore() {
    for (QuestModule* module : modules) {
        // Quests that were already animated have no delta any more, so a rebuild in the middle of
        // the routine does not set them back again.
        const int* delta = gameManager.metagameManager->QuestProgressDeltas.Find(module->QuestID());
        if (delta) module->ShowBefore(*delta);
    }
}

// As a share of the part that does not fit. With content 1500 wide in a road of 1000, 500 are
// hidden: a quest 250 from the left gives 0.5, and one at 1200 is clamped to 1. If everything
// fits, the answer is 0.
float QuestsController::PositionOf(const QuestModule& module) const {
    const RectTransform& content = seasonRoad->content->Rect();
    const float hidden = content.Width() - seasonRoad->object.Rect().Width();
    const Vector2 corner = module.transform.ToWorld(module.object.Rect().Area().Min());
    const float before = seasonRoad->content->transform.ToLocal(corner).x - content.Area().x;
    return hidden > 0 ? std::clamp(before / hidden, 0.0F, 1.0F) : 0;
}

/// The keys of quests that were finished are counted when they arrive; all others are known from elsewhere.
void QuestsController::HoldKeysBack() {
    MetagameManager& metagame = *gameManager.metagameManager;
    // Started from zero each time, so opening the panel again does not count the same keys twice.
    metagame.QueuedBattlePassKeys = 0;
    for (const QuestModule::Model& moved : QuestModule::FindMoved(metagame))
        metagame.QueuedBattlePassKeys += moved.GetKeysEarned();
    const auto* season = metagame.GetActiveBattlePassEvent();
    if (!season) return;
    // If the player has 100 keys and 30 of them come from the moved quests, the slider starts at
    // 70.
    keySlider->SetKeys(metagame.GetCurrentProgressionValue(*season) - metagame.QueuedBattlePassKeys, false);
}

void QuestsController::Animate(QuestModule& module) {
    auto& deltas = gameManager.metagameManager->QuestProgressDeltas;
    const int* delta = deltas.Find(module.QuestID());
    // Without a delta the quest is here only because the player came for it, so it is just pointed
    // out with a short bounce.
    if (!delta) {
        PunchScale(module.object, {0.2F, 0.2F}, 0.5F, 1);
        return;
    }
    // Kept in a member so that a rebuild can complete it and Hide can end it.
    progress = Sequence(module.object);
    module.AnimateDelta(*delta, keySlider, progress);
    // Erased last, since delta points into this map.
    deltas.Erase(module.QuestID());
}

}  // namespace zandrel
