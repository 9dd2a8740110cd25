#include <algorithm>

#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalizedBehaviour.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/ui/ModePictures.h"
#include "client/lobby/ModeSelectionController.h"
#include "client/ui/BasicButton.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

constexpr float CARD_WIDTH = 250;
constexpr Color AVAILABLE = Hsv(style::GOLD, 0.8, 0.8);

struct CardLook {
    NetworkRoomMode mode;
    const char* line;  // what it is about
    Color ground;
    const char* left;
    const char* right;
};
constexpr CardLook CARDS[] = {
    {NetworkRoomMode::ROYALE_MODE, "Lobby/ModeSelection/Royale", Color::Hex(0xE8483F), "guardians/warrior",
     "guardians/ninja"},
    {NetworkRoomMode::HOLD_THE_GOLD, "Lobby/ModeSelection/Gold", Color::Hex(0xF0A92E), "guardians/rogue",
     "guardians/mechanic"},
    {NetworkRoomMode::DEFENSE, "Lobby/ModeSelection/Defense", Color::Hex(0x3F93E0), "guardians/archer",
     "guardians/shaman"},
    {NetworkRoomMode::RVB, "Lobby/ModeSelection/RedAndBlue", Color::Hex(0x8A5BD6), "guardians/falconer",
     "guardians/reaper"},
};

const char* TeamText(const ModeInformation& mode) {
    if (mode.roomMode == NetworkRoomMode::DEFENSE) return "Lobby/ModeSelection/Together";
    switch (mode.teamSize) {
        case 1:
            return "Lobby/ModeSelection/Solo";
        case 2:
            return "Lobby/ModeSelection/Duo";
        case 3:
            return "Lobby/ModeSelection/Trio";
        default:
            return "Lobby/ModeSelection/Camps";
    }
}

void AddFigure(SceneObject& picture, const char* drawing, float x, float height, bool facesLeft) {
    SceneObject& figure = AddRectangle(picture, "Guardian", {height, height});
    figure.Rect().SetAnchors({0.5F, 0});
    figure.Rect().SetPivot({0.5F, 0});
    figure.Rect().SetAnchoredPosition({x, 14});
    figure.Add<FigureImage>(drawing).GetFigure().facesLeft = facesLeft;
}

}  // namespace

const Template ModeSelectionController::LOOK{
    "ModeSelection", [](SceneObject& content) { content.Add<ModeSelectionController>().Build(); }};

void ModeSelectionController::Build() {
    auto& row = object.Add<RowLayout>(style::GAP);
    row.align = LayoutAlign::START;
    row.padding = LayoutGroup::Padding::All(20);
    const std::vector<ModeInformation> offered = gameManager.lobbyUIManager->OfferedModes();
    for (const CardLook& look : CARDS) {
        std::vector<ModeInformation> modes;
        std::ranges::copy_if(offered, std::back_inserter(modes),
                             [&look](const ModeInformation& mode) { return mode.roomMode == look.mode; });
        if (!modes.empty()) AddCard(object, look.mode, modes);
    }
}

void ModeSelectionController::AddCard(SceneObject& row, NetworkRoomMode roomMode,
                                      const std::vector<ModeInformation>& modes) {
    const CardLook& look = *std::ranges::find(CARDS, roomMode, &CardLook::mode);
    SceneObject& card = row.Child("Card");
    card.Add<Image>("interface/panel");
    card.Add<LayoutSize>(CARD_WIDTH, 404);
    auto& column = card.Add<ColumnLayout>(8);
    column.align = LayoutAlign::FILL;
    column.padding = {8, 12, 8, 8};

    SceneObject& picture = card.Child("Picture");
    picture.Add<LayoutSize>(std::nullopt, 148);
    picture.Add<Image>("interface/tab").color = look.ground;
    AddFigure(picture, look.right, 42, 104, true);
    AddFigure(picture, look.left, -40, 116, false);
    SceneObject& sign = AddRectangle(picture, "Sign", {46, 46});
    sign.Rect().SetAnchors({0, 1});
    sign.Rect().SetAnchoredPosition({26, -26});
    sign.Add<Image>(PictureOfMode(roomMode));

    Text& name = AddLabel(card, "", 21);
    name.style.smallestSize = 14;
    name.object.Add<LumoLocalizedText>(gameManager.localizationManager->MakeModeNameLocId(roomMode, 1));
    Text& line = AddLabel(card, "", style::SMALL_SIZE);
    line.color = style::FAINT_TEXT;
    line.object.Add<LumoLocalizedText>(look.line);

    const ModeInformation chosen = gameManager.lobbyUIManager->DesiredMode();
    for (const ModeInformation& mode : modes) {
        BasicButton& button = AddBasicButton(card, "", mode == chosen ? style::MAIN_BUTTON : AVAILABLE);
        button.object.Add<LayoutSize>(std::nullopt, 54);
        button.label.object.Add<LumoLocalizedText>(TeamText(mode));
        button.SetClickCallback([this, mode] { ApplyConfig(mode); });
    }
}

}  // namespace zandrel
