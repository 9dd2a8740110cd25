#pragma once

#include <functional>
#include <string>

#include "engine/scene/Component.h"

namespace zandrel {

/// A button in the upper corner of a match, and what it opens below itself. Only one of them is open at a time.
class CornerSheet final : public Component {
public:
    /// On an object of its own below `parent`.
    static CornerSheet& Add(SceneObject& parent, const char* picture);
    /// One that offers pictures; whichever is chosen closes it.
    static CornerSheet& AddForPictures(SceneObject& parent, const char* picture);
    void AddPicture(const std::string& picture, std::function<void()> chosen);

    void Toggle();
    void Close();

    /// Takes the size of what is laid out on it.
    SceneObject* content = nullptr;

    void OnDisabled() override { Close(); }
};

}  // namespace zandrel
