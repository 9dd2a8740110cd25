/*
 * Edits a UTF-16 text with a caret and an anchor, between which the selection lies. The stops tell
 * at which places the caret may stand, so that no letter is split; Fit brings a requested place to
 * one of them. Every edit goes through Insert and SetText, which computes the stops anew for the
 * whole text.
 */
#include "engine/text/EditedText.h"

#include <algorithm>
#include <unicode/uchar.h>
#include <utility>

#include "engine/text/Shaper.h"
#include "engine/text/Utf16.h"

namespace zandrel {

void EditedText::SetText(std::u16string newText) {
    text = std::move(newText);
    stops = shaper.CaretsOf(text);
    caret = anchor = text.size();
}

std::size_t EditedText::Fit(std::size_t place) const {
    place = std::min(place, text.size());
    // The start and the end of the text are accepted without asking the stops.
    while (place > 0 && place < text.size() && !stops[place])
        --place;
    return place;
}

void EditedText::MoveCaret(std::size_t place, bool selects) {
    caret = Fit(place);
    if (!selects) anchor = caret;
}

void EditedText::Select(std::size_t begin, std::size_t end) {
    anchor = Fit(begin);
    caret = Fit(end);
}

// Looks both ways from the place: in "one two", place 3 selects "one", though a space follows it.
void EditedText::SelectWordAt(std::size_t place) {
    std::size_t begin = Fit(place);
    while (begin > 0 && IsInWord(Before(begin)))
        begin = Before(begin);
    std::size_t end = Fit(place);
    while (end < text.size() && IsInWord(end))
        end = After(end);
    Select(begin, end);
}

void EditedText::Insert(std::u16string_view added, std::size_t limit) {
    const std::size_t begin = SelectionBegin();
    const std::size_t left = text.size() - (SelectionEnd() - begin);
    std::u16string fitting(added);
    if (left + added.size() > limit) {
        const std::vector<bool> letters = shaper.CaretsOf(fitting);
        // With a limit of 10 and 8 units left, 2 units fit, or fewer if that would split a letter.
        // When the rest alone exceeds the limit, nothing is added, but the selection is still
        // replaced.
        std::size_t end = limit > left ? limit - left : 0;
        while (end > 0 && !letters[end])
            --end;
        fitting.resize(end);
    }
    std::u16string changed = text;
    changed.replace(begin, SelectionEnd() - begin, fitting);
    SetText(std::move(changed));
    // SetText has put the caret at the end, so it is moved back behind the added text.
    MoveCaret(begin + fitting.size());
}

void EditedText::EraseTo(std::size_t place) {
    // An existing selection is erased instead, and the place is then ignored.
    if (!HasSelection()) MoveCaret(place, true);
    Insert(u"", text.size());
}

std::size_t EditedText::After(std::size_t place) const {
    if (place < text.size()) ++place;
    while (place < text.size() && !stops[place])
        ++place;
    return place;
}

std::size_t EditedText::Before(std::size_t place) const {
    return place > 0 ? Fit(place - 1) : 0;
}

// Reads the character at the place, so callers make sure that it lies before the end.
bool EditedText::IsInWord(std::size_t place) const {
    return u_isalnum(static_cast<UChar32>(TakeCharacter(text, place))) != 0;
}

std::size_t EditedText::WordAfter(std::size_t place) const {
    while (place < text.size() && !IsInWord(place))
        place = After(place);
    while (place < text.size() && IsInWord(place))
        place = After(place);
    return place;
}

// Skips what is no word, then the word itself: in "one two" it goes from 7 to 4, and from 4 to 0.
std::size_t EditedText::WordBefore(std::size_t place) const {
    while (place > 0 && !IsInWord(Before(place)))
        place = Before(place);
    while (place > 0 && IsInWord(Before(place)))
        place = Before(place);
    return place;
}

}  // namespace zandrel
