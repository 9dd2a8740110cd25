#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/Signal.h"
#include "engine/scene/Component.h"

namespace zandrel {

class SceneObject;
class Text;
class TextField;

/// A field that offers to complete what is typed, below itself:
///
///     AutofillTextInput& name = AddAutofillTextInput(form, "Name");
///     name.SetSuggestedStrings(friends);
class AutofillTextInput final : public Component {
public:
    static constexpr std::size_t SUGGESTION_LIST_MAX = 3;

    explicit AutofillTextInput(TextField& field);

    void SetSuggestedStrings(std::vector<std::string> known);
    Signal<const std::string&> OnSuggestionSelected;

    TextField& textInput;

    void OnCreated() override;

private:
    void UpdateSuggestedNames(const std::string& input);
    void OnSuggestedLabelTapped(const Text& label);

    std::vector<std::string> suggestedStrings;
    SceneObject* suggestionContainer;
    std::vector<Text*> suggestionLabels;  // in the order in which they stand
};

AutofillTextInput& AddAutofillTextInput(SceneObject& parent, std::string_view placeholder);

}  // namespace zandrel
