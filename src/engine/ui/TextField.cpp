/*
 * Edits a text in UTF-16 and shows it through a label, a placeholder and a cursor inside a mask.
 * Keys lead from TakeKey to inserting, erasing or moving the caret, and changes of the text end in
 * Show, which updates the label and raises Changed. The pointer finds its place in the text
 * through the label's layout. OnLaidOut builds the cursor and the shift of the letters anew, so
 * moving the caret needs no call to redraw. While a word is being composed the label holds more
 * than the text, so keys and presses leave the caret alone.
 */
#include "engine/ui/TextField.h"

#include <algorithm>
#include <cmath>
#include <unicode/uchar.h>

#include "engine/input/Input.h"
#include "engine/input/Touch.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/text/Fonts.h"
#include "engine/text/TextLayout.h"
#include "engine/text/Utf16.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ElementMask.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Style.h"
#include "engine/ui/Text.h"
#include "engine/ui/TextCursor.h"

namespace zandrel {
namespace {

constexpr char16_t HIDDEN_LETTER = u'\u2022';
constexpr double DOUBLE_PRESS = 0.4;  // seconds
constexpr float CARET_WIDTH = 2;

template <class T>
T& AddPart(SceneObject& parent, const char* name) {
    SceneObject& part = parent.Child(name);
    part.Rect().Stretch();
    return part.Add<T>();
}

}  // namespace

TextField::TextField(std::string_view emptyText)
    : edited(scene.System<Fonts>().shaper),
      view(&AddPart<ElementMask>(object, "View").object),
      cursor(&AddPart<TextCursor>(*view, "Cursor")),
      label(&AddPart<Text>(*view, "Text")),
      placeholder(&AddPart<Text>(*view, "Placeholder")) {
    view->Rect().Stretch(style::GAP, 4, style::GAP, 4);
    for (Text* text : {label, placeholder}) {
        text->style.align = TextAlign::START;
        text->style.size = style::FIELD_TEXT_SIZE;
        text->style.wraps = false;
        text->color = style::TEXT;
    }
    placeholder->color = style::FAINT_TEXT;
    placeholder->SetText(emptyText);
}

std::string TextField::GetText() const {
    return ToUtf8(edited.Text());
}

void TextField::SetText(std::string_view text) {
    // A copy, because the text is emptied and filled again before the two are compared.
    const std::u16string before = edited.Text();
    const std::size_t caret = edited.Caret();
    edited.SetText({});
    // The limit applies here, but neither readOnly nor Accepts does.
    edited.Insert(ToUtf16(text), limit);
    // Only put into capitals and the like: the player writes on where they were.
    if (edited.Text().size() == before.size()) edited.MoveCaret(caret);
    if (original == before) original = edited.Text();  // the player has changed nothing that could be taken back
    Show(before);
}

void TextField::SelectAll() {
    edited.SelectAll();
}

// Writing

bool TextField::Accepts(char32_t letter) const {
    constexpr std::u32string_view IN_ADDRESSES = U"@!#$%&'*+-/=?^_`{|}~.";
    const auto character = static_cast<UChar32>(letter);
    // Decided before the check for control signs, which would refuse it.
    if (letter == U'\n') return hasLines;
    if (IsControl(letter)) return false;
    if (content == Content::LETTERS_AND_DIGITS) return u_isalnum(character) != 0;
    if (content != Content::EMAIL) return true;
    // The bound of 0x80 is needed because u_isalnum also accepts letters of other scripts.
    return letter < 0x80 && (u_isalnum(character) != 0 || IN_ADDRESSES.find(letter) != std::u32string_view::npos);
}

void TextField::Insert(std::u16string_view added) {
    if (readOnly) return;
    std::u16string accepted;
    for (std::size_t place = 0; place < added.size();) {
        const std::size_t begin = place;
        // A character is kept or dropped whole, even when it takes two UTF-16 units. Where only
        // letters and digits are accepted, "a-b" goes in as "ab".
        if (Accepts(TakeCharacter(added, place))) accepted += added.substr(begin, place - begin);
    }
    const std::u16string before = edited.Text();
    edited.Insert(accepted, limit);
    Show(before);
}

void TextField::Erase(bool forwards, bool wholeWord) {
    if (readOnly) return;
    const std::u16string before = edited.Text();
    const std::size_t caret = edited.Caret();
    if (forwards) {
        edited.EraseTo(wholeWord ? edited.WordAfter(caret) : edited.After(caret));
    } else {
        edited.EraseTo(wholeWord ? edited.WordBefore(caret) : edited.Before(caret));
    }
    Show(before);
}

void TextField::Copy() const {
    if (edited.HasSelection() && content != Content::PASSWORD) {
        interface.GetDevice().SetClipboardText(ToUtf8(edited.Selection()));
    }
}

void TextField::Show(const std::u16string& before) {
    // Restarts the blinking, so the caret is seen right after each change.
    lastMove = scene.time.realNow;
    label->SetText(ToUtf8(ShownText()));
    placeholder->SetEnabled(edited.Text().empty() && composition.empty());
    // Comes last, so a listener finds the label up to date and may set the text itself.
    if (edited.Text() != before) Changed.Raise(GetText());
}

std::u16string TextField::ShownText() const {
    // One sign for each UTF-16 unit, so that a place in the label is also a place in the text.
    if (content == Content::PASSWORD) return std::u16string(edited.Text().size(), HIDDEN_LETTER);
    return std::u16string(edited.Text()).insert(edited.Caret(), composition);
}

// Keys

bool TextField::TakeKey(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    if (event.kind == Kind::TEXT) {
        // The finished text takes the place of the word being composed, which would otherwise stay
        // beside it.
        Compose({}, 0);
        Insert(ToUtf16(event.text));
        return true;
    }
    if (event.kind == Kind::COMPOSITION) {
        if (!readOnly) Compose(ToUtf16(event.text), event.caret);
        return true;
    }
    // While a word is being composed, keys are for the input method.
    return event.kind == Kind::KEY_DOWN && (!composition.empty() || TakeKeyDown(event));
}

void TextField::Compose(std::u16string letters, int caret) {
    composition = std::move(letters);
    compositionCaret = 0;
    // The event counts the caret in characters, but the composition is indexed in UTF-16 units. A
    // caret of 2 after a pair and a single unit becomes 3, and one beyond the end stops there.
    for (; caret > 0 && compositionCaret < composition.size(); --caret)
        TakeCharacter(composition, compositionCaret);
    // The text itself is unchanged, so Changed is not raised for unfinished words.
    Show(edited.Text());
}

bool TextField::TakeKeyDown(const InputEvent& event) {
    const Input& input = scene.input;
    const bool control = input.IsHeld(Key::LEFT_CONTROL) || input.IsHeld(Key::RIGHT_CONTROL);
    const bool shift = input.IsHeld(Key::LEFT_SHIFT) || input.IsHeld(Key::RIGHT_SHIFT);
    if (input.IsFedBy("Submit", event.key)) {
        // In a field with lines the plain key begins a new one and control submits. A held key
        // goes on making lines but submits only once.
        if (hasLines && !control) {
            Insert(u"\n");
        } else if (!event.repeated) {
            Submitted.Raise(GetText());
        }
        return true;
    }
    if (input.IsFedBy("Cancel", event.key)) {
        cancelled = !keepsText;
        // The old text and `cancelled` are set before the focus goes, because OnUnfocused passes
        // `cancelled` on to the listeners of Ended.
        if (cancelled) SetText(ToUtf8(original));
        interface.SetFocus(nullptr);
        return true;
    }
    switch (event.key) {
        case Key::TAB:
            return false;
        case Key::BACKSPACE:
        case Key::DELETE:
            Erase(event.key == Key::DELETE, control);
            return true;
        default:
            return (control && TakeShortcut(event.letter == Key::NONE ? event.key : event.letter)) ||
                   MoveBy(event.key, shift, control);
    }
}

bool TextField::TakeShortcut(Key key) {
    if (key == Key::A) SelectAll();
    if (key == Key::C || key == Key::X) Copy();
    // Without a selection Erase would take the letter before the caret. A password is not copied,
    // so it is not cut either.
    if (key == Key::X && edited.HasSelection() && content != Content::PASSWORD) Erase(false, false);
    if (key == Key::V) Insert(ToUtf16(interface.GetDevice().ClipboardText()));
    // Taken even when there was nothing to do, such as copying without a selection.
    return key == Key::A || key == Key::C || key == Key::X || key == Key::V;
}

bool TextField::MoveBy(Key key, bool selects, bool far) {
    const TextLayout& layout = label->Layout();
    const std::size_t caret = edited.Caret();
    const Rectangle place = layout.CaretAt(caret);
    std::size_t goal = caret;
    // Odd levels are read from the right: there the right key goes backwards in the text.
    if (key == Key::LEFT || key == Key::RIGHT) {
        // Lines that are read from the right go on to the left.
        const bool forwards = (key == Key::RIGHT) != (layout.Text().LevelAt(caret) % 2 != 0);
        // Without shift, an arrow goes to that end of the selection instead of one letter on.
        if (edited.HasSelection() && !selects) {
            goal = forwards ? edited.SelectionEnd() : edited.SelectionBegin();
        } else if (far) {
            goal = forwards ? edited.WordAfter(caret) : edited.WordBefore(caret);
        } else {
            goal = forwards ? edited.After(caret) : edited.Before(caret);
        }
    } else if (far && (key == Key::HOME || key == Key::END)) {
        goal = key == Key::HOME ? 0 : edited.Text().size();
    } else if (key == Key::HOME) {
        goal = layout.LineOf(caret).begin;
    } else if (key == Key::END) {
        // All lines but the last one end with a space or a sign that is not shown.
        const TextLayout::Line& line = layout.LineOf(caret);
        // The lines are compared by address, so `line` has to stay a reference. For a first line
        // "hello " that ends at 6, the caret goes to 5, since 6 already belongs to the next line.
        goal = &line == &layout.Lines().back() ? line.end : edited.Before(line.end);
    } else if (hasLines && (key == Key::UP || key == Key::DOWN)) {
        // Heights grow upwards, so the line above is reached by adding. Starting from the caret's
        // centre aims at the middle of that line.
        const float step = key == Key::UP ? place.height : -place.height;
        goal = layout.PlaceAt(place.Centre() + Vector2{0, step});
    } else {
        // Up and down are left to others in a field without lines. Other keys count as taken,
        // since their letters arrive as TEXT events.
        return key != Key::UP && key != Key::DOWN;
    }
    edited.MoveCaret(goal, selects);
    lastMove = scene.time.realNow;
    return true;
}

// The focus

void TextField::OnFocused() {
    // What Cancel brings back.
    original = edited.Text();
    cancelled = false;
    lastMove = scene.time.realNow;
    if (!hasLines) SelectAll();
}

void TextField::OnUnfocused() {
    // Moving the caret to where it is, without selecting, drops the selection.
    edited.MoveCaret(edited.Caret());
    Compose({}, 0);
    Ended.Raise(cancelled);
}

// The pointer

std::size_t TextField::PlaceAt(Vector2 world) const {
    const Rectangle area = label->rect.Area();
    const Vector2 own = label->transform.ToLocal(world);
    // The same step as Text::ToLayout. The label's transform includes its shift, so letters that
    // have moved are still found.
    return label->Layout().PlaceAt(own - Vector2{area.x, area.y + area.height});
}

void TextField::PlaceCaret(const PointerEvent& event) {
    if (event.button != MouseButton::LEFT || !HasFocus() || !composition.empty()) return;
    const std::size_t place = PlaceAt(event.world);
    const double now = scene.time.realNow;
    // Two presses within 0.4 seconds select a word only if both fall on the same place in the
    // text.
    if (now - lastPress < DOUBLE_PRESS && place == edited.Caret()) {
        edited.SelectWordAt(place);
    } else {
        edited.MoveCaret(place);
    }
    lastPress = lastMove = now;
}

void TextField::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    if (event.finger == Touch::MOUSE) PlaceCaret(event);
}

void TextField::OnPointerClick(PointerEvent& event) {
    event.Take();
    // A finger places the caret when it leaves, as its press may still become a drag.
    if (event.finger != Touch::MOUSE) PlaceCaret(event);
}

// A finger that drags a field without the focus scrolls the list around it.
void TextField::OnDragBegin(PointerEvent& event) {
    selecting = HasFocus() && composition.empty();
    if (!selecting) return;
    event.Take();
    // The selection starts where the pointer went down, not where it was when the drag was
    // noticed.
    edited.MoveCaret(PlaceAt(event.worldStart));
    edited.MoveCaret(PlaceAt(event.world), true);
}

void TextField::OnDrag(PointerEvent& event) {
    if (selecting) edited.MoveCaret(PlaceAt(event.world), true);
}

// What is seen

void TextField::OnLaidOut() {
    if (ring) ring->SetEnabled(HasFocus());
    label->style.wraps = hasLines;
    label->style.height = hasLines ? TextHeight::TOP : TextHeight::MIDDLE;
    cursor->selected.clear();
    cursor->lines.clear();
    // Without the focus the letters go back to their start and no cursor is shown.
    if (!HasFocus()) return MoveLetters({});
    // The composed word stands in the label from the caret on, so the caret within it is added.
    const Rectangle caret = label->Layout().CaretAt(edited.Caret() + compositionCaret);
    KeepInView(caret);
    ShowCursor(caret);
}

// Moves the letters when they are more than there is room for, and leaves no gap beside them.
void TextField::KeepInView(const Rectangle& caret) {
    const auto shift = [](float now, float caretBegin, float caretEnd, float begin, float end, float room) {
        if (end - begin <= room) return 0.0F;
        // Moves no further than the caret needs. With room for 100, letters from 0 to 150 and a
        // caret from 120 to 122, a shift of 0 becomes -22.
        now = std::max(std::min(now, room - caretEnd), -caretBegin);
        // The bounds are in order only because letters that fit have returned above.
        return std::clamp(now, room - end, -begin);
    };
    const Vector2 room = view->Rect().Size();
    const Rectangle lines = label->Layout().Bounds();
    const Vector2 now = label->rect.AnchoredPosition();
    // Heights count from the upper edge, where they are 0, downwards.
    const Vector2 moved{shift(now.x, caret.x, caret.x + CARET_WIDTH, lines.x, lines.Max().x + CARET_WIDTH, room.x),
                        -shift(-now.y, -caret.Max().y, -caret.y, -lines.Max().y, -lines.y, room.y)};
    MoveLetters(moved);
}

void TextField::MoveLetters(Vector2 to) {
    label->rect.SetAnchoredPosition(to);
    // The cursor's areas are counted like the letters, so both have to move together.
    cursor->rect.SetAnchoredPosition(to);
}

void TextField::ShowCursor(const Rectangle& caret) {
    constexpr double BLINK = 0.5;  // seconds
    const TextLayout& layout = label->Layout();
    const Rectangle area = cursor->rect.Area();
    // From the layout, which starts at the upper left corner, to the cursor's own space.
    const auto own = [&](Rectangle part) {
        part.x += area.x;
        part.y += area.y + area.height;
        return part;
    };
    for (const Rectangle& part : layout.AreasOf(edited.SelectionBegin(), edited.SelectionEnd()))
        cursor->selected.push_back(own(part));
    for (const Rectangle& part : layout.AreasOf(edited.Caret(), edited.Caret() + composition.size()))
        cursor->lines.push_back(own({part.x, part.y, part.width, CARET_WIDTH}));
    const Rectangle shown = own({caret.x, caret.y, CARET_WIDTH, caret.height});
    cursor->color = style::MARK;
    // What is selected still shows in a field that can only be read, but no caret does.
    if (readOnly) return;
    // Shown for the first half of each second since the last move: after 1.2 seconds it is seen,
    // after 1.7 it is not.
    if (std::fmod(scene.time.realNow - lastMove, 2 * BLINK) < BLINK) cursor->lines.push_back(shown);
    const Canvas* canvas = CanvasOf(object);
    if (!canvas) return;
    const Vector2 low = canvas->WorldToScreen(cursor->transform.ToWorld(shown.Min()));
    // Set whether or not the caret is in the visible half of its blinking.
    scene.input.caret = Rectangle::Between(low, canvas->WorldToScreen(cursor->transform.ToWorld(shown.Max())));
}

}  // namespace zandrel
