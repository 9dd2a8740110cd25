/*
 * Shows the mode that is to be played next, on a button that runs the given callback when clicked.
 * The constructor lays out the parts with empty texts, and Refresh fills them from the lobby's
 * desired mode whenever the button is enabled and after a change of mode, screen size or language.
 * Refresh works everything out anew, so it does not matter which of these changes comes first.
 */
#include "client/lobby/ModeSelectionButtonUI_NEW.h"

#include <utility>

#include "client/app/ButtonSound.h"
#include "client/app/GameManager.h"
#include "client/app/LocalizationManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/lobby/LobbyModes.h"
#include "client/lobby/LobbyUIManager.h"
#include "client/quests/QuestsButton.h"
#include "client/ui/ModePictures.h"
#include "engine/draw/SpriteIndex.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "rules/match/SharedGameManager.h"

namespace zandrel {

namespace {

constexpr float LEFT = 55;    // of the texts
constexpr float RIGHT = 28;   // beside them
constexpr float MEMBER = 20;  // a face

}  // namespace

ModeSelectionButtonUI_NEW::ModeSelectionButtonUI_NEW(std::function<void()> onClicked) {
    object.Add<Image>("interface/panel");
    object.Add<Button>().Clicked.Add(std::move(onClicked));
    object.Add<ButtonSound>(*gameManager.audioManager);
    modeIcon = &AddImage(object, "Icon", "", {0, 0.5F}, {30, 1}, {46, 46});
    modeText = &AddLabel(object, "", 19);
    modeText->style.align = TextAlign::START;
    modeText->style.smallestSize = 12;
    // The upper line, 29 from the bottom. The stage's name and the faces share the place below it,
    // and Refresh sees to it that only one of them is used.
    modeText->rect.Stretch(LEFT, 29, RIGHT, 7);
    stageNameText = &AddLabel(object, "", style::SMALL_SIZE);
    stageNameText->style.align = TextAlign::START;
    stageNameText->style.smallestSize = 10;
    stageNameText->color = style::FAINT_TEXT;
    stageNameText->rect.Stretch(LEFT, 9, RIGHT, 36);
    for (std::size_t member = 0; member < teammates.size(); ++member) {
        // Centres of the faces, with 3 between their edges: 55 + 10 = 65 for the first, then 88,
        // 111, 134 and 157.
        const float place = LEFT + MEMBER / 2 + (MEMBER + 3) * static_cast<float>(member);
        Image& face = AddImage(object, "Icon", "icons/players", {0, 0}, {place, 20}, {MEMBER, MEMBER});
        // Lets a click on a face go through to the button.
        face.catchesPointer = false;
        teammates[member] = &face.object;
    }
    AddImage(object, "Icon", "interface/arrow", {1, 0.5F}, {-17, 1}, {32, 32}).catchesPointer = false;
    questButton = &AddQuestsButton(object, {-14, -4});
}

void ModeSelectionButtonUI_NEW::OnCreated() {
    // The mode that comes with the event is left aside, as Refresh asks the lobby itself.
    choices = gameManager.RoomModeChangedEvent.Subscribe([this](const ModeInformation&) { Refresh(); });
    sizes = gameManager.screenManager->ScreenResolutionChangedEvent.Subscribe([this](auto...) { Refresh(); });
    languages = gameManager.lumoLocalization.OnLocalizationChanged.Subscribe([this] { Refresh(); });
}

void ModeSelectionButtonUI_NEW::Refresh() {
    const LocalizationManager& names = *gameManager.localizationManager;
    const ModeInformation mode = gameManager.lobbyUIManager->DesiredMode();
    modeIcon->sprite = scene.sprites.Find(GetIconForRoomMode(mode.roomMode));
    questButton->SetGameMode(Shared().DesiredGameModeForRoomMode(mode.roomMode));
    const bool hasStage = mode.roomMode == NetworkRoomMode::DEFENSE;
    // A defense without a stage of its own stands for the next one. That may be empty too, and
    // then the mode's name is kept.
    const std::string stage = mode.stageId.empty() ? gameManager.lobby->modes->NextStageId() : mode.stageId;
    const std::string stageName = hasStage && !stage.empty() ? Translate(object, names.MakeStageNameLocId(stage)) : "";
    // On a phone one name has both lines: the mode's where a single face says little, and that of a stage, whose mode
    // the picture tells.
    const bool isSmall = gameManager.screenManager->IsScreenSmall();
    // On a small screen a defense with a known stage has just the stage's name over both lines,
    // and a team of one just the mode's. A team of three keeps the mode in the upper line, with
    // three faces below.
    const bool isLong = isSmall && (hasStage || mode.teamSize == 1);
    const bool isStageAlone = isSmall && !stageName.empty();
    modeText->SetText(isStageAlone ? stageName : Translate(object, names.MakeModeNameLocId(mode.roomMode, 0)));
    stageNameText->SetText(isStageAlone ? "" : stageName);
    modeText->rect.Stretch(LEFT, isLong ? 9 : 29, RIGHT, 7);
    // A team of more than five would still show five faces.
    for (std::size_t member = 0; member < teammates.size(); ++member)
        teammates[member]->SetActive(!hasStage && !isLong && static_cast<int>(member) < mode.teamSize);
}

}  // namespace zandrel
