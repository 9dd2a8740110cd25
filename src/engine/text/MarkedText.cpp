/*
 * Turns texts with marks in angle brackets into plain UTF-16 text and a list of parts that say
 * from which place on a format holds. Read keeps the open marks in a list and begins a new part
 * after each mark that starts or ends a format. Quote writes a foreign text so that Read gives its
 * signs back unchanged, apart from those that turn the direction. InCapitals carries the parts
 * over to the changed text. FormatAt searches the parts by halves, so they must stay sorted by
 * where they begin.
 */
#include "engine/text/MarkedText.h"

#include <algorithm>
#include <charconv>
#include <functional>
#include <iterator>
#include <utility>

#include "engine/text/Utf16.h"

namespace zandrel {
namespace {

using Format = MarkedText::Format;

constexpr std::pair<std::string_view, std::uint32_t> COLORS[] = {
    {"white", 0xFFFFFF},  {"black", 0x000000},  {"red", 0xFF0000},  {"green", 0x00FF00}, {"blue", 0x0000FF},
    {"yellow", 0xFFFF00}, {"orange", 0xFF8000}, {"grey", 0x808080}, {"gray", 0x808080},  {"purple", 0xA020F0},
};

/// As a mark, it stands for "<" in a quoted text.
constexpr std::string_view QUOTED_SIGN = "lt";

constexpr char16_t BEGIN_ISOLATED = 0x2068;
constexpr char16_t END_ISOLATED = 0x2069;

// The embeddings, overrides and isolates of Unicode, with the signs that end them.
constexpr bool TurnsDirection(char16_t sign) {
    return (sign >= 0x202A && sign <= 0x202E) || (sign >= 0x2066 && sign <= 0x2069);
}

std::optional<Color> ColorOf(std::string_view value) {
    for (const auto& [name, rgb] : COLORS) {
        if (value == name) return Color::Hex(rgb);
    }
    // Six digits are red, green and blue; eight have the opacity at the end. "#FF8000CC" gives
    // FF8000 and 0xCC / 255 = 0.8.
    if (!value.starts_with('#') || (value.size() != 7 && value.size() != 9)) return std::nullopt;
    std::uint32_t number = 0;
    const auto [end, error] = std::from_chars(value.data() + 1, value.data() + value.size(), number, 16);
    // from_chars stops without an error at the first sign that is no digit, so "#12345G" is
    // refused only because the end is compared.
    if (error != std::errc() || end != value.data() + value.size()) return std::nullopt;
    if (value.size() == 7) return Color::Hex(number);
    return Color::Hex(number >> 8U, static_cast<float>(number & 0xFFU) / 255);
}

std::optional<float> SizeOf(std::string_view value) {
    int percent = 0;
    const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), percent);
    // Exactly "%" must be left behind the number: "70%" gives 0.7, while "70", "70px" and "0%"
    // give none.
    if (error != std::errc() || std::string_view(end, value.data() + value.size()) != "%" || percent <= 0) {
        return std::nullopt;
    }
    return static_cast<float>(percent) / 100;
}

/// A mark that holds until it is ended.
struct Mark {
    // Looks into the source of Read, as does the value that a link captures, so a mark must not
    // outlive that source.
    std::string_view kind;
    std::function<void(Format&)> apply;
};

/// None when it is no mark, but a part of the text.
std::optional<Mark> MarkOf(std::string_view inside) {
    const std::size_t equals = inside.find('=');
    const std::string_view kind = inside.substr(0, equals);
    std::string_view value = equals == std::string_view::npos ? std::string_view() : inside.substr(equals + 1);
    // A single quotation mark is not taken for both the opening and the closing one.
    if (value.size() > 1 && value.front() == '"' && value.back() == '"') value = value.substr(1, value.size() - 2);
    if (inside == "nobr") return Mark{kind, [](Format& format) { format.unbroken = true; }};
    if (kind == "link" && !value.empty()) return Mark{kind, [value](Format& format) { format.link = value; }};
    if (kind == "color") {
        if (const auto color = ColorOf(value)) return Mark{kind, [color](Format& format) { format.color = color; }};
    }
    if (kind == "size") {
        if (const auto size = SizeOf(value)) return Mark{kind, [size](Format& format) { format.size = *size; }};
    }
    return std::nullopt;
}

bool IsEnd(std::string_view inside) {
    return inside == "/color" || inside == "/size" || inside == "/link" || inside == "/nobr";
}

}  // namespace

MarkedText MarkedText::Plain(std::string_view text) {
    return {ToUtf16(text), {}};
}

MarkedText MarkedText::Read(std::string_view source) {
    MarkedText result;
    std::vector<Mark> open;
    std::string plain;
    // The bytes are converted a whole part at a time, so a character of several bytes is not torn.
    // The exchange leaves plain empty for the next part.
    const auto finishPart = [&] { result.text += ToUtf16(std::exchange(plain, {})); };
    const auto beginPart = [&] {
        // Must come first: only then is the size of the text the place where the new format
        // begins.
        finishPart();
        Format format;
        // Later marks overwrite earlier ones: "<size=70%><size=50%>" gives 0.5 and not 0.35.
        for (const Mark& mark : open)
            mark.apply(format);
        result.parts.push_back({result.text.size(), std::move(format)});
    };
    while (!source.empty()) {
        // Without a ">" behind it, a "<" has nothing inside, is no mark and stays in the text.
        const std::size_t end = source.front() == '<' ? source.find('>') : std::string_view::npos;
        const std::string_view inside = end == std::string_view::npos ? std::string_view() : source.substr(1, end - 1);
        if (inside == QUOTED_SIGN) {
            plain += '<';
        } else if (IsEnd(inside)) {
            // It takes back the last mark of its kind, also when others began after that.
            const auto last = std::find_if(open.rbegin(), open.rend(),
                                           [&](const Mark& mark) { return mark.kind == inside.substr(1); });
            // The base of a reverse iterator lies one behind its element, hence the step. An end
            // without an open mark of its kind changes no format, but is still taken out.
            if (last != open.rend()) open.erase(std::next(last).base());
            beginPart();
        } else if (auto mark = MarkOf(inside)) {
            open.push_back(std::move(*mark));
            beginPart();
        } else {
            // Only one byte is taken, so that a mark further on is still found: in "<b
            // <color=red>" the first "<" stays and the color holds.
            plain += source.front();
            source.remove_prefix(1);
            continue;
        }
        source.remove_prefix(end + 1);
    }
    finishPart();
    return result;
}

std::string MarkedText::Quote(std::string_view text) {
    const std::u16string signs = ToUtf16(text);
    std::u16string quoted(1, BEGIN_ISOLATED);
    for (const char16_t sign : signs) {
        if (sign == u'<') {
            quoted.append(u"<lt>");
        } else if (!TurnsDirection(sign)) {
            quoted += sign;
        }
    }
    return ToUtf8(quoted += END_ISOLATED);
}

MarkedText MarkedText::InCapitals(const std::string& culture) const {
    MarkedText result;
    std::size_t place = 0;
    const auto addUntil = [&](std::size_t end) {
        // Capitals may be longer than the letters they come from, so each stretch is converted by
        // itself and the next part begins where the new text then ends.
        result.text += ToCapitals(std::u16string_view(text).substr(place, end - place), culture);
        place = end;
    };
    for (const Part& part : parts) {
        addUntil(part.begin);
        result.parts.push_back({result.text.size(), part.format});
    }
    addUntil(text.size());
    return result;
}

const Format& MarkedText::FormatAt(std::size_t place) const {
    static const Format NONE;
    // Finds the first part behind the place; the one before it holds. With several parts at one
    // place that is the last, which knows all marks opened there.
    const auto after = std::upper_bound(parts.begin(), parts.end(), place,
                                        [](std::size_t wanted, const Part& part) { return wanted < part.begin; });
    return after == parts.begin() ? NONE : std::prev(after)->format;
}

}  // namespace zandrel
