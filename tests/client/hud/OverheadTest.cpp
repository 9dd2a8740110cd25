/*
 * Checks what floats above creatures and buildings: health and shield bars, names, emotes, damage
 * numbers and offered actions. A test puts an object into the scene, tells it new statistics and
 * lets time run, then reads the panel or bar that the hub keeps for that object. Time matters in
 * many of them, since bars fade, emotes expire and panels return to a pool only as the scene runs.
 */
#include "HudTest.h"
#include "client/effects/PolishManager.h"
#include "client/hud/HealthBar.h"
#include "client/hud/MovingObjectUI.h"
#include "client/hud/OverheadPanels.h"
#include "client/hud/ResourceUI.h"
#include "client/objects/BuildableBehavior.h"
#include "client/objects/GraphicsHandler.h"
#include "client/ui/Bar.h"
#include "engine/scene/Rectangle.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "rules/configuration/GameData.h"

namespace zandrel {
namespace {

struct OverheadTest : HudTest {
    // Follows the object put last and dereferences the result, so it may be used only while that
    // object has a panel. After a deletion the tests ask FindPanel itself.
    MovingObjectUI& Panel() const { return *hub->overheadPanels->FindPanel(lastID); }
    bool ShowsHealth() const { return Panel().health->object.IsActive(); }
};

TEST_F(OverheadTest, ACreatureShowsItsHealthOnlyWhileItIsHurt) {
    Put(ObjectType::CREEP_WARRIOR);
    const float whole = hub->sharedGameManager->gameData->GetStartHealthForObjectType(ObjectType::CREEP_WARRIOR, 1);
    EXPECT_FALSE(ShowsHealth());
    Tell(StatisticType::HEALTH, whole / 2);
    EXPECT_TRUE(ShowsHealth());
    EXPECT_FLOAT_EQ(Panel().health->Share(), 0.5F);
    // The pale part trails the real share: it is still 1 right after the blow and has come down to
    // 0.5 when 0.9 seconds have passed.
    EXPECT_FLOAT_EQ(Panel().health->PaleShare(), 1) << "What was just lost stays pale";
    Run(0.9);
    EXPECT_FLOAT_EQ(Panel().health->PaleShare(), 0.5F);
    Tell(StatisticType::HEALTH, whole);
    EXPECT_FALSE(ShowsHealth());
}

// The first shield value becomes the full measure, so 50 after 200 covers 50 / 200 = 0.25. Falling
// to zero ends that measure, and a new shield of 80 is whole again instead of 80 / 200.
TEST_F(OverheadTest, AShieldIsMeasuredByWhatItBeganWith) {
    Put(ObjectType::WARRIOR);
    Tell(StatisticType::SHIELD, 200);
    Tell(StatisticType::SHIELD, 50);
    EXPECT_FLOAT_EQ(Panel().health->cover, 0.25F);
    Tell(StatisticType::SHIELD, 0);
    EXPECT_FLOAT_EQ(Panel().health->cover, 0);
    Tell(StatisticType::SHIELD, 80);
    EXPECT_FLOAT_EQ(Panel().health->cover, 1);
}

TEST_F(OverheadTest, ALevelRisesWithThePowerOrbs) {
    hub->sharedGameManager->useSimplifiedControls = true;
    Put(ObjectType::WARRIOR);
    // Only the end of the text is compared, so whatever stands before the number may change.
    EXPECT_TRUE(Panel().levelText->GetText().ends_with("1"));
    Tell(StatisticType::LEVEL, 4);
    EXPECT_TRUE(Panel().levelText->GetText().ends_with("4"));
}

TEST_F(OverheadTest, APanelOfThePoolKeepsNothingOfItsLastOwner) {
    Put(ObjectType::WARRIOR);
    Tell(StatisticType::GOLD, 12);
    Tell(StatisticType::SHIELD, 50);
    Panel().ShowCrown();
    Panel().SetEmoteImage(MetaID::EMOTE_DEFAULT_GG);
    Run(0.2);
    // Kept for its address only, to recognise the same panel when it is handed out again.
    const MovingObjectUI* before = &Panel();
    Delete();
    // The panel needs this time to be released; afterwards the deleted object has none.
    Run(2);
    EXPECT_FALSE(hub->overheadPanels->FindPanel(lastID));
    Put(ObjectType::CREEP_WARRIOR);
    // Without this the checks below would prove nothing, because a fresh panel has no crown, emote
    // or shield to forget.
    ASSERT_EQ(&Panel(), before);
    Run(0.1);
    EXPECT_FALSE(Panel().icons->IsActive());
    EXPECT_FALSE(Panel().speech->object.IsActive());
    EXPECT_EQ(Panel().health->cover, 0);
}

TEST_F(OverheadTest, WhatWasSaidIsOldWhenItsSpeakerIsSeenAgain) {
    SceneObject& speaker = Put(ObjectType::WARRIOR);
    Panel().SetEmoteImage(MetaID::EMOTE_DEFAULT_GG);
    Run(1);
    EXPECT_EQ(Panel().speech->alpha, 1);
    // The emote is still fully opaque when the graphics go off. Its time must not stand still
    // meanwhile: five seconds later the bubble itself has to be inactive.
    speaker.Get<GraphicsHandler>().DisableGraphics();
    Run(5);
    EXPECT_FALSE(Panel().speech->object.IsActive());
}

TEST_F(OverheadTest, NamesOfFriendsWhoWalkSideBySideDoNotOverlap) {
    const auto put = [&](const char* name, KessVec2 place) {
        Put(ObjectType::WARRIOR, place);
        Panel().SetPlayerNameText(name);
        // The panel is fetched at once because Panel() moves on to the next object with each Put.
        return &Panel();
    };
    // Three friends stand 0.4 apart in x and almost level, too close for their long names. The
    // fourth is far away, at the same y as the first, and serves as the measure of an unmoved
    // name.
    const std::vector<MovingObjectUI*> friends{put("Maximilian", {4, 3}), put("Wilhelmina", {4.4F, 2.95F}),
                                               put("Konstantin", {4.8F, 2.9F}), put("Far away", {12, 3})};
    Run(0.5);
    const auto areaOf = [](const MovingObjectUI* panel) {
        const auto corners = panel->playerNameText->object.Rect().WorldCorners();
        // Each area shrinks a little, so that names which merely touch do not count as
        // overlapping.
        return Rectangle::Between(corners[0], corners[2]).Grown(-0.01F);
    };
    for (const MovingObjectUI* one : friends) {
        for (const MovingObjectUI* other : friends)
            EXPECT_TRUE(one == other || !areaOf(one).Overlaps(areaOf(other)))
                << one->playerNameText->GetText() << " and " << other->playerNameText->GetText();
    }
    // The first name and the distant one belong to the same y, so equal heights show that making
    // room has not moved the first.
    EXPECT_FLOAT_EQ(areaOf(friends[0]).y, areaOf(friends[3]).y) << "nobody is close to either";
}

TEST_F(OverheadTest, TwoHitsAtOnceAreReadAsTwoNumbers) {
    // Both hits are at the same height and only 0.3 apart in x, so the second number has to be
    // raised by more than 0.25 to stay readable.
    hub->polishManager->SpawnDamageNumber(12, {3, 3}, false, WHITE);
    hub->polishManager->SpawnDamageNumber(100, {3.3F, 3}, false, WHITE);
    std::vector<float> heights;
    hub->polishManager->object.ForEachBelow<Text>(SceneObject::Finding::ACTIVE, [&heights](const Text& number) {
        heights.push_back(number.transform.Position().y);
    });
    // Has to stop the test if it fails, since both entries are read by index next.
    ASSERT_EQ(heights.size(), 2U);
    EXPECT_GT(heights[1] - heights[0], 0.25F);
}

TEST_F(OverheadTest, BarsOfBuildingsComeWithTheFirstBlowAndGoWithTheBuilding) {
    auto& turret = *Put(ObjectType::TURRET).Find<BuildableBehavior>();
    const float whole = turret.MaxHealth();
    Tell(StatisticType::HEALTH, whole / 4);
    HealthBar* bar = hub->overheadPanels->GetBar(turret);
    ASSERT_TRUE(bar);
    EXPECT_TRUE(bar->health->object.IsActive());
    EXPECT_FLOAT_EQ(bar->health->Share(), 0.25F);
    Tell(StatisticType::HEALTH, whole);
    EXPECT_FALSE(bar->health->object.IsActive());
    Delete();
    Run(0.1);
    // The bar is read after its building is gone, so it is switched off and not destroyed with it.
    EXPECT_FALSE(bar->object.IsActive());
}

TEST_F(OverheadTest, ABarStandsOverTheMiddleOfWhatIsTwoCellsWide) {
    // The second value is the expected distance in x from the building's position to its bar. Over
    // two cells the middle lies half a cell further, hence 0.5 for the main tower.
    for (const auto& [type, fromCell] : {std::pair(ObjectType::TURRET, 0.0F), {ObjectType::MAIN_TOWER, 0.5F}}) {
        SceneObject& building = Put(type);
        const HealthBar* bar = hub->overheadPanels->GetBar(*building.Find<BuildableBehavior>());
        ASSERT_TRUE(bar);
        Run(0.1);
        EXPECT_FLOAT_EQ(bar->transform.Position().x - building.transform.Position().x, fromCell);
        Delete();
    }
}

TEST_F(OverheadTest, WhatCanBeDoneIsOfferedForFiveSeconds) {
    auto& turret = *Put(ObjectType::TURRET).Find<BuildableBehavior>();
    HealthBar& bar = *hub->overheadPanels->GetBar(turret);
    // A cost of 0 hides the amount but leaves the picture of the resource. The action is still
    // there after 4.9 seconds and gone after 5.1.
    bar.ShowAction("Upgrade", 0, StatisticType::GOLD);
    EXPECT_TRUE(Sees("Upgrade"));
    EXPECT_FALSE(bar.actionCost->amountText->object.IsActiveInHierarchy());
    EXPECT_TRUE(bar.actionCost->resourceImage->object.IsActiveInHierarchy());
    Run(4.9);
    EXPECT_TRUE(bar.IsActionVisible());
    Run(0.2);
    EXPECT_FALSE(bar.IsActionVisible());
}

}  // namespace
}  // namespace zandrel
