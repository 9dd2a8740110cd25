/*
 * Shows players ranked by medals, for one guardian or for all together, between a column of
 * choices and a panel about the season. The layout is built once in the constructor; Show then
 * fills the season texts and asks for the total board. A choice leads to ShowRankings, which notes
 * the character in `shown` and sends the request. When the reply arrives and still fits `shown`,
 * RankingData reads it and OnRankingDataArrived builds the rows anew. `characters` ties the
 * buttons to the guardians by position.
 */
#include "client/seasons/RankingsUI_NEW.h"

#include <algorithm>
#include <cmath>

#include "accounts/CustomMetricsManager.h"
#include "accounts/DrovanBackendService.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/app/StringFormatManager.h"
#include "client/app/TimeManager.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/people/PlayerDisc.h"
#include "client/startup/ClientConfigManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ChoiceButtons.h"
#include "client/ui/Countdown.h"
#include "client/ui/CurrencyChip.h"
#include "client/ui/DialogManager.h"
#include "client/ui/ItemPictures.h"
#include "client/ui/PanelPage.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "rules/configuration/GameData.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr float MARGIN = 16;
constexpr float CHOICES = 232;
constexpr float SEASON = 300;
// Stands for all guardians together, in the choices as well as in the request and the logged
// event.
constexpr ObjectType EVERYBODY = ObjectType::UNINITIALIZED;

/// Part of an address is nobody's business.
std::string PublicName(const std::string& name) {
    // Only what stands before the first @ is kept, with three dots after it. A name without one
    // stays whole, and an empty one becomes `<anon>`.
    const std::size_t at = name.find('@');
    return name.empty() ? "<anon>" : at == std::string::npos ? name : name.substr(0, at) + "...";
}

}  // namespace

const Template RankingsUI_NEW::LOOK{"Rankings", [](SceneObject& panel) { panel.Add<RankingsUI_NEW>(); }};

RankingsUI_NEW::RankingsUI_NEW() {
    Build();
}

// --- Laid out once ---------------------------------------------------------------------------------------------------

void RankingsUI_NEW::Build() {
    const PanelPage page = AddPanelPage(object, "Lobby/Menu/Rankings");
    BuildChoices(page.room);
    BuildSeason(page.room);
    SceneObject& board = page.room.Child("Board");
    // Leaves room for both side columns and a margin on either side of each: 2 * 16 + 232 = 264 on
    // the left and 2 * 16 + 300 = 332 on the right.
    board.Rect().Stretch(2 * MARGIN + CHOICES, MARGIN, 2 * MARGIN + SEASON, MARGIN);
    board.Add<Image>("interface/sheet");
    SceneObject& place = board.Child("List");
    place.Rect().Stretch(14, 14, 14, 14);
    list = &AddList(place);
    list->content->Get<ColumnLayout>().spacing = 6;
    // Belongs to the frame and not to the list's content, so it outlives the clearing of the rows.
    Text& empty = AddLabel(place, "", 20);
    empty.rect.Stretch(40, 40, 40, 40);
    emptyText = &empty.object.Add<LumoLocalizedText>("Rankings/Nobody");
    empty.object.SetActive(false);  // until that is known
}

void RankingsUI_NEW::BuildChoices(SceneObject& room) {
    SceneObject& place = room.Child("Choices");
    place.Rect().SetAnchors({0, 0}, {0, 1});
    place.Rect().SetPivot({0, 0.5F});
    place.Rect().SetOffsetMin({MARGIN, MARGIN});
    place.Rect().SetOffsetMax({MARGIN + CHOICES, -MARGIN});
    choices = &AddList(place);
    choices->content->Get<ColumnLayout>().spacing = 8;
    whose = &choices->content->Add<ChoiceButtons>();
    // The number of a button serves as index into `characters`, so both have to grow in the same
    // order. AddChoice takes care of that by adding to each.
    whose->Changed.Add([this](std::size_t number) { ShowRankings(characters[number]); });
    AddChoice(EVERYBODY);
    std::vector<ObjectType> guardians = gameManager.lobbyUIManager->Guardians();
    // Pairs compare the rarity first and the type only on a tie, so the order does not depend on
    // how the lobby lists the guardians.
    std::ranges::sort(guardians, std::less(),
                      [this](ObjectType type) { return std::pair(Shared().gameData->GetRarityType(type), type); });
    for (const ObjectType guardian : guardians)
        AddChoice(guardian);
}

void RankingsUI_NEW::AddChoice(ObjectType character) {
    constexpr float HEIGHT = 62;
    constexpr float HEAD = 46;
    BasicButton& button = whose->AddChoice(*choices->content, "");
    button.object.Get<LayoutSize>().preferredHeight = HEIGHT;
    button.label.style.align = TextAlign::START;
    button.label.rect.Stretch(66, 9, 10, 4);
    button.label.object.Add<LumoLocalizedText>(
        character == EVERYBODY ? "Generic/Total" : LocalizationManager::MakeCharacterNameLocId(character, 0));
    // The pictures below do not catch the pointer, so that a press on one still reaches the
    // button.
    SceneObject& picture = AddRectangle(button.object, "Picture", {HEAD, HEAD});
    picture.Rect().SetPlace({0, 0.5F}, {36, 2});
    if (character == EVERYBODY) {
        picture.Add<Image>("icons/rankings").catchesPointer = false;
    } else {
        picture.Add<FigureImage>(GuardianDrawing(scene.sprites, character, 0), FigureImage::Part::HEAD).catchesPointer =
            false;
    }
    // Must happen once for each button, or the numbers of the choices no longer match.
    characters.push_back(character);
}

void RankingsUI_NEW::BuildSeason(SceneObject& room) {
    SceneObject& panel = room.Child("Season");
    panel.Rect().SetAnchors({1, 0}, {1, 1});
    panel.Rect().SetPivot({1, 0.5F});
    // With both anchors on the right edge, the panel reaches from -316 to -16, which is 300 wide
    // at any width of the room.
    panel.Rect().SetOffsetMin({-MARGIN - SEASON, MARGIN});
    panel.Rect().SetOffsetMax({-MARGIN, -MARGIN});
    panel.Add<Image>("interface/sheet");
    auto& column = panel.Add<ColumnLayout>(14);
    column.padding = {18, 18, 18, 18};
    column.spread = LayoutAlign::MIDDLE;
    SceneObject& cup = AddRectangle(panel, "Cup", {130, 130});
    cup.Add<LayoutSize>(130, 130).leastHeight = 60;
    cup.Add<Image>("icons/rankings").keepsAspect = true;
    periodId = &AddTitle(panel, "", 24);
    Text& time = AddLabel(panel, "", 19);
    time.color = style::MARK;
    periodEnds = &time.object.Add<Countdown>();
    periodEnds->SetLocalizationID("Lobby/Dialog/EndsIn", "timeLeft");
    explanation = &AddLabel(panel, "", 17);
    // 300 less the padding of 18 on both sides leaves 264 for the text.
    explanation->object.Add<LayoutSize>(SEASON - 36, std::nullopt);
}

// --- A board ---------------------------------------------------------------------------------------------------------

void RankingsUI_NEW::Show() {
    UIController::Show();
    const DrovanGameConfig& config = gameManager.configManager->gameConfig;
    constexpr int USUAL_THRESHOLD = 800;
    // A threshold of 0 or less counts as not configured, and the explanation then names 800.
    const int threshold = config.medalThreshold > 0 ? config.medalThreshold : USUAL_THRESHOLD;
    explanation->SetText(Translate(object, config.prizeTable.empty() ? "Rankings/NoPrizes" : "Rankings/Prizes") + " " +
                         Translate(object, "Rankings/SeasonExplanation",
                                   {{"medals", gameManager.stringFormatManager->FormatInt(threshold)}}));
    periodId->SetText(Translate(object, "Rankings/Season", {{"number", config.currentRankingPeriod}}));
    periodId->object.SetActive(!config.currentRankingPeriod.empty());
    // 60 days in milliseconds are 5,184,000,000, more than 32 bits hold; the LL makes the whole
    // product 64 bits wide.
    constexpr std::int64_t SOON = 60LL * 24 * 3600 * 1000;
    const auto end = config.currentRankingPeriodEndTime;
    // Without an end there is no countdown, nor with one 60 days or more away. An end that has
    // passed counts as near too, as the difference is then negative.
    const bool isEndNear = end && *end - gameManager.timeManager->UtcNow() < SOON;
    periodEnds->object.SetActive(isEndNear);
    if (isEndNear) periodEnds->SetEndTime(*end);
    // Each time the panel is shown it starts with the total board, whatever was chosen before.
    ShowRankings(EVERYBODY);
}

void RankingsUI_NEW::ShowRankings(ObjectType character) {
    constexpr const char* KEY = "GetLeaderboardRanks";
    // Set before the request goes out, because the reply is checked against it.
    shown = character;
    // The position in `characters` is the number of the button, so `character` has to be one that
    // AddChoice has added.
    whose->Choose(std::ranges::find(characters, character) - characters.begin());
    gameManager.customMetricsManager->LogEvent(
        "view_leaderboard", EventParameters().Add("leaderboard_category", static_cast<std::int64_t>(character)), true);
    gameManager.dialogManager->ShowContactingServerDialog(KEY);
    // The reply may come when the panel is gone, so nothing may go through `this` until `board`
    // has been checked; that is why `hub` is captured by itself. `period` is copied now, so that
    // the prizes are looked up for the period of the request even if the configuration changes
    // meanwhile.
    gameManager.backendService->RequestRankingData(
        character, [this, character, &hub = gameManager, board = Ref<SceneObject>(&object),
                    period = gameManager.configManager->gameConfig.currentRankingPeriod](const DataWrapper& reply) {
            // Comes before every early return, so that the waiting dialog closes for a late or
            // failed reply as well. The key must be the one it was opened with.
            hub.dialogManager->HideContactingServerDialog(KEY);
            // If one guardian is picked and then another, the reply for the first is dropped here.
            // `board` has to be tested first, since `shown` is a member of the panel.
            if (!board || character != shown) return;
            if (!DrovanBackendService::IsSuccess(reply)) {
                hub.Log().Warn("Error retrieving RankingData -- rankingData null");
                return ClearList("Rankings/Unavailable");
            }
            // Read when the reply arrives and not when it was asked for. A 0 leaves the server's
            // number in place.
            const int ownMedals = hub.metagameManager->GetMedalsForCharacterObjectType(character);
            OnRankingDataArrived(
                RankingData::Read(reply, character, period, hub.backendService->GetPlayerID(), ownMedals));
        });
}

// Leaves the text visible; a caller that adds rows has to hide it again.
void RankingsUI_NEW::ClearList(const char* reason) {
    list->content->DestroyChildren();
    emptyText->SetTranslation(reason);
    emptyText->object.SetActive(true);
}

void RankingsUI_NEW::OnRankingDataArrived(const RankingData& data) {
    ClearList("Rankings/Nobody");
    emptyText->object.SetActive(data.top.empty());
    const MetagameManager& metagame = *gameManager.metagameManager;
    for (const RankingData::Entry& entry : data.top) {
        // A header goes in just before the entry whose rank opens a reward tier, so the entries
        // have to come in the order of their ranks.
        if (metagame.IsRankTopInRewardTier(data.character, data.periodId, entry.rank)) {
            AddGroup(metagame.CalcRewardForRank(data.character, data.periodId, entry.rank), entry.rank);
        }
        AddEntry(entry);
    }
    const bool isListed = std::ranges::any_of(data.top, &RankingData::Entry::isUs);
    // Someone beyond the listed ranks is added once at the end, after a gap; someone on the list
    // already has a marked row there.
    if (data.us && !isListed) {
        AddGap();
        AddEntry(*data.us);
    }
    list->SetVerticalPosition(1);
}

/// With a season, a key of victory is worth ten others.
RewardSetUI::Prizes RankingsUI_NEW::PrizesAsShown(const std::map<std::string, int>& prizes) const {
    // With 5 regular and 2 victory keys, 5 + 10 * 2 = 25 regular keys are shown and the victory
    // keys are set to 0. Without a season, or without an entry for victory keys, the prizes stay
    // as they are.
    constexpr int KEYS_FOR_ONE = 10;
    RewardSetUI::Prizes result;
    for (const auto& [name, amount] : prizes)
        result.Set(name, amount);
    const int* victories = result.Find("victoryKeys");
    if (!victories || !gameManager.metagameManager->IsBattlePassEnabled()) return result;
    const int* keys = result.Find("regularKeys");
    result.Set("regularKeys", (keys ? *keys : 0) + KEYS_FOR_ONE * *victories);
    result.Set("victoryKeys", 0);
    return result;
}

void RankingsUI_NEW::AddGroup(const std::map<std::string, int>* prizes, int firstRank) {
    // The table is keyed by the last rank of each tier. With keys 3 and 10, a first rank of 4
    // finds 10 and the header reads "4 – 10". Prizes that are not null require a key at or above
    // `firstRank`, as the result is dereferenced unchecked. Without prizes the 0 marks an open
    // end, such as "11+".
    const int lastRank = prizes ? gameManager.configManager->gameConfig.prizeTable.lower_bound(firstRank)->first : 0;
    SceneObject& header = list->content->Child("Group");
    header.Add<LayoutSize>(std::nullopt, 40);
    std::string places = std::to_string(firstRank);
    if (lastRank == 0) places += "+";
    // A tier of a single rank shows just that number.
    if (lastRank > firstRank) places += " – " + std::to_string(lastRank);
    Text& name = AddTitle(header, places, 22);
    name.color = style::MARK;
    name.style.align = TextAlign::START;
    name.rect.Stretch(12, 0, 220, 0);
    SceneObject& place = header.Child("Prizes");
    place.Rect().SetAnchors({1, 0}, {1, 1});
    place.Rect().SetPivot({1, 0.5F});
    place.Rect().SetSizeDelta({230, 0});
    place.Add<RewardSetUI>(32.0F).SetRewards(prizes ? PrizesAsShown(*prizes) : RewardSetUI::Prizes());
}

void RankingsUI_NEW::AddEntry(const RankingData::Entry& entry) {
    SceneObject& row = list->content->Child("Entry");
    row.Add<LayoutSize>(std::nullopt, 50);
    Image& ground = row.Add<Image>("interface/field");
    if (entry.isUs) ground.color = style::MARK;
    // Adds a text to this row, with `left` and `right` as distances from its edges. Only the
    // player's own row gets an outline, as its ground is coloured.
    const auto add = [&](const std::string& text, TextAlign align, float left, float right) {
        Text& label = AddLabel(row, text, 20);
        label.style.align = align;
        label.style.wraps = false;
        label.style.smallestSize = 12;
        label.outline = entry.isUs ? style::OUTLINE : 0;
        label.rect.Stretch(left, 2, right, 2);
        return &label;
    };
    constexpr float RANK = 64;
    constexpr float MEDALS = 150;  // for six digits
    constexpr float DISC = 38;
    AddRank(row, entry, RANK);
    auto& disc = row.Child("Disc").Add<PlayerDisc>(DISC);
    // The disc is centred at 64 + 19 = 83 and covers 64 to 102; the name starts 12 further on, at
    // 114.
    disc.object.Rect().SetPlace({0, 0.5F}, {RANK + DISC / 2, 0});
    disc.ShowName(PublicName(entry.userName));
    add(PublicName(entry.userName), TextAlign::START, RANK + DISC + 12, MEDALS);
    Text* medals = add(gameManager.stringFormatManager->FormatInt(entry.medals), TextAlign::RIGHT, 0, 18);
    // Ties the number to the right edge, where it takes the space from 114 to 18 before it. The
    // medal, 30 wide and centred 132 before the edge, fits between that and the name, which ends
    // at 150.
    medals->rect.SetAnchors({1, 0}, {1, 1});
    medals->rect.SetOffsetMin({-MEDALS + 36, 2});
    AddImage(row, "Medal", "icons/medal", {1, 0.5F}, {-MEDALS + 18, 0}, {30, 30}).catchesPointer = false;
}

/// The first three stand on gold, silver and bronze.
void RankingsUI_NEW::AddRank(SceneObject& row, const RankingData::Entry& entry, float width) {
    constexpr Color METALS[] = {style::MARK, Color::Hex(0xC3D0D8), Color::Hex(0xE08A4A)};
    // A listed entry shows its rank. Otherwise a percentile of 2.6 is rounded to "3%", but only if
    // there are medals and a percentile above 0; else the place stays blank.
    const std::string rank = entry.rank > 0 ? std::to_string(entry.rank)
                             : entry.medals > 0 && entry.percentile > 0
                                 ? std::to_string(std::lround(entry.percentile)) + "%"
                                 : "";
    SceneObject& place = AddRectangle(row, "Rank", {width, 46});
    place.Rect().SetPlace({0, 0.5F}, {width / 2, 0});
    // Rank 0 has to be ruled out as well as those above 3, because `rank - 1` is the index into
    // METALS.
    const bool hasMetal = entry.rank >= 1 && entry.rank <= static_cast<int>(std::size(METALS));
    if (hasMetal) AddRectangle(place, "Metal", {46, 46}).Add<Image>("interface/diamond").color = METALS[entry.rank - 1];
    Text& number = hasMetal ? AddTitle(place, rank, 20) : AddLabel(place, rank, 20);
    number.rect.Stretch(4, 4, 4, 2);
}

void RankingsUI_NEW::AddGap() {
    // Goes into the list as a row of its own, so it scrolls with the entries and is cleared with
    // them.
    Text& dots = AddLabel(*list->content, "· · ·", 24);
    dots.object.Add<LayoutSize>(std::nullopt, 34);
}

}  // namespace zandrel
