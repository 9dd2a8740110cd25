#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "client/app/ClientManager.h"
#include "client/app/TokenParameters.h"
#include "client/ui/Closeable.h"
#include "core/Ref.h"
#include "core/Signal.h"
#include "engine/scene/SceneObject.h"

namespace zandrel {

class DialogUI;
class Image;

/// The dialogs, one upon the other. Only the topmost can be used; a scrim lies over all else.
class DialogManager final : public ClientManagerBehaviour {
public:
    using Label = std::optional<std::string>;
    using Action = std::function<void()>;

    // --- Any dialog -------------------------------------------------------------------------------------------------

    /// Puts a content into a frame. `closeCallback` gets it back with whether the player has cancelled.
    SceneObject& ShowFramed(const Template& content, const Label& title, bool canCancel = true,
                            std::function<void(SceneObject&, bool)> closeCallback = {}, bool canScrimCancel = true);
    /// The same for a class of contents with one template.
    template <class Content>
    Content& ShowFramed(const Label& title, bool canCancel = true, std::function<void(Content&)> closeCallback = {},
                        bool canScrimCancel = true) {
        return ShowFramed<Content>(Content::LOOK, title, canCancel, std::move(closeCallback), canScrimCancel);
    }
    template <class Content>
    Content& ShowFramed(const Template& content, const Label& title, bool canCancel = true,
                        std::function<void(Content&)> closeCallback = {}, bool canScrimCancel = true) {
        std::function<void(SceneObject&, bool)> closed;
        if (closeCallback) {
            closed = [callback = std::move(closeCallback)](SceneObject& object, bool) {
                callback(object.Get<Content>());
            };
        }
        return ShowFramed(content, title, canCancel, std::move(closed), canScrimCancel).template Get<Content>();
    }
    /// For a template with a `Closeable` of its own.
    SceneObject& Show(const Template& dialog, bool canCancel = true,
                      std::function<void(SceneObject&)> closeCallback = {});

    void PushDialogCloseable(Closeable& closeable, bool canCancel, bool canScrimCancel);
    /// What a touch beside the topmost dialog does. It doesn't cost anybody a form that they are filling in.
    void OnScrimClicked();
    /// The Escape key closes forms, too.
    void OnEscape();
    int CloseablesCount() const { return static_cast<int>(stack.size()); }
    bool IsDialogShowing() const;
    /// For runs without a person: the topmost, as if it had been answered.
    void TestCloseDialog();
    /// After each that came or went, with how many there are.
    Signal<int> DialogCloseablesCountChanged;

    // --- Waiting ----------------------------------------------------------------------------------------------------

    /// Nothing can be used until it is closed.
    Closeable& ShowLoadingSpinner();
    /// The same while any key is held, such as the name of what is asked of a server.
    void ShowContactingServerDialog(const std::string& key);
    void HideContactingServerDialog(const std::string& key);

    // --- Questions that need no content of their own. Callbacks may be none -----------------------------------------

    /// Something to read, with "OK" below it, by the ids of its title and text. `closed` is called after any end.
    void Tell(std::string_view title, std::string_view text, const TokenParameters& tokens = {},
              const Action& closed = {});
    SceneObject& ShowOneButton(const Label& title, const std::string& body, const std::string& buttonText,
                               Action buttonCallback = {}, Action cancelCallback = {}, bool showCloseButton = true);
    SceneObject& ShowTwoButton(const Label& title, const std::string& body, const std::string& buttonLeftText,
                               Action leftCallback, const std::string& buttonRightText, Action rightCallback,
                               Action cancelCallback = {}, bool showCloseButton = true);
    DialogUI& ShowTextInput(const Label& title, const Label& content, const Label& button1, const Label& button2,
                            const Label& input1, const Label& input2, bool showCloseButton,
                            std::function<void(DialogUI&)> onSubmit);
    /// `onSubmit` is called after a button, `onClose` after every end.
    DialogUI& ShowThreeButton(const Label& title, const Label& content, const Label& button1Label,
                              const Label& button2Label, const Label& button3Label, bool showCloseButton,
                              std::function<void(DialogUI&)> onSubmit, std::function<void(DialogUI&)> onClose = {});
    /// A request was refused.
    void ShowServerError(const std::string& code, const std::string& message, const std::string& details);

    void OnCreated() override;
    void OnLateFrame() override;

private:
    class Scrim;

    void OnDialogClosed(Closeable& closeable, bool isCancel);
    void HideDialog(Closeable& closeable);
    void ShowScrimBelow(Closeable& top);
    void HideScrim();
    bool IsAnimated() const;
    /// Less than 1 for a dialog that is larger than the screen, such as a long form on a phone.
    float ShareThatFits(const Closeable& dialog) const;

    std::vector<Ref<Closeable>> stack;                            // the last is the topmost
    std::map<const Template*, Ref<Closeable>> reusableInstances;  // those that are kept when they are closed
    std::set<std::string> requesterKeys;
    Ref<Closeable> spinner;  // of the keys
    Image* scrim = nullptr;
};

}  // namespace zandrel
