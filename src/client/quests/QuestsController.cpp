#include "client/quests/QuestsController.h"

#include <algorithm>
#include <utility>

#include "Configuration.pb.h"

#include "accounts/DrovanBackendService.h"
#include "client/adverts/AdvertButtons.h"
#include "client/adverts/Adverts.h"
#include "client/adverts/RewardedAdManager.h"
#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/app/TimeManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/metagame/NewTagsManager.h"
#include "client/seasons/BattlePassKeySlider.h"
#include "client/seasons/BuyBattlePassDialogContent.h"
#include "client/ui/ChoiceButtons.h"
#include "client/ui/Countdown.h"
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

constexpr std::size_t ROWS = 3;
constexpr std::int64_t DAY = 24LL * 3600 * 1000;

/// New ones first, finished ones last.
void Sort(std::vector<QuestModule::Model>& quests, const NewTagsManager& tags) {
    std::ranges::stable_sort(quests, std::less(), [&tags](const QuestModule::Model& quest) {
        return quest.userData.isCompleted ? 2 : tags.HasNewTag(quest.questData->id()) ? 0 : 1;
    });
}

}  // namespace

QuestsController::QuestsController() {
    Build();
}

void QuestsController::OnCreated() {
    const auto refresh = [this] {
        if (IsActive()) UpdateQuestGroups();
    };
    news.push_back(gameManager.metagameManager->QuestsChanged.Subscribe(refresh));
    news.push_back(gameManager.metagameManager->EventChanged.Subscribe([refresh](const std::string&) { refresh(); }));
}

void QuestsController::Show() {
    UIController::Show();
    showsPaidTrack = false;
    UpdateQuestGroups();
    const auto* asked = ModelAs<QuestsDataModel>();
    showing.Stop();
    showing = Start(AnimateProgress(asked ? asked->focusQuestID : std::string()));
}

/// The player has seen them.
void QuestsController::Hide() {
    progress.Kill();
    for (const auto* quests : {&dailyModels, &seasonModels, &paidTrackModels}) {
        for (const QuestModule::Model& quest : *quests) {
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
    MetagameManager& metagame = *gameManager.metagameManager;
    const auto* season = metagame.GetActiveBattlePassEvent();
    const auto& groups = Shared().configurationManager->Configuration().questgroups();
    for (const auto& [groupID, group] : metagame.UserQuestGroupDatas()) {
        const auto configured = std::ranges::find(groups, groupID, [](const auto& other) { return other.id(); });
        if (configured == groups.end()) continue;
        const bool isDaily = configured->timeframe().has_questtimeframedaily();
        if (!isDaily && (!season || configured->timeframe().questtimeframeseason().eventid() != season->id())) continue;
        const bool needsPass = !isDaily && configured->requirespaidtrack();
        auto& models = isDaily ? dailyModels : needsPass ? paidTrackModels : seasonModels;
        for (const auto& quest : configured->quests()) {
            if (const QuestUserData* state = group.Quests.Find(quest.id())) {
                models.push_back({&quest, *state, metagame.IsQuestGroupLocked(groupID)});
            }
        }
    }
    for (auto* models : {&dailyModels, &seasonModels, &paidTrackModels})
        Sort(*models, *gameManager.newTagsManager);

    modules.clear();
    dailyColumn->DestroyChildren();
    // In place of the last, which is done.
    const bool hasDone = !dailyModels.empty() && dailyModels.back().userData.isCompleted;
    const bool canHaveAnother = hasDone && gameManager.adverts->rewardedAdManager->IsAdAvailable("extraQuest");
    const std::size_t shown = std::min(dailyModels.size(), canHaveAnother ? ROWS - 1 : ROWS);
    for (std::size_t index = 0; index < shown; ++index)
        AddModule(*dailyColumn, dailyModels[index]);
    if (canHaveAnother) {
        SceneObject& place = dailyColumn->Child("Another");
        place.Add<LayoutSize>(std::nullopt, 60);
        place.Add<NewQuestRewardedAd>();
    }
    ShowSeasonQuests(showsPaidTrack);
    UpdateTimeLeftTexts();
}

/// Three below each other, and on to the right.
void QuestsController::ShowSeasonQuests(bool ofPaidTrack) {
    constexpr float WIDTH = 380;
    progress.Complete();  // it moves what is made anew
    showsPaidTrack = ofPaidTrack;
    std::erase_if(modules, [this](const QuestModule* module) {
        return module->object.Parent()->Parent() == &*seasonRoad->content;
    });
    seasonRoad->content->DestroyChildren();
    const std::vector<QuestModule::Model>& models = ofPaidTrack ? paidTrackModels : seasonModels;
    SceneObject* column = nullptr;
    for (std::size_t index = 0; index < models.size(); ++index) {
        if (index % ROWS == 0) {
            column = &seasonRoad->content->Child("Column");
            column->Add<LayoutSize>(WIDTH, std::nullopt);
            auto& rows = column->Add<ColumnLayout>(style::GAP);
            rows.align = LayoutAlign::FILL;
        }
        AddModule(*column, models[index]);
    }
    emptyMessage->SetActive(models.empty());
    tracks->Choose(ofPaidTrack ? 1 : 0);
    seasonRoad->SetHorizontalPosition(0);
}

QuestModule& QuestsController::AddModule(SceneObject& column, const QuestModule::Model& model) {
    SceneObject& place = column.Child("Quest");
    place.Add<LayoutSize>(std::nullopt, gameManager.screenManager->IsScreenSmall() ? 106.0F : 138.0F);
    auto& module = place.Add<QuestModule>(model);
    module.touched = [this, &module] { OnModuleTouched(module); };
    modules.push_back(&module);
    return module;
}

void QuestsController::OnModuleTouched(QuestModule& module) {
    if (module.IsLocked()) {
        const auto* season = gameManager.metagameManager->GetActiveBattlePassEvent();
        if (season) ShowBattlePassMarketingDialog(gameManager, *season, "quest_button");
    } else if (module.ChooseWhatItAsksFor()) {
        Close();
    }
}

QuestModule* QuestsController::FindModule(const std::string& questID) const {
    const auto found = std::ranges::find(modules, questID, [](const QuestModule* module) { return module->QuestID(); });
    return found == modules.end() ? nullptr : *found;
}

/// Quests of the season come anew every few days, counted from its start, as long as it runs.
void QuestsController::UpdateTimeLeftTexts() {
    const TimeManager& times = *gameManager.timeManager;
    dailyTime->SetEndTime(times.UtcTommorow());
    const auto* season = gameManager.metagameManager->GetActiveBattlePassEvent();
    const auto end = season ? TimeManager::FromDateText(season->enddate()) : std::nullopt;
    seasonTime->object.SetActive(end.has_value());
    if (!end) return;
    std::int64_t refresh = *end;
    const auto start = TimeManager::FromDateText(season->startdate());
    for (const auto& group : Shared().configurationManager->Configuration().questgroups()) {
        const auto& frame = group.timeframe().questtimeframeseason();
        if (!start || frame.eventid() != season->id() || frame.refreshrate() < 1) continue;
        const std::int64_t stretch = frame.refreshrate() * DAY;
        refresh = *start + ((times.UtcNow() - *start) / stretch + 1) * stretch;
    }
    seasonTime->SetLocalizationID(refresh < *end ? "Quests/NewQuestsIn" : "Lobby/Dialog/EndsIn", "timeLeft");
    seasonTime->SetEndTime(std::min(refresh, *end));
}

/// What the last match has moved, first here and then on the other tab, and at last the quest that the player came for.
Routine QuestsController::AnimateProgress(std::string focusID) {
    MetagameManager& metagame = *gameManager.metagameManager;
    HoldKeysBack();
    LayoutGroup::Arrange(object);
    co_await Seconds(0.5);
    AnimateDeltas();
    co_await progress;
    const bool hasMore = std::ranges::any_of(paidTrackModels, [&](const QuestModule::Model& quest) {
        const std::string& id = quest.questData->id();
        return !quest.isLocked && (id == focusID || metagame.QuestProgressDeltas.Contains(id));
    });
    if (hasMore && !showsPaidTrack) {
        ShowSeasonQuests(true);
        LayoutGroup::Arrange(object);
        AnimateDeltas();
        co_await progress;
    }
    metagame.QuestProgressDeltas.Clear();
    metagame.QueuedBattlePassKeys = 0;
    const QuestModule* focus = FindModule(focusID);
    if (!focus) co_return;
    if (focus->object.Parent() != dailyColumn) seasonRoad->Reveal(focus->object);
    PunchScale(focus->object, {0.1F, 0.1F}, 0.5F, 1);
}

/// The keys of quests that were finished are counted when they arrive; all others are known from elsewhere.
void QuestsController::HoldKeysBack() {
    MetagameManager& metagame = *gameManager.metagameManager;
    metagame.QueuedBattlePassKeys = 0;
    for (const QuestModule::Model& moved : QuestModule::FindMoved(metagame))
        metagame.QueuedBattlePassKeys += moved.KeysEarned();
    const auto* season = metagame.GetActiveBattlePassEvent();
    if (!season) return;
    keySlider->SetKeys(metagame.GetCurrentProgressionValue(*season) - metagame.QueuedBattlePassKeys, false);
}

void QuestsController::AnimateDeltas() {
    progress.Kill();
    progress = Sequence(object);
    auto& deltas = gameManager.metagameManager->QuestProgressDeltas;
    for (const auto& [questID, delta] : deltas) {
        QuestModule* module = FindModule(questID);
        if (!module) continue;
        module->AnimateDelta(delta, keySlider, progress);
        deltas.Erase(questID);
    }
    progress.Wait(0.1F);
}

}  // namespace zandrel
