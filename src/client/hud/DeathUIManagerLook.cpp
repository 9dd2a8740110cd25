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

}  // namespace

void DeathUIManager::Build() {
    visibility = &object.Add<ElementGroup>();
    AddShade(object, 0.5F);
    object.Add<LayoutSize>(584, 520);

    SceneObject& card = AddRectangle(object, "Card", {584, 356});
    card.Rect().SetAnchoredPosition({0, 34});
    card.Add<Image>("interface/sheet");
    auto& column = card.Add<ColumnLayout>(20);
    column.padding = {24, 22, 24, 52};
    column.spread = LayoutAlign::MIDDLE;

    SceneObject& killer = card.Child("Killer");
    killer.Add<ColumnLayout>();
    Text& caption = AddLabel(killer, "");
    caption.color = style::FAINT_TEXT;
    killedByText = &caption.object.Add<LumoLocalizedText>("RoundEnd/EliminatedBy");
    killerNameText = &AddLabel(killer, "", 36);
    killerNameText->color = OPPONENT;
    killerNameText->outline = 3.5F;

    SceneObject& how = card.Child("How");
    how.Add<RowLayout>(40);
    guardianGroup = &AddRectangle(how, "Guardian", {116, 116});
    guardianGroup->Add<Image>("interface/round").color = Hsv(style::TEAL, 0.8, 0.6);
    killedByGuardianImage =
        &AddRectangle(*guardianGroup, "Face", {88, 88}).Add<FigureImage>("", FigureImage::Part::HEAD);
    abilityGroup = &AddRectangle(how, "Ability", {100, 100});
    abilityGroup->Add<Image>("interface/round").color = Hsv(260, 0.8, 0.6);
    killedByAbilityImage = &AddRectangle(*abilityGroup, "Icon", {68, 68}).Add<Image>();

    statsGroup = &card.Child("Stats");
    statsGroup->Add<RowLayout>(16);
    rankText = &AddFigure(*statsGroup, "icons/crown", FIGURE_SIZE);
    eliminationsText = &AddFigure(*statsGroup, "icons/skull", FIGURE_SIZE);
    itemsBuiltText = &AddFigure(*statsGroup, "icons/abilities/wall", FIGURE_SIZE);

    Button& report = AddIconButton(object, "icons/flag");
    report.object.Rect().SetAnchoredPosition({252, 172});
    report.Clicked.Add([this] { ShowSettingsDialog(gameManager, SettingsUIState::Report); });
    reportButton = &report.object;

    AddRibbon(object, "RoundEnd/YouAreOut", 440, "interface/ribbon-grey").Rect().SetAnchoredPosition({0, 212});

    SceneObject& buttons = AddRectangle(object, "Buttons", {584, 78});
    buttons.Rect().SetAnchoredPosition({0, -196});
    buttons.Add<RowLayout>(style::GAP).align = LayoutAlign::FILL;
    lobbyButton = &AddWideButton(buttons, "Generic/Lobby", 1);
    lobbyButton->SetSound(SoundType::UI_HOME_BUTTON);
    lobbyButton->SetClickCallback([this] { OnLobbyButton(); });
    AddWideButton(buttons, "RoundEnd/Watch", 1).SetClickCallback([this] { OnContinueButton(); });
    AddWideButton(buttons, "RoundEnd/PlayAgain", 1.6F, style::MAIN_BUTTON).SetClickCallback([this] {
        OnPlayAgainButton();
    });
}

}  // namespace zandrel
