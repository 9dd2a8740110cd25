/*
 * Offers completions in a list below a text field. The constructor builds a fixed number of lines
 * once, and UpdateSuggestedNames fills or hides them whenever the typed text or the known strings
 * change. A tap puts the line's text into the field and then raises OnSuggestionSelected.
 */
#include "client/ui/AutofillTextInput.h"

#include <algorithm>
#include <utility>

#include "client/ui/HideOnOutsideClick.h"
#include "core/Text.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/LayoutSize.h"
#include "engine/ui/LineLayout.h"
#include "engine/ui/Looks.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextField.h"

namespace zandrel {

AutofillTextInput::AutofillTextInput(TextField& field)
    : textInput(field), suggestionContainer(&object.Child("Suggestions")) {
    // Anchored to the lower edge of the field over its whole width, with the pivot at its own top,
    // so that it grows downwards as lines appear.
    suggestionContainer->Rect().SetAnchors({0, 0}, {1, 0});
    suggestionContainer->Rect().SetPivot({0.5F, 1});
    suggestionContainer->Rect().SetSizeDelta({0, 0});
    suggestionContainer->Add<Image>("interface/field");
    auto& column = suggestionContainer->Add<ColumnLayout>();
    column.align = LayoutAlign::FILL;
    column.fitsHeight = true;
    column.padding = LayoutGroup::Padding::All(6);
    for (std::size_t number = 0; number < SUGGESTION_LIST_MAX; ++number) {
        SceneObject& line = suggestionContainer->Child("suggestion" + std::to_string(number));
        line.Add<LayoutSize>(std::nullopt, 40);
        line.Add<Image>().color = CLEAR;
        Text& label = AddLabel(line, "");
        label.style.align = TextAlign::START;
        label.style.smallestSize = 5;
        label.rect.Stretch(10, 0, 10, 0);
        // The lines are used again for other strings, so the tap hands over the label and its text
        // is read only then.
        line.Add<Button>().Clicked.Add([this, &label] { OnSuggestedLabelTapped(label); });
        suggestionLabels.push_back(&label);
    }
}

/// They lie over whatever stands below the field, until the player turns to something else.
void AutofillTextInput::OnCreated() {
    suggestionContainer->Add<HideOnOutsideClick>(std::vector<SceneObject*>{suggestionContainer, &object});
    scene.System<Interface>().PutInFront(suggestionContainer->Add<Canvas>());
    textInput.Changed.Add([this](const std::string& typed) { UpdateSuggestedNames(typed); });
    // The field may hold text from before anybody listened.
    UpdateSuggestedNames(textInput.GetText());
}

void AutofillTextInput::SetSuggestedStrings(std::vector<std::string> known) {
    suggestedStrings = std::move(known);
    // Matching keeps the first that fit, so this order also decides which are offered when there
    // are too many. Capitals make no difference to it.
    std::ranges::sort(suggestedStrings, {}, FoldCase);
    UpdateSuggestedNames(textInput.GetText());
}

void AutofillTextInput::UpdateSuggestedNames(const std::string& input) {
    const std::string begun = FoldCase(input);
    std::vector<std::string_view> matches;
    for (const std::string& known : suggestedStrings) {
        // Only longer strings fit, so what is typed in full is not offered again: "an" finds
        // "Anna" and "Anton" but not "An". An empty field finds nothing.
        const bool fits = !input.empty() && known.size() > input.size() && FoldCase(known).starts_with(begun);
        // These are views into `suggestedStrings`, which must not change until the labels are set
        // below.
        if (fits && matches.size() < SUGGESTION_LIST_MAX) matches.push_back(known);
    }
    for (std::size_t number = 0; number < suggestionLabels.size(); ++number) {
        const bool isUsed = number < matches.size();
        // The parent is the whole line with its button, so an unused one leaves no room and cannot
        // be tapped.
        suggestionLabels[number]->object.Parent()->SetActive(isUsed);
        if (isUsed) suggestionLabels[number]->SetText(matches[number]);
    }
    suggestionContainer->SetActive(!matches.empty());
}

void AutofillTextInput::OnSuggestedLabelTapped(const Text& label) {
    // A copy, because the new text in the field can lead to UpdateSuggestedNames, which may give
    // this very label another string before the signal is raised.
    const std::string chosen = label.GetText();
    textInput.SetText(chosen);
    OnSuggestionSelected.Raise(chosen);
}

AutofillTextInput& AddAutofillTextInput(SceneObject& parent, std::string_view placeholder) {
    TextField& field = AddTextField(parent, placeholder);
    return field.object.Add<AutofillTextInput>(field);
}

}  // namespace zandrel
