#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Color.h"

namespace zandrel {

/// A text without its marks, and what they said about its parts.
struct MarkedText {
    struct Format {
        std::optional<Color> color;
        float size = 1;         // a factor
        std::string link;       // the name of what a click on it opens
        bool unbroken = false;  // no line may end within

        bool operator==(const Format& other) const = default;
    };
    /// From here to the next part.
    struct Part {
        std::size_t begin;
        Format format;
    };

    /// Every sign stands for itself, as in all that players have written.
    static MarkedText Plain(std::string_view text);

    /// For texts of our own. Takes out
    ///
    ///     <color=green>…</color>  <color=#FF8000>…</color>  <color=#FF8000CC>…</color>
    ///     <size=70%>…</size>  <link=rules>…</link>  <nobr>…</nobr>
    ///
    /// and leaves everything else as it stands.
    static MarkedText Read(std::string_view text);

    /// A player's text that is put into one of our own: its signs are no marks there, and its direction does not reach
    /// beyond it.
    static std::string Quote(std::string_view text);

    /// The same in the capitals of a culture.
    MarkedText InCapitals(const std::string& culture) const;

    const Format& FormatAt(std::size_t place) const;

    std::u16string text;
    std::vector<Part> parts;  // in the order of the text; what lies before the first has no format
};

}  // namespace zandrel
