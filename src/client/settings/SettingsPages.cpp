/*
 * Provides the columns, headings, hints and switches that the settings pages are put together
 * from, and builds the audio page out of them. Switches and sliders first take over the present
 * state silently and only then pass on what the player changes, so opening a page changes no
 * setting. The sound switch also listens to the audio manager, because sound can be muted from
 * elsewhere while the page is open.
 */
#include "client/settings/SettingsPages.h"

#include <cmath>
#include <string>

#include "client/app/AudioManager.h"
#include "client/app/ClientServices.h"
#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/ScreenManager.h"
#include "client/controls/InputManager.h"
#include "client/ui/BasicToggle.h"
#include "engine/platform/Device.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"

namespace zandrel {

namespace {

constexpr LayoutGroup::Padding MARGINS{28, 20, 28, 20};

/// With its name on the left and its value, of a hundred, on the right.
Slider& AddVolume(SceneObject& column, const char* nameId, float volume) {
    // Rounds to the nearest whole number: a share of 0.456 is shown as 46, where cutting off the
    // fraction would show 45.
    const auto percent = [](float share) { return std::to_string(std::lround(share * 100)); };
    SceneObject& heading = column.Child("Heading");
    heading.Add<RowLayout>().spread = LayoutAlign::FILL;
    AddLabel(heading, Translate(column, nameId));
    Text& value = AddLabel(heading, percent(volume));
    value.color = style::MARK;
    Slider& slider = AddSlider(column);
    slider.SetValueSilently(volume);
    // Only the number beside the name is kept up to date here. Whoever calls this adds a second
    // listener to the returned slider, which passes the volume on.
    slider.Changed.Add([&value, percent](float share) { value.SetText(percent(share)); });
    return slider;
}

/// Keeps a switch on while the game is heard, whoever changes that.
class FollowsSound final : public Component {
public:
    // The switch stands for sound and the event for silence, hence the negation. It is set
    // silently, because its own listener would otherwise report the change back to the audio
    // manager it came from.
    FollowsSound(Toggle& toggle, AudioManager& audio)
        : changes(audio.MuteStateChangedEvent.Subscribe([&toggle](bool isMuted) { toggle.SetOnSilently(!isMuted); })) {}

private:
    // The callback holds a reference to the switch. As a member of a component on the same object,
    // the subscription ends when the switch does.
    Subscription changes;
};

}  // namespace

bool PlaysByTouch(GameManager& hub) {
    // Either is enough, so a device that is not mobile still counts once the input manager says
    // that it is played by touch.
    return hub.services.device.IsMobile() || hub.inputManager->PlaysByTouch();
}

SceneObject& AddPageColumn(SceneObject& page) {
    ColumnLayout& column = AddColumn(page);
    column.spacing = style::DIALOG_GAP;
    column.padding = MARGINS;
    column.align = LayoutAlign::FILL;
    return column.object;
}

SceneObject& AddPageList(SceneObject& page) {
    // What is returned is the content that scrolls, not the frame around it, so that rows added by
    // the caller move with it.
    SceneObject& content = *AddList(page).content;
    // The list comes with a column layout already, so that one is fetched and given other margins
    // instead of adding a second.
    content.Get<ColumnLayout>().padding = {12, 4, 12, 8};
    return content;
}

void AddPageHeading(SceneObject& column, const char* textId) {
    AddTitle(column, Translate(column, textId), 24).style.align = TextAlign::START;
}

void AddPageHint(SceneObject& column, const char* textId) {
    Text& hint = AddLabel(column, Translate(column, textId));
    hint.color = style::FAINT_TEXT;
    hint.style.align = TextAlign::START;
}

TextField& AddLargeTextField(SceneObject& column, const char* placeholderId) {
    constexpr float HEIGHT = 112;
    constexpr float ON_PHONES = 64;
    // On a small screen the field is 64 high instead of 112, which leaves more room for the rest
    // of the dialog.
    const bool isSmall = GameManager::Of(column.scene).screenManager->IsScreenSmall();
    TextField& field = AddTextField(column, Translate(column, placeholderId));
    field.object.Add<LayoutSize>(std::nullopt, isSmall ? ON_PHONES : HEIGHT);
    field.hasLines = true;
    return field;
}

void AddSoundSwitch(SceneObject& parent) {
    AudioManager& audio = *GameManager::Of(parent.scene).audioManager;
    Toggle& all = AddBasicToggle(parent, Translate(parent, "Settings/Sound/All"));
    // On means heard, while the audio manager keeps whether it is muted. The value is therefore
    // turned round both here and when the player changes it.
    all.SetOnSilently(!audio.IsMuted());
    all.Changed.Add([&audio](bool isOn) { audio.OnMuteToggleChanged(!isOn); });
    all.object.Add<FollowsSound>(all, audio);
}

void BuildAudioPage(SceneObject& page) {
    AudioManager& audio = *GameManager::Of(page.scene).audioManager;
    SceneObject& column = AddPageColumn(page);
    AddSoundSwitch(column);
    // The listener added here runs besides the one in AddVolume, so moving the slider changes both
    // the sound and the number shown.
    AddVolume(column, "Settings/Sound/Effects", audio.Settings().effectsVolume).Changed.Add([&audio](float volume) {
        audio.OnEffectsSliderChanged(volume);
    });
    AddVolume(column, "Settings/Sound/Music", audio.Settings().musicVolume).Changed.Add([&audio](float volume) {
        audio.OnMusicSliderChanged(volume);
    });
    AddPageHint(column, "Settings/Sound/Explanation");
}

}  // namespace zandrel
