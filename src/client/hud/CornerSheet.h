#pragma once

#include <functional>
#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Vector2.h"

namespace zandrel {

/// A button in the upper corner of a match, and what it opens below itself. Only one of them is open at a time.
class CornerSheet final : public Component {
public:
    /// On an object of its own below `parent`.
    static CornerSheet& Add(SceneObject& parent, const char* picture);
    /// One that offers pictures; whichever is chosen closes it.
    static CornerSheet& AddForPictures(SceneObject& parent, const char* picture);
    void AddPicture(const std::string& picture, std::function<void()> chosen);

    /// A button with a picture and words, which closes the sheet.
    SceneObject& AddLine(SceneObject& parent, const char* picture, const char* text, Vector2 size) const;

    void Toggle();
    void Close() const;

    /// Takes the size of what is laid out on it.
    SceneObject* content = nullptr;
    SceneObject* ring = nullptr;  // around the button, while it is open

    void OnDisabled() override { Close(); }
};

}  // namespace zandrel
