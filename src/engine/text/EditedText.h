#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

namespace zandrel {

class Shaper;

/// A text that is being written: its caret, what is selected, and how keys change it. Places count UTF-16 units and lie
/// between whole letters.
class EditedText {
public:
    explicit EditedText(Shaper& letters) : shaper(letters) {}

    const std::u16string& Text() const { return text; }
    /// The caret goes to the end.
    void SetText(std::u16string newText);

    std::size_t Caret() const { return caret; }
    /// Equal places: nothing is selected.
    std::size_t SelectionBegin() const { return std::min(caret, anchor); }
    std::size_t SelectionEnd() const { return std::max(caret, anchor); }
    bool HasSelection() const { return caret != anchor; }
    std::u16string Selection() const { return text.substr(SelectionBegin(), SelectionEnd() - SelectionBegin()); }

    /// `selects`: what lies between the old place and the new one is selected, with what was before.
    void MoveCaret(std::size_t place, bool selects = false);
    void Select(std::size_t begin, std::size_t end);
    void SelectAll() { Select(0, text.size()); }
    void SelectWordAt(std::size_t place);

    /// In the place of what is selected. `limit` is the greatest length; what goes beyond is left out.
    void Insert(std::u16string_view added, std::size_t limit);
    /// What is selected, or else everything up to that place.
    void EraseTo(std::size_t place);

    std::size_t After(std::size_t place) const;
    std::size_t Before(std::size_t place) const;
    std::size_t WordAfter(std::size_t place) const;
    std::size_t WordBefore(std::size_t place) const;

private:
    std::size_t Fit(std::size_t place) const;
    bool IsInWord(std::size_t place) const;

    Shaper& shaper;
    std::u16string text;
    std::vector<bool> stops;
    std::size_t caret = 0;
    std::size_t anchor = 0;
};

}  // namespace zandrel
