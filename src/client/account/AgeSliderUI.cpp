/*
 * Lays out the dialog that asks for the age, and handles the answer. The template LOOK wires the
 * slider and the button to the methods: moving the slider redraws the dialog from its value, the
 * button closes it only with an age chosen, and OnClose stores the age and passes it on. The
 * lowest value of the slider stands for no choice yet, so closing there counts as not having said.
 */
#include "client/account/AgeSliderUI.h"

#include <algorithm>
#include <utility>

#include "accounts/CustomMetricsManager.h"
#include "client/account/SingularManager.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/ui/BasicButton.h"
#include "client/ui/Closeable.h"
#include "client/ui/DialogFrame.h"
#include "client/ui/DialogLooks.h"
#include "client/ui/DialogManager.h"
#include "core/EventParameters.h"
#include "engine/figures/FigureImage.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace zandrel {

namespace {

// Where the slider starts its range, and not an answer: the youngest age that can be accepted is
// 5.
constexpr int YOUNGEST = 4;
constexpr int OLDEST = 40;  // and above
constexpr float AGE_SIZE = 60;
constexpr float FACE_SIZE = 96;

// 39 gives "39" and 40 gives "40+".
std::string TextOf(int age) {
    return std::to_string(age) + (age == OLDEST ? "+" : "");
}

void AddEnds(SceneObject& content) {
    SceneObject& ends = content.Child("Ends");
    ends.Add<RowLayout>().spread = LayoutAlign::FILL;
    for (const int age : {YOUNGEST, OLDEST})
        AddLabel(ends, TextOf(age), style::SMALL_SIZE).color = style::FAINT_TEXT;
}

}  // namespace

const Template AgeSliderUI::LOOK{
    "AgeDialog", [](SceneObject& content) {
        AddDialogColumn(content, style::FORM_WIDTH).spacing = 8;
        auto& dialog = content.Add<AgeSliderUI>();
        // Has to rise by age and end with OLDEST, since the first entry that is not below the age
        // is taken: 12 shows the archer, 13 the rogue, 18 the warrior and 30 the wizard.
        dialog.CharacterSprites = {
            {12, "guardians/archer"}, {17, "guardians/rogue"}, {29, "guardians/warrior"}, {OLDEST, "guardians/wizard"}};
        dialog.characterImage =
            &AddRectangle(content, "Character", {FACE_SIZE, FACE_SIZE}).Add<FigureImage>("", FigureImage::Part::HEAD);
        dialog.ageLabel = &AddTitle(content, "", AGE_SIZE);
        dialog.ageLabel->color = style::MARK;
        dialog.ageSlider = &AddSlider(content);
        dialog.ageSlider->wholeNumbers = true;
        dialog.ageSlider->SetRange(YOUNGEST, OLDEST);
        // The handler uses errorLabel and acceptButton, which are set further down, so nothing may
        // move the slider before that.
        dialog.ageSlider->Changed.Add([&dialog](float) { dialog.OnSliderValueChanged(); });
        AddEnds(content);
        dialog.errorLabel = &AddDialogText(content);
        dialog.acceptButton =
            AddDialogButtons(content, {{Translate(content, "LoginRegister/AgeDialog/Next"), style::MAIN_BUTTON}})[0];
        dialog.acceptButton->SetClickCallback([&dialog] { dialog.OnAcceptButtonClicked(); });
        // Fills in the labels, the face and the colour of the button for the first time, now that
        // all of them exist.
        dialog.OnSliderValueChanged();
    }};

int AgeSliderUI::Age() const {
    // The slider keeps to whole numbers, so the cast cuts nothing off.
    return static_cast<int>(ageSlider->Value());
}

void AgeSliderUI::OnSliderValueChanged() {
    const bool isChosen = Age() > YOUNGEST;
    ageLabel->SetText(TextOf(Age()));
    const auto character = std::find_if(CharacterSprites.begin(), CharacterSprites.end(),
                                        [this](const CharacterAgeSprite& each) { return each.age >= Age(); });
    if (character != CharacterSprites.end()) characterImage->SetDrawing(character->sprite);
    // Only the colour changes. A click at the lowest age still gets to OnAcceptButtonClicked,
    // which shows why it is refused.
    acceptButton->SetColor(isChosen ? style::MAIN_BUTTON : Hsv(0, 0, 0.6));
    // Also puts the reason back after an error, as soon as the slider moves.
    errorLabel->SetText(Translate(object, "LoginRegister/AgeDialog/Reason"));
    errorLabel->color = style::FAINT_TEXT;
}

std::string AgeSliderUI::KeyOfAge(const GameManager& hub) {
    const ClientServices& services = hub.services;
    // Each remote address has a key of its own, while backends that are not remote share the plain
    // one.
    return services.isBackendRemote ? "player_age at " + services.addresses.functions : "player_age";
}

void AgeSliderUI::OnAcceptButtonClicked() {
    if (Age() > YOUNGEST) {
        // The age is not stored here but in OnClose.
        Close();
        return;
    }
    errorLabel->SetText(Translate(object, "LoginRegister/AgeDialog/Error"));
    errorLabel->color = Hsv(style::RED, 0.5, 1);
}

void AgeSliderUI::OnClose(bool isCancel) {
    // The callback is told of a cancelled dialog too, so that whoever waits for the answer can go
    // on.
    if (isCancel || Age() == YOUNGEST) {
        if (ageSet) ageSet(std::nullopt);
        return;
    }
    const int age = Age();
    // Comes before the events and callbacks below, so that whoever they reach already finds the
    // new age in the prefs, for example through IsUnder13.
    gameManager.playerPrefsManager->prefs.SetInt(KeyOfAge(gameManager), age);
    gameManager.playerPrefsManager->PlayerPrefChangedEvent.Raise(PlayerPrefKey::CHAT_DISABLED);  // it may be open now
    gameManager.customMetricsManager->LogEvent("authentication/set_age",
                                               EventParameters().Add("age", std::int64_t{age}));
    gameManager.singularManager->UpdateTrackingForAge();
    if (ageSet) ageSet(age);
    AgeSet().Raise(age);
}

Signal<int>& AgeSliderUI::AgeSet() {
    // One signal for all dialogs, made at the first call, so listeners need no open dialog to
    // subscribe.
    static Signal<int> ageSet;
    return ageSet;
}

void ShowAgeDialog(GameManager& hub, std::function<void(std::optional<int>)> ageSet) {
    // The open dialog keeps its own callback; the second caller is answered without an age.
    if (hub.dialogManager->object.FindBelow<AgeSliderUI>(SceneObject::Finding::ACTIVE)) return ageSet(std::nullopt);
    const std::string title = Translate(hub.object, "LoginRegister/AgeDialog/HowOldAreYou");
    auto& dialog = hub.dialogManager->ShowFramed<AgeSliderUI>(title, false);
    dialog.ageSet = std::move(ageSet);
    dialog.dialogFrame->closeable->canCancel = true;  // without a button that asks for it
}

bool IsUnder13(GameManager& hub) {
    // 12 is under the limit and 13 is not. For a player without an age this relies on GetInt
    // giving a number below 13 when the key is missing.
    return hub.playerPrefsManager->prefs.GetInt(AgeSliderUI::KeyOfAge(hub)) < AgeSliderUI::AGE_OF_CONSENT;
}

}  // namespace zandrel
