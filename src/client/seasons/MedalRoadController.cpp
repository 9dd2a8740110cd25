/*
 * Draws the medal road as a row of columns that scrolls sideways, with a milestone, a medal count
 * and often a reward in each. SetModel finds the road in the configuration and passes it to the
 * base class; ShowNodes then builds the columns from left to right. Two values run through it: the
 * highest total ever reached decides which milestones count as reached, and the present total
 * places the player's figure. Refresh writes the next goal above the road from the states of the
 * reward nodes.
 */
#include "client/seasons/MedalRoadController.h"

#include <algorithm>
#include <utility>

#include "Configuration.pb.h"

#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/app/StringFormatManager.h"
#include "client/metagame/MetagameManager.h"
#include "client/seasons/RoadLooks.h"
#include "client/ui/CurrencyChip.h"
#include "client/ui/DialogManager.h"
#include "client/ui/MetaIDItem.h"
#include "client/ui/MetaIDWidgets.h"
#include "client/ui/PanelPage.h"
#include "client/ui/ScreenLooks.h"
#include "core/LoggerBase.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "rules/configuration/ConfigurationManager.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

// Returns a pointer into the configuration, or null if it has no event with that ID.
const ::EventData::EventData* FindMedalRoad(const ConfigurationManager& configuration) {
    const auto& events = configuration.Configuration().eventdatas();
    const auto road =
        std::ranges::find(events, MetagameManager::MEDAL_ROAD, [](const auto& event) { return event.id(); });
    return road == events.end() ? nullptr : &*road;
}

}  // namespace

const Template MedalRoadController::LOOK{"MedalRoad", [](SceneObject& panel) { panel.Add<MedalRoadController>(); }};

MedalRoadController::MedalRoadController() {
    const PanelPage page = AddPanelPage(object, "MedalRoad/Title");
    AddBackdrop(object, "scenes/road").SetSiblingIndex(1);  // behind the bar
    coins = &AddCurrencyChip(page.corner, MetaID::COINS);
    gems = &AddCurrencyChip(page.corner, MetaID::GEMS);
    Button& help = AddIconButton(page.corner, "icons/help");
    help.object.Add<LayoutSize>(ICON_BUTTON_WIDTH, 48);
    help.Clicked.Add([this] { ShowInformation(); });
    AddWayToSettings(page);
    SceneObject& place = page.room.Child("Road");
    place.Rect().Stretch();
    road = &AddRoad(place);
    road->object.Rect().Stretch();  // to the edges of the screen
    // Each column is as wide as its piece of the way is long, so a gap between the columns would
    // tear the road apart.
    road->content->Get<RowLayout>().spacing = 0;
    constexpr float BELOW_THE_ARROWS = -59;
    BuildNavigation(place, BELOW_THE_ARROWS);

    SceneObject& goal = AddAt(page.room, "Goal", {0.5F, 1}, {0, -14}, {640, 52});
    Image& ground = goal.Add<Image>("interface/tab");
    ground.color = style::GLASS;
    ground.catchesPointer = false;
    AddImage(goal, "Medal", "icons/medal", {0, 0.5F}, {34, 0}, {40, 40}).catchesPointer = false;
    // The label may shrink to size 12, because the translated goal and the item's name can be
    // long.
    goalText = &AddLabel(goal, "", 20);
    goalText->style.smallestSize = 12;
    goalText->rect.Stretch(62, 4, 18, 4);
}

void MedalRoadController::SetModel(std::shared_ptr<UIModel> newModel) {
    ProgressionController::SetModel(std::move(newModel));
    const auto* event = FindMedalRoad(*Shared().configurationManager);
    // Null goes to ChooseEvent as well if there is no road, so the display is asked for only
    // behind the null check.
    ChooseEvent(event, event && event->has_medalroaddisplay(), "MedalRoadController", "MedalRoadDisplay");
}

// Reached milestones stay reached when medals are lost, since this is the maximum.
int MedalRoadController::GetProgressValue() const {
    return gameManager.metagameManager->MaxTotalMedals();
}

// Unlike the progress value this can fall, and the figure then moves back along the road.
int MedalRoadController::GetCurrentValue() const {
    return gameManager.metagameManager->GetTotalMedals();
}

Vector2 MedalRoadController::CardSize() const {
    return gameManager.screenManager->IsScreenSmall() ? Vector2{150, 156} : Vector2{178, 192};
}

/// Below the middle.
float MedalRoadController::RoadHeight() const {
    return gameManager.screenManager->IsScreenSmall() ? -56.0F : -96.0F;
}

// The layout follows the order of creation, so the closing words must be added last.
void MedalRoadController::ShowNodes() {
    for (int index = 0; index < Progression().nodes_size(); ++index)
        AddStep(index);
    AddLastWords();
}

// Builds one column: post, way to the next step, milestone, medals, perhaps the player, and the
// reward on top.
void MedalRoadController::AddStep(int index) {
    constexpr float GAP = 44;
    constexpr float MILESTONE = 52;
    const Vector2 size = CardSize();
    const auto& node = Progression().nodes(index);
    const bool isLast = index + 1 == Progression().nodes_size();
    const int value = GetProgressValue();
    SceneObject& column = road->content->Child("Step");
    column.Add<LayoutSize>(size.x + GAP, std::nullopt);
    AddImage(column, "Post", "", {0.5F, 0.5F}, {0, RoadHeight() + 50}, {16, 70}).color = Color::Hex(0x7D4627);
    float shareNow = 0;
    // The last step has no way after it, and a player standing there stays right at the milestone.
    if (!isLast) {
        const int next = Progression().nodes(index + 1).counterminimum();
        shareNow = ShareOfWay(node.counterminimum(), next, GetCurrentValue());
        // Two shares are drawn on one way: how far the player has ever come, and where they are
        // now.
        AddWay(column, {.length = size.x + GAP,
                        .share = ShareOfWay(node.counterminimum(), next, value),
                        .shareNow = shareNow,
                        .place = RoadHeight(),
                        .color = Hsv(style::BLUE, 0.8, 0.95)});
    }
    AddMilestone(column, RoadHeight(), MILESTONE, value >= node.counterminimum());
    AddMedals(column, node.counterminimum());
    // Before the first milestone CurrentStep is -1 and no column gets the figure. On a way of 178
    // + 44 = 222 a share of 0.5 puts it 111 along.
    if (CurrentStep() == index) AddPlayer(column, (size.x + GAP) * shareNow);

    // A step without a free reward keeps its milestone and medals but gets no node, so Refresh
    // never names it as a goal.
    if (!ProgressionNodeHasTrackIndex(node, MetagameManager::FREE_TRACK)) return;
    SceneObject& place = AddRectangle(column, "Reward", size);
    // Half the card's height is added, so that its lower edge stays 54 above the road at both card
    // sizes.
    place.Rect().SetAnchoredPosition({0, RoadHeight() + 54 + size.y / 2});
    AddNode(
        place.Add<NodeBehavior>(NodeBehavior::Place{node, index, MetagameManager::FREE_TRACK, isLast, false}, size));
}

void MedalRoadController::AddMedals(SceneObject& column, int medals) const {
    Image& ground = AddImage(column, "Medals", "interface/tab", {0.5F, 0.5F}, {0, RoadHeight() - 52}, {112, 34});
    ground.color = style::GLASS;
    ground.catchesPointer = false;
    AddImage(ground.object, "Medal", "icons/medal", {0, 0.5F}, {20, 0}, {30, 30}).catchesPointer = false;
    Text& number = AddLabel(ground.object, gameManager.stringFormatManager->FormatInt(medals), 20);
    number.style.smallestSize = 11;
    number.rect.Stretch(36, 2, 8, 2);
}

/// The last that the player is beyond now; -1 before the first.
int MedalRoadController::CurrentStep() const {
    // Stops at the first step that is too high, so the minimums must ascend. With 0, 50 and 120, a
    // player with 70 medals is at step 1.
    const int value = GetCurrentValue();
    int step = -1;
    while (step + 1 < Progression().nodes_size() && Progression().nodes(step + 1).counterminimum() <= value)
        ++step;
    return step;
}

/// Below the way, where they are now.
void MedalRoadController::AddPlayer(SceneObject& column, float place) const {
    // The place is measured along the way from the column's milestone, so the figure can stand
    // well to the right of its own column.
    constexpr float SIZE = 66;
    SceneObject& player = AddRectangle(column, "Player", {SIZE, SIZE});
    player.Rect().SetAnchoredPosition({place, RoadHeight() - 104});
    // Shows the guardian the player has chosen at the moment the road is built.
    player.Add<MetaIDItem>(Shared().configurationManager->GetMetaID(gameManager.desiredPlayerType));
    player.Add<MetaIDImage>();
    Text& medals = AddTitle(player, gameManager.stringFormatManager->FormatInt(GetCurrentValue()), 20);
    medals.color = style::MARK;
    medals.rect.SetPlace({0.5F, 0}, {0, -12});
}

/// The last step comes again and again.
void MedalRoadController::AddLastWords() {
    const int steps = Progression().nodes_size();
    // The difference below needs two steps; roads with fewer than three get no closing words.
    if (steps < 3) return;
    SceneObject& column = road->content->Child("LastWords");
    column.Add<LayoutSize>(260, std::nullopt);
    Text& words = AddLabel(column, "", 20);
    words.rect.SetSize({220, 200});
    words.rect.SetAnchoredPosition({0, RoadHeight() + 140});
    const int last = Progression().nodes(steps - 1).counterminimum();
    // If the last two steps lie at 900 and 1000, the text gets 100 for each further reward and
    // 1000 for the end of the road.
    words.SetText(Translate(object, "Event/Progression/LastNode",
                            {{"deltaMedals", std::to_string(last - Progression().nodes(steps - 2).counterminimum())},
                             {"maxMedals", gameManager.stringFormatManager->FormatInt(last)}}));
}

void MedalRoadController::Refresh() {
    // The nodes were added from left to right, so the first that cannot be claimed yet is the
    // nearest goal.
    const auto next = std::ranges::find(nodes, NodeBehavior::NodeState::UNCLAIMABLE, &NodeBehavior::State);
    // Hides the whole tab, not only its text, when no goal is left, and shows it again when there
    // is one.
    goalText->object.Parent()->SetActive(next != nodes.end());
    if (next == nodes.end()) return;
    // Counted from the present medals: a goal of 500 at 430 leaves 70. The limit below keeps the
    // number from going under zero.
    const int missing = GoalOf(**next) - GetCurrentValue();
    const std::string name =
        Translate(object, LocalizationManager::MakeMetaNameLocID((*next)->GetMetaID(), *Shared().configurationManager));
    goalText->SetText(
        Translate(object, "MedalRoad/Goal",
                  {{"medals", gameManager.stringFormatManager->FormatInt(std::max(missing, 0))}, {"itemName", name}}));
}

void MedalRoadController::ShowInformation() const {
    gameManager.dialogManager->Tell("MedalRoad/InfoDialog/Title", "MedalRoad/InfoDialog/Message");
}

// Looks through the free rewards of each step, and says no for any item if there is no road. Paid
// rewards are not searched.
bool RequiresMedalsToUnlock(GameManager& hub, MetaID item) {
    const auto* road = FindMedalRoad(*hub.sharedGameManager->configurationManager);
    return road && std::ranges::any_of(road->progressioneventdata().nodes(), [item](const auto& node) {
               return std::ranges::any_of(node.freecredit(),
                                          [item](const auto& credit) { return credit.metaid() == item; });
           });
}

}  // namespace zandrel
