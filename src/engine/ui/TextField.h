#pragma once

#include <string>
#include <string_view>

#include "core/Signal.h"
#include "engine/text/EditedText.h"
#include "engine/ui/Control.h"
#include "engine/ui/DragListener.h"

namespace zandrel {

class Text;
class TextCursor;

/// Lets the player write. It has the usual keys, the clipboard and input methods. What is written is always plain text.
class TextField final : public Control, public DragListener {
public:
    enum class Content { ANY, LETTERS_AND_DIGITS, EMAIL, PASSWORD };

    explicit TextField(std::string_view placeholder = {});

    std::string GetText() const;
    void SetText(std::string_view text);
    /// Raised for every change, whoever made it.
    Signal<const std::string&> Changed;
    /// Enter was pressed.
    Signal<const std::string&> Submitted;
    /// It lost the focus. True when Escape took back what was written.
    Signal<bool> Ended;

    Content content = Content::ANY;
    /// The greatest length, in UTF-16 units.
    std::size_t limit = 1000;
    /// Enter begins a new line, and Control+Enter submits.
    bool hasLines = false;
    /// Escape takes the focus away, but not what was written.
    bool keepsText = false;
    /// Can still be selected and copied.
    bool readOnly = false;

    /// Seen while it has the focus.
    Ref<Graphic> ring;

    /// How the text and the one that stands in an empty field look.
    Text& GetLabel() const { return *label; }
    Text& GetPlaceholder() const { return *placeholder; }

    void SelectAll();

    bool TakeKey(const InputEvent& event) override;
    void OnFocused() override;
    void OnUnfocused() override;
    void OnLaidOut() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnDragBegin(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

private:
    void Insert(std::u16string_view added);
    void Compose(std::u16string letters, int caret);
    bool Accepts(char32_t letter) const;
    bool TakeKeyDown(const InputEvent& event);
    bool TakeShortcut(Key key);
    bool MoveBy(Key key, bool selects, bool far);
    void Erase(bool forwards, bool wholeWord);
    void Copy() const;

    /// After a change.
    void Show(const std::u16string& before);
    std::u16string ShownText() const;
    std::size_t PlaceAt(Vector2 world) const;
    void PlaceCaret(const PointerEvent& event);
    void KeepInView(const Rectangle& caret);
    void MoveLetters(Vector2 to);
    void ShowCursor(const Rectangle& caret);

    EditedText edited;
    std::u16string composition;  // stands at the caret and is no part of the text yet
    std::size_t compositionCaret = 0;
    std::u16string original;  // as it was when the focus came

    SceneObject* view;
    TextCursor* cursor;
    Text* label;
    Text* placeholder;
    double lastMove = 0;  // of the caret, which does not blink then
    double lastPress = -1;
    bool selecting = false;
    bool cancelled = false;
};

}  // namespace zandrel
