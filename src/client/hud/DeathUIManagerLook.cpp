/*
 * Lays out the death panel and switches it between a large and a small size. Build creates the
 * parts once and stores pointers to those that the rest of the class fills, hides or moves.
 * ShowSize then rearranges these same parts according to isMaximized, so it can run only after
 * Build has made them; Build calls it last to give the card its first size.
 */
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/hud/DeathUIManager.h"
#include "client/settings/SettingsUI.h"
#include "client/ui/BasicButton.h"
#include "client/ui/ScreenLooks.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr Color OPPONENT = Color::Hex(0xFF8D80);

constexpr Vector2 FIGURE_SIZE{156, 54};

constexpr float CARD_WIDTH = 584;
// The card stands on this line and grows upwards from it: at its large height of 356 it ends at
// 212, where the title is placed. The buttons below reach up to -196 + 39 = -157, which leaves 13
// between them and the card.
constexpr float CARD_BOTTOM = -144;

/// A round one on the corner of the card, with a minus that becomes a plus.
Button& AddSizeButton(SceneObject& card, SceneObject*& stroke) {
    constexpr float SIZE = 52;
    SceneObject& made = AddAt(card, "Size", {1, 1}, {SIZE / 2 - 8, SIZE / 2 - 8}, {SIZE, SIZE});
    made.Add<Image>("interface/round").color = Hsv(style::BLUE, 0.5, 0.55);
    // The lying line is made first and the upright one last, so stroke ends up pointing to the
    // upright one. Hiding that leaves a minus.
    for (const float degrees : {0.0F, 90.0F}) {
        auto& line = AddRectangle(made, "Line", {26, 6}).Add<Image>("interface/pill");
        line.borderPixelsPerUnit = 6;
        // Otherwise the line would catch the pointer in place of the button it lies on.
        line.catchesPointer = false;
        line.object.transform.SetLocalRotation(degrees);
        stroke = &line.object;
    }
    return made.Add<Button>();
}

}  // namespace

void DeathUIManager::Build() {
    visibility = &object.Add<ElementGroup>();
    AddShade(object, 0.5F);
    // AddShade makes the child of this name, so the search must come after it.
    shade = object.FindChild("Shade");
    object.Add<LayoutSize>(CARD_WIDTH, 520);

    cardGround = &AddRectangle(object, "Card", {});
    cardGround->Rect().SetPivot({0.5F, 0});
    cardGround->Rect().SetAnchoredPosition({0, CARD_BOTTOM});
    cardGround->Add<Image>("interface/sheet");
    SceneObject& card = cardGround->Child("Content");
    auto& column = card.Add<ColumnLayout>(20);
    column.spread = LayoutAlign::MIDDLE;

    killer = &card.Child("Killer");
    // Two layouts share this object, and ShowSize keeps just one of them enabled: the column when
    // large, with the name under the caption, and the row when small, with both side by side.
    killer->Add<ColumnLayout>();
    killer->Add<RowLayout>(style::GAP);
    Text& caption = AddLabel(*killer, "");
    caption.color = style::FAINT_TEXT;
    // UpdateKillerName swaps this translation when it was poison or nobody.
    killedByText = &caption.object.Add<LumoLocalizedText>("RoundEnd/EliminatedBy");
    killerNameText = &AddLabel(*killer, "", 36);
    killerNameText->color = OPPONENT;
    killerNameText->outline = 3.5F;

    how = &card.Child("How");
    how->Add<RowLayout>(40);
    guardianGroup = &AddRectangle(*how, "Guardian", {116, 116});
    guardianGroup->Add<Image>("interface/round").color = Hsv(style::TEAL, 0.8, 0.6);
    killedByGuardianImage =
        &AddRectangle(*guardianGroup, "Face", {88, 88}).Add<FigureImage>("", FigureImage::Part::HEAD);
    abilityGroup = &AddRectangle(*how, "Ability", {100, 100});
    abilityGroup->Add<Image>("interface/round").color = Hsv(260, 0.8, 0.6);
    killedByAbilityImage = &AddRectangle(*abilityGroup, "Icon", {68, 68}).Add<Image>();

    statsGroup = &card.Child("Stats");
    statsGroup->Add<RowLayout>(16);
    rankText = &AddFigure(*statsGroup, "icons/crown", FIGURE_SIZE);
    eliminationsText = &AddFigure(*statsGroup, "icons/skull", FIGURE_SIZE);
    itemsBuiltText = &AddFigure(*statsGroup, "icons/abilities/wall", FIGURE_SIZE);

    title = &AddRibbon(object, "RoundEnd/YouAreOut", 440, "interface/ribbon-grey");
    title->Rect().SetAnchoredPosition({0, 212});
    // As a child of the card it keeps to the upper corner when the card changes its height.
    AddSizeButton(*cardGround, growSign).Clicked.Add([this] { OnMinMaxButtonClicked(); });

    constexpr float HEIGHT = 78;
    constexpr float BUTTONS_Y = -196;
    BasicButton& report = AddBasicButton(object, "", style::DANGER);
    report.object.Rect().SetSize({HEIGHT, HEIGHT});
    // Half the row and half this button make 331, which sets the button flush against the row's
    // left end; the gap then moves it clear.
    report.object.Rect().SetAnchoredPosition({-(CARD_WIDTH + HEIGHT) / 2 - style::GAP, BUTTONS_Y});
    AddImage(report.object, "Icon", "icons/flag", {0.5F, 0.5F}, {0, 3}, {44, 44}).catchesPointer = false;
    report.SetClickCallback([this] { ShowSettingsDialog(gameManager, SettingsUIState::Report); });
    reportButton = &report.object;

    SceneObject& buttons = AddRectangle(object, "Buttons", {CARD_WIDTH, HEIGHT});
    // MinimizedOffsetY holds the lower edge of this row, -196 - 39 = -235, as a number of its own.
    buttons.Rect().SetAnchoredPosition({0, BUTTONS_Y});
    buttons.Add<RowLayout>(style::GAP).align = LayoutAlign::FILL;
    lobbyButton = &AddWideButton(buttons, "Generic/Lobby", 1);
    lobbyButton->SetSound(SoundType::UI_HOME_BUTTON);
    lobbyButton->SetClickCallback([this] { OnLobbyButton(); });
    AddWideButton(buttons, "RoundEnd/Watch", 1).SetClickCallback([this] { OnContinueButton(); });
    AddWideButton(buttons, "RoundEnd/PlayAgain", 1.6F, style::MAIN_BUTTON).SetClickCallback([this] {
        OnPlayAgainButton();
    });
    // Until here the card has no size and both layouts of killer are as they were added.
    ShowSize();
}

/// Small, it only says who it was and how far the player came, and covers nobody in the middle of a phone.
void DeathUIManager::ShowSize() {
    constexpr float LARGE = 356;
    constexpr float SMALL = 138;
    constexpr float BELOW_RIBBON = 52;
    for (SceneObject* part : {shade, title, how})
        part->SetActive(isMaximized);
    growSign->SetActive(!isMaximized);
    killer->Get<ColumnLayout>().SetEnabled(isMaximized);
    killer->Get<RowLayout>().SetEnabled(!isMaximized);
    cardGround->Rect().SetSize({CARD_WIDTH, isMaximized ? LARGE : SMALL});
    SceneObject& content = *killer->Parent();
    content.Get<ColumnLayout>().spacing = isMaximized ? 20 : 8;
    // The large size keeps more room at the top for the title's ribbon, which the small one hides.
    content.Rect().Stretch(24, isMaximized ? 22 : 14, 24, isMaximized ? BELOW_RIBBON : 14);
}

}  // namespace zandrel
