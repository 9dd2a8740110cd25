#pragma once

#include <string>
#include <string_view>

#include "engine/scene/SceneObject.h"

namespace zandrel {

class Image;
class Text;
class TextField;

/// Something to be written, with its name above it and a word about it below, whose room is always kept.
struct FormField {
    TextField* input = nullptr;
    Text* note = nullptr;
    Image* alarm = nullptr;
    std::string hint;

    /// What to write; also takes back a problem.
    void ShowHint() const;
    /// What is wrong with it, and the field in red.
    void ShowProblem(std::string_view text) const;
    std::string Written() const;
};

/// What is typed goes there, without a touch before. On a phone the keyboard comes only when it is asked for.
void GiveKeyboardTo(TextField& field);

/// In which somebody writes below that object with the keyboard of a phone, which covers the lower half of the screen.
/// Usually none.
const TextField* FieldAboveKeyboard(const SceneObject& object);

FormField AddFormField(SceneObject& parent, std::string_view name, std::string hint = {});

}  // namespace zandrel
