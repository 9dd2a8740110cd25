/*
 * Keeps the open dialogs as a stack, with one dark sheet just below the topmost. ShowFramed and
 * Show build or wake a dialog and pass it to PushDialogCloseable, which listens to its Closed
 * signal, opens it and puts it on the stack. A close comes back through that signal to
 * OnDialogClosed, which takes the dialog off and hides it. OnLateFrame turns the `opened` of each
 * open dialog into its scale. The questions are built on ShowFramed, and the waiting dialog is
 * shared by its requesters through their keys.
 */
#include "client/ui/DialogManager.h"

#include <algorithm>

#include "client/app/GameManager.h"
#include "client/app/LumoLocalization.h"
#include "client/app/PerformanceManager.h"
#include "client/ui/ButtonsDialogContent.h"
#include "client/ui/DialogFrame.h"
#include "client/ui/DialogUI.h"
#include "client/ui/LightScrim.h"
#include "client/ui/LoadingSpinner.h"
#include "core/LoggerBase.h"
#include "engine/animation/Tweens.h"
#include "engine/scene/Scene.h"
#include "engine/text/MarkedText.h"
#include "engine/ui/ElementGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/PointerListener.h"
#include "engine/ui/Style.h"

namespace zandrel {

namespace {

constexpr float OPENING_SECONDS = 0.2F;
constexpr float CLOSING_SECONDS = 0.1F;

/// One that shrinks takes no second answer, and still keeps touches from what lies behind it.
void SetUsable(const Closeable& dialog, bool isUsable) {
    ElementGroup* group = dialog.object.Find<ElementGroup>();
    // A dialog that is shown again already has its group, so one is added only the first time.
    if (!group) group = &dialog.object.Add<ElementGroup>();
    group->interactable = isUsable;
}

}  // namespace

/// Takes all touches that miss the topmost dialog.
class DialogManager::Scrim final : public Component, public PointerListener {
public:
    explicit Scrim(DialogManager& manager) : dialogs(manager) {}
    void OnPointerClick(PointerEvent& event) override {
        event.Take();
        dialogs.OnScrimClicked();
    }

private:
    DialogManager& dialogs;
};

void DialogManager::OnCreated() {
    constexpr float BEYOND_SAFE_AREA = 400;
    object.Rect().Stretch();
    SceneObject& cover = object.Child("Scrim");
    // Reaches 400 beyond each side of this object, so that the strips outside of the safe area are
    // dark too.
    cover.Rect().Stretch(-BEYOND_SAFE_AREA, -BEYOND_SAFE_AREA, -BEYOND_SAFE_AREA, -BEYOND_SAFE_AREA);
    scrim = &cover.Add<Image>();
    scrim->color = style::SCRIM.WithAlpha(0);
    cover.Add<Scrim>(*this);
    cover.SetActive(false);
}

// --- The stack -------------------------------------------------------------------------------------------------------

SceneObject& DialogManager::ShowFramed(const Template& contentTemplate, const Label& title, bool canCancel,
                                       std::function<void(SceneObject&, bool)> closeCallback, bool canScrimCancel) {
    // Without a title the frame has no place for one, and a later SetTitle does nothing.
    auto& frame = object.Child(title ? DialogFrame::TITLED : DialogFrame::UNTITLED).Get<DialogFrame>();
    SceneObject& content = frame.object.Child(contentTemplate);
    // The order of the listeners matters: SetContents adds the content's own OnClose, then comes
    // the callback, and PushDialogCloseable adds OnDialogClosed last. That one may destroy the
    // dialog, while the callback still needs `content`.
    frame.SetContents(content, title.value_or(""), canCancel);
    if (closeCallback) {
        frame.closeable->Closed.Add([&content, callback = std::move(closeCallback)](Closeable&, bool isCancel) {
            callback(content, isCancel);
        });
    }
    PushDialogCloseable(*frame.closeable, canCancel, canScrimCancel);
    return content;
}

SceneObject& DialogManager::Show(const Template& dialog, bool canCancel,
                                 std::function<void(SceneObject&)> closeCallback) {
    // The address of the template is the key, so a template has to be one lasting object, not a
    // copy made for the call. Each has at most one kept instance.
    Closeable* closeable = reusableInstances[&dialog].Get();
    if (closeable) {
        closeable->object.SetActive(true);
    } else {
        closeable = &object.Child(dialog).Get<Closeable>();
        // One that is destroyed on close is not kept, and the next Show builds it anew.
        if (!closeable->destroyOnClose) reusableInstances[&dialog] = Ref<Closeable>(closeable);
    }
    if (closeCallback) {
        closeable->Closed.Add(
            [callback = std::move(closeCallback)](Closeable& closed, bool) { callback(closed.object); });
    }
    // Without a frame, a click on the scrim may always ask for the close; only ShowFramed lets the
    // caller choose.
    PushDialogCloseable(*closeable, canCancel, true);
    return closeable->object;
}

void DialogManager::PushDialogCloseable(Closeable& closeable, bool canCancel, bool canScrimCancel) {
    closeable.Closed.Add([this](Closeable& closed, bool isCancel) { OnDialogClosed(closed, isCancel); });
    closeable.canCancel = canCancel;
    closeable.canScrimCancel = canScrimCancel;
    // An instance that is used again was made unusable by its last close.
    SetUsable(closeable, true);
    closeable.object.SetParent(&object, SceneObject::Keep::LOCAL);
    ShowScrimBelow(closeable);
    KillTweens(closeable.object);  // one that is used again may still be shrinking
    closeable.opened = 1;
    if (IsAnimated()) {
        // Grows from half its size to the full one. The tween changes only `opened`, because
        // OnLateFrame writes the scale and would overwrite a tween of the scale itself.
        closeable.opened = 0.5F;
        Change(closeable.object, closeable.opened, 1, OPENING_SECONDS, [&closeable](float opened) {
            closeable.opened = opened;
        }).SetEase(Ease::OUT_QUAD);
    }
    stack.emplace_back(&closeable);
    // Raised after the dialog is on the stack, so that listeners get the new count.
    DialogCloseablesCountChanged.Raise(CloseablesCount());
}

// Done in each frame, since the size of a dialog follows its content and the screen may change. A
// dialog that is closing has left the stack, so its shrinking is not disturbed from here.
void DialogManager::OnLateFrame() {
    for (const Ref<Closeable>& dialog : stack)
        dialog->object.transform.SetLocalScale(dialog->opened * ShareThatFits(*dialog));
}

// Only makes smaller. On a screen of 1280 x 720, a framed dialog of 600 x 900 gets the least of 1,
// 1232 / 600 and 688 / 900, about 0.76. What has no frame keeps its full size.
float DialogManager::ShareThatFits(const Closeable& dialog) const {
    constexpr float ABOVE = 16;
    if (!dialog.object.Find<DialogFrame>()) return 1;
    const Vector2 screen = object.Rect().Size();
    const Vector2 size = dialog.object.Rect().Size();
    return std::min({1.0F, (screen.x - 2 * DialogFrame::FREE) / size.x, (screen.y - 2 * ABOVE) / size.y});
}

void DialogManager::OnDialogClosed(Closeable& closeable, bool /*isCancel*/) {
    // Searched for, because the dialog that closes need not be the topmost.
    const auto place = std::find(stack.begin(), stack.end(), &closeable);
    const bool wasOpen = place != stack.end();
    if (wasOpen) stack.erase(place);
    SetUsable(closeable, false);
    if (IsAnimated()) {
        // Ends an opening that still runs, before the shrinking starts.
        KillTweens(closeable.object);
        ScaleTo(closeable.object, 0.25F, CLOSING_SECONDS).SetEase(Ease::IN_QUAD).OnComplete([this, &closeable] {
            HideDialog(closeable);
        });
    } else {
        // Without animation the object may be destroyed in this call, so `closeable` is not used
        // below.
        HideDialog(closeable);
    }
    // Such a dialog is hidden all the same, but the scrim and the count belong to the stack and
    // stay as they are.
    if (!wasOpen) {
        Log().Warn("Warning: Closed Dialog was not in Dialog list!");
        return;
    }
    // The dialog is off the stack by now, so back() is the one that is topmost from here on.
    stack.empty() ? HideScrim() : ShowScrimBelow(*stack.back());
    DialogCloseablesCountChanged.Raise(CloseablesCount());
}

// One that is kept only goes inactive, and Show wakes it again.
void DialogManager::HideDialog(Closeable& closeable) {
    closeable.destroyOnClose ? closeable.object.Destroy() : closeable.object.SetActive(false);
}

void DialogManager::OnScrimClicked() {
    if (stack.empty()) return;
    Closeable& top = *stack.back();
    if (top.canScrimCancel) top.Close(true);
}

// Asks the topmost dialog to cancel without looking at canScrimCancel, which counts for clicks
// beside it only.
void DialogManager::OnEscape() {
    if (!stack.empty()) stack.back()->Close(true);
}

// An open dialog that is inactive, for instance with its parent, does not count, so this can be
// false while the stack is not empty.
bool DialogManager::IsDialogShowing() const {
    return std::any_of(stack.begin(), stack.end(), [](const Ref<Closeable>& each) { return each->IsActive(); });
}

void DialogManager::TestCloseDialog() {
    if (!stack.empty()) stack.back()->Close();
}

// Asked anew at each opening and closing, so a changed setting holds from the next one on.
bool DialogManager::IsAnimated() const {
    return gameManager.performanceManager->IsLobbyFeatureEnabled(LobbyFeature::DIALOG_ANIMATIONS);
}

// It fades along with the dialogs, and like the spinner is not seen during a short wait.
void DialogManager::ShowScrimBelow(Closeable& top) {
    scrim->object.SetActive(true);
    // First the scrim goes to the end, then the dialog: this leaves the scrim right below `top`
    // and above the other dialogs. The other way round it would cover `top`.
    scrim->object.MakeLastSibling();
    top.object.MakeLastSibling();
    KillTweens(*scrim);
    const float darkness = top.object.Find<LightScrim>() ? LightScrim::DARKNESS : style::SCRIM.a;
    const bool isWait = top.object.FindBelow<LoadingSpinner>(SceneObject::Finding::ALL);
    // The delay holds back only the darkness. The scrim is active from the start, so touches are
    // already kept from what lies behind during a short wait.
    FadeTo(*scrim, darkness, OPENING_SECONDS).SetDelay(isWait ? LoadingSpinner::HIDDEN_SECONDS : 0);
}

// Goes at once, without a fade. The fade that may still run is stopped first, or it would darken
// the scrim again; with alpha at 0, the next one starts from clear.
void DialogManager::HideScrim() {
    KillTweens(*scrim);
    scrim->color.a = 0;
    scrim->object.SetActive(false);
}

// --- Waiting ---------------------------------------------------------------------------------------------------------

Closeable& DialogManager::ShowLoadingSpinner() {
    return Show(LoadingSpinner::DIALOG, false).Get<Closeable>();
}

void DialogManager::ShowContactingServerDialog(const std::string& key) {
    // Only the first requester opens the dialog; those that follow just add their keys.
    if (requesterKeys.empty()) spinner = Ref<Closeable>(&ShowLoadingSpinner());
    requesterKeys.insert(key);
}

void DialogManager::HideContactingServerDialog(const std::string& key) {
    // With "a" and "b" waiting, hiding "a" changes nothing on screen and hiding "b" closes the
    // dialog. An unknown key is ignored, and one call takes a key back however often it was shown.
    if (requesterKeys.erase(key) == 0 || !requesterKeys.empty()) return;
    // The reference may be empty by now if the dialog has gone in another way.
    if (spinner) spinner->Close();
    spinner = {};
}

// --- Questions -------------------------------------------------------------------------------------------------------

void DialogManager::Tell(std::string_view title, std::string_view text, const TokenParameters& tokens,
                         const Action& closed) {
    // `closed` is given twice, for the button and for the cancel, so that it is heard whichever
    // way the player leaves.
    ShowOneButton(Translate(object, title), Translate(object, text, tokens), Translate(object, "Generic/OK"), closed,
                  closed);
}

// `showCloseButton` also serves as `canCancel` of the frame. Initialize runs after the frame and
// the content are tied together.
SceneObject& DialogManager::ShowOneButton(const Label& title, const std::string& body, const std::string& buttonText,
                                          Action buttonCallback, Action cancelCallback, bool showCloseButton) {
    auto& content = ShowFramed<ButtonsDialogContent>(ButtonsDialogContent::ONE_BUTTON, title, showCloseButton);
    content.Initialize(body, {{buttonText, std::move(buttonCallback)}}, std::move(cancelCallback));
    return content.object;
}

SceneObject& DialogManager::ShowTwoButton(const Label& title, const std::string& body,
                                          const std::string& buttonLeftText, Action leftCallback,
                                          const std::string& buttonRightText, Action rightCallback,
                                          Action cancelCallback, bool showCloseButton) {
    auto& content = ShowFramed<ButtonsDialogContent>(ButtonsDialogContent::TWO_BUTTONS, title, showCloseButton);
    // The order of this list matches the names: the left button first, then the right one.
    content.Initialize(body, {{buttonLeftText, std::move(leftCallback)}, {buttonRightText, std::move(rightCallback)}},
                       std::move(cancelCallback));
    return content.object;
}

DialogUI& DialogManager::ShowTextInput(const Label& title, const Label& content, const Label& button1,
                                       const Label& button2, const Label& input1, const Label& input2,
                                       bool showCloseButton, std::function<void(DialogUI&)> onSubmit) {
    auto& dialog = ShowFramed<DialogUI>(title, showCloseButton);
    dialog.Show(content, {button1, button2}, {input1, input2}, std::move(onSubmit));
    return dialog;
}

DialogUI& DialogManager::ShowThreeButton(const Label& title, const Label& content, const Label& button1Label,
                                         const Label& button2Label, const Label& button3Label, bool showCloseButton,
                                         std::function<void(DialogUI&)> onSubmit,
                                         std::function<void(DialogUI&)> onClose) {
    // `onClose` goes to the frame's Closed signal and hears of each close, while `onSubmit` goes
    // to the content.
    auto& dialog = ShowFramed<DialogUI>(title, showCloseButton, std::move(onClose));
    dialog.ShowButtonsOnly(content, {button1Label, button2Label, button3Label}, std::move(onSubmit));
    return dialog;
}

void DialogManager::ShowServerError(const std::string& code, const std::string& message, const std::string& details) {
    const std::string reason = Translate(object, message, {}, message.c_str());
    // With neither code nor details, the reason stands alone below the first sentence; otherwise
    // code, message and details take a line each, even if one of them is empty.
    const bool isPlain = code.empty() && details.empty();
    const std::string body = Translate(object, "Lobby/Dialog/ServerReturnedErrorMessage") + "\n" +
                             (isPlain ? reason : code + "\n message: " + reason + "\n details: " + details);
    SceneObject& content = ShowOneButton(Translate(object, "Lobby/Dialog/ServerErrorTitle"), MarkedText::Quote(body),
                                         Translate(object, "Generic/OK"));
    // `dialogFrame` is set here, because ShowOneButton goes through ShowFramed, which ties the
    // content to its frame before it returns. The title given above is needed too, since only a
    // titled frame turns red.
    content.Get<DialogContent>().dialogFrame->ShowAsError();
}

}  // namespace zandrel
