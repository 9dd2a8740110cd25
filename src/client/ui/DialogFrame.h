#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace zandrel {

class Closeable;
class Image;
class Template;
class Text;

/// What dialogs have in common: a ground, a title, a button that closes them. It is as large as its content wishes.
class DialogFrame final : public Component {
public:
    /// For contents that want to know their frame.
    class IDialogContent {
    public:
        virtual ~IDialogContent() = default;
        virtual void SetDialogFrame(DialogFrame& frame) = 0;
    };

    /// On each side, where the button stands that closes it.
    static constexpr float FREE = 24;

    static const Template TITLED;
    static const Template UNTITLED;

    /// `content` was made below the frame, so that its texts know on what they stand.
    void SetContents(SceneObject& content, const std::string& title, bool hasCloseButton);
    /// Nothing without a place for one.
    void SetTitle(const std::string& title);
    /// Something went wrong: the title stands on red.
    void ShowAsError();
    /// Happens by itself at the end of each frame; for those who must know the size at once.
    void ResizeToContents();

    Closeable* closeable = nullptr;

    // Laid out by the templates.

    Text* titleText = nullptr;  // may be none
    SceneObject* closeButton = nullptr;
    Image* ground = nullptr;
};

}  // namespace zandrel
