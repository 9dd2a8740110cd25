#pragma once

#include <functional>
#include <string>
#include <vector>

#include "client/app/ClientManager.h"
#include "core/Signal.h"
#include "engine/scene/Vector2.h"
#include "schema/Types.h"

namespace zandrel {

/// Something that is offered as a picture.
struct PictureChoice {
    std::string picture;
    std::function<void()> choose;
    MetaID item = MetaID::UNINITIALIZED;  // an emote or mark, whose own look takes the picture's place
};

/// A button in the upper corner of a match, and what it opens over the arena, below all that stands in that corner.
/// Only one of them is open at a time.
class CornerSheet final : public ClientManagerBehaviour {
public:
    /// Of a picture to choose, and on a phone of every line.
    static constexpr float CELL = 68;

    /// On an object of its own below `parent`.
    static CornerSheet& Add(SceneObject& parent, const char* picture);
    /// One that offers pictures; whichever is chosen closes it.
    static CornerSheet& AddForPictures(SceneObject& parent, const char* picture);
    void ShowPictures(const std::vector<PictureChoice>& choices) const;
    void AddPicture(SceneObject& parent, const PictureChoice& choice) const;

    /// A button with a picture and words, which closes the sheet.
    SceneObject& AddLine(SceneObject& parent, const char* picture, const char* text) const;

    void Toggle();
    /// True when one was open.
    static bool CloseAll(const SceneObject& screen);
    void Close() const;

    /// Takes the size of what is laid out on it.
    SceneObject* content = nullptr;
    SceneObject* ring = nullptr;  // around the button, while it is open

    void OnCreated() override;
    void OnFrame() override;
    void OnDisabled() override { Close(); }

private:
    /// As large as a thumb needs it.
    void FitButton() const;
    void Place() const;

    Subscription sizes;  // of the screen
};

}  // namespace zandrel
