#include "client/settings/SettingsPages.h"

#include <cmath>
#include <string>

#include "client/app/AudioManager.h"
#include "client/app/Client.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLanguage.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PlayerPrefsManager.h"
#include "client/controls/InputManager.h"
#include "client/controls/KeyBindings.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/ToggleGroup.h"

namespace zandrel {

namespace {

SceneObject& FillWithColumn(SceneObject& page) {
    ColumnLayout& column = AddColumn(page);
    column.spacing = style::DIALOG_GAP;
    column.padding = {28, 20, 28, 20};
    column.align = LayoutAlign::FILL;
    return column.object;
}

void AddSentence(SceneObject& column, const char* id) {
    AddLabel(column, Translate(column, id)).color = style::FAINT_TEXT;
}

/// With its name on the left and its value, of a hundred, on the right.
Slider& AddVolume(SceneObject& column, const char* nameId, float volume) {
    const auto percent = [](float share) { return std::to_string(std::lround(share * 100)); };
    SceneObject& heading = column.Child("Heading");
    heading.Add<RowLayout>().spread = LayoutAlign::FILL;
    AddLabel(heading, Translate(column, nameId));
    Text& value = AddLabel(heading, percent(volume));
    value.color = style::MARK;
    Slider& slider = AddSlider(column);
    slider.SetValueSilently(volume);
    slider.Changed.Add([&value, percent](float share) { value.SetText(percent(share)); });
    return slider;
}

}  // namespace

void BuildHelpPage(SceneObject& page) {
    GameManager& hub = GameManager::Of(page.scene);
    const bool touches = hub.services.device.IsMobile() || hub.inputManager->PlaysByTouch();
    SceneObject& column = FillWithColumn(page);
    AddTitle(column, Translate(column, "Settings/Help/Title"), style::BUTTON_TEXT_SIZE);
    for (const char* id : {"Settings/Help/Goal", touches ? "Settings/Help/Touch" : "Settings/Help/Keys",
                           "Settings/Help/Abilities", "Settings/Help/Zone"})
        AddLabel(column, Translate(column, id));
}

void BuildAudioPage(SceneObject& page) {
    AudioManager& audio = *GameManager::Of(page.scene).audioManager;
    SceneObject& column = FillWithColumn(page);
    Toggle& all = AddToggle(column, Translate(column, "Settings/Sound/All"));
    all.SetOnSilently(!audio.IsMuted());
    all.Changed.Add([&audio](bool isOn) { audio.OnMuteToggleChanged(!isOn); });
    AddVolume(column, "Settings/Sound/Effects", audio.Settings().effectsVolume).Changed.Add([&audio](float volume) {
        audio.OnEffectsSliderChanged(volume);
    });
    AddVolume(column, "Settings/Sound/Music", audio.Settings().musicVolume).Changed.Add([&audio](float volume) {
        audio.OnMusicSliderChanged(volume);
    });
    AddSentence(column, "Settings/Sound/Explanation");
}

void BuildLanguagePage(SceneObject& page) {
    GameManager& hub = GameManager::Of(page.scene);
    auto& localization = page.scene.System<LumoLocalization>();
    SceneObject& column = FillWithColumn(page);
    auto& group = column.Add<ToggleGroup>();
    for (const LumoLanguage* language : localization.Languages()) {
        Toggle& choice = AddChoice(column, Translate(column, "Language/" + std::string(language->name)), group);
        choice.SetOnSilently(language->name == localization.CurrentLanguage());
        choice.Changed.Add([&hub, &localization, name = std::string(language->name)](bool isOn) {
            if (!isOn) return;
            hub.playerPrefsManager->SetPrefString(PlayerPrefKey::LANGUAGE, name);
            localization.SetCurrentLanguage(name);
            RestartClient(hub);
        });
    }
    AddSentence(column, "Settings/Language/Explanation");
}

}  // namespace zandrel
