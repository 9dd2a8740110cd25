#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "core/Signal.h"
#include "engine/text/TextStyle.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/PointerListener.h"
#include "engine/ui/Style.h"

namespace zandrel {

class FontFamily;
class Fonts;
class TextLayout;
struct ShapedText;
struct TextPaint;

/// Shows a text in its rectangle. It is laid out when it is first needed and kept until something about it changes.
class Text : public Graphic, public PointerListener {
public:
    explicit Text(std::string_view plain = {}, float size = TextStyle().size);
    ~Text() override;

    /// Every sign stands for itself. For all that players have written.
    void SetText(std::string_view plain) { Set(plain, false); }
    /// Reads the marks of `MarkedText`. For texts of our own; a player's name within one is quoted by
    /// `MarkedText::Quote`.
    void SetMarkedText(std::string_view marked) { Set(marked, true); }
    /// As it was set.
    const std::string& GetText() const { return source; }

    TextStyle style;
    /// None: those that all texts share.
    std::shared_ptr<const FontFamily> fonts;
    /// Heavy capitals with an outline, for titles, buttons and large figures. Not for what players wrote.
    bool display = false;
    bool underlined = false;
    /// How far it reaches around each letter, in units of the canvas. Display letters choose by themselves at 0.
    float outline = 0;
    Color outlineColor = style::EDGE;

    /// Takes the size of its text, and of each later one, until it is given another size or a layout group's.
    void FollowText();
    /// When something else than the text has changed how large it is written.
    void FollowAgain();

    /// What it needs for a single line.
    float PreferredWidth() const;
    /// What it needs when it is so wide.
    float PreferredHeight(float width) const;

    /// Its origin is the upper left corner of the rectangle.
    const TextLayout& Layout() const;
    /// Raised with the name of a link that was clicked, when the text catches the pointer.
    Signal<const std::string&> LinkClicked;

    void Wish(LayoutAxis axis, SizeWish& wish) const override;
    Rectangle Area() const override;
    void Draw(QuadList& quads, float alpha) const override;
    void OnPointerClick(PointerEvent& event) override;

protected:
    /// A point of its object's own space as a point of the layout.
    Vector2 ToLayout(Vector2 own) const;

private:
    struct Cache;

    void Set(std::string_view text, bool isMarked);
    const FontFamily& FontsInUse() const;
    /// No smaller than its canvas allows.
    TextStyle StyleInUse() const;
    TextPaint Paint() const;
    bool FollowsText() const;
    const std::shared_ptr<const ShapedText>& Shaped() const;

    Fonts& shared;
    std::string source;
    bool marked = false;
    std::optional<Vector2> followed;  // the size that the text gave it
    std::unique_ptr<Cache> cache;
};

}  // namespace zandrel
