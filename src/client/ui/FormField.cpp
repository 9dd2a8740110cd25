/*
 * Builds form fields with a name, an input, a red ring and a note, and handles the keyboard focus
 * around them. AddFormField makes the column and returns pointers to its parts, which belong to
 * the scene. ShowHint and ShowProblem then switch the note and the ring together. The focus
 * helpers treat touch play differently, since there a keyboard covers part of the screen.
 */
#include "client/ui/FormField.h"

#include <utility>

#include "client/app/GameManager.h"
#include "client/app/ScreenManager.h"
#include "client/controls/InputManager.h"
#include "core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

namespace {

// The name and the note are both given this fixed height, so a note that turns empty or changes
// doesn't shift the fields below it.
constexpr float NOTE_HEIGHT = 20;

Text& AddSmallText(SceneObject& column, std::string_view text) {
    Text& label = AddLabel(column, text, style::SMALL_SIZE);
    label.color = style::FAINT_TEXT;
    label.style.align = TextAlign::START;
    label.style.smallestSize = 10;
    label.object.Add<LayoutSize>(std::nullopt, NOTE_HEIGHT);
    return label;
}

Image& AddAlarm(SceneObject& input) {
    SceneObject& ring = input.Child("Alarm");
    ring.Rect().Stretch(-4, -4, -4, -4);
    auto& alarm = ring.Add<Image>("interface/ring");
    alarm.color = style::CLOSE;
    alarm.hasMiddle = false;
    // The ring lies on the input, and a touch has to pass through it to reach the text.
    alarm.catchesPointer = false;
    ring.SetActive(false);
    return alarm;
}

}  // namespace

void FormField::ShowHint() const {
    note->SetText(hint);
    note->color = style::FAINT_TEXT;
    alarm->object.SetActive(false);
}

void FormField::ShowProblem(std::string_view text) const {
    // The hint member is left as it is, so ShowHint can bring it back later.
    note->SetText(text);
    note->color = Hsv(style::RED, 0.5, 1);
    alarm->object.SetActive(true);
}

std::string FormField::Written() const {
    // Spaces around the text are dropped, so a field with nothing but spaces counts as empty.
    return std::string(Trim(input->GetText()));
}

void GiveKeyboardTo(TextField& field) {
    Scene& scene = field.scene;
    if (!GameManager::Of(scene).inputManager->PlaysByTouch()) scene.System<Interface>().SetFocus(&field);
}

const TextField* FieldAboveKeyboard(const SceneObject& object) {
    // Null both when nothing has the focus and when it lies on something other than a text field.
    const auto* field = dynamic_cast<const TextField*>(object.scene.System<Interface>().Focus());
    if (!field || !field->object.IsBelow(object)) return nullptr;
    const GameManager& hub = GameManager::Of(object.scene);
    return hub.screenManager->IsScreenSmall() && hub.inputManager->PlaysByTouch() ? field : nullptr;
}

FormField AddFormField(SceneObject& parent, std::string_view name, std::string hint) {
    SceneObject& place = parent.Child("FormField");
    place.Add<ColumnLayout>(4).align = LayoutAlign::FILL;
    place.Add<LayoutSize>().widthGrowth = 1;
    AddSmallText(place, name);
    FormField field;
    field.input = &AddTextField(place, "");
    field.alarm = &AddAlarm(field.input->object);
    field.note = &AddSmallText(place, hint);
    // Moved only now, because the note above is still made from it.
    field.hint = std::move(hint);
    return field;
}

}  // namespace zandrel
