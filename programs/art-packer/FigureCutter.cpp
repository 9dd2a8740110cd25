/*
 * Cuts the drawing of a figure into one SVG for each group with a joint, and puts the usual ones
 * together again as a whole, once for each skin. ReadFigure follows the group tags with a stack
 * and collects the parts; CutFigure recolours their shapes for each entry of SkinsOf and wraps
 * them with DrawingOf, which turns a joint into a pivot. RecolorDrawing only swaps the colours of
 * a drawing. The SVG is searched with regular expressions instead of being parsed, so drawings
 * must keep to the form that these expect.
 */
#include "FigureCutter.h"

#include <algorithm>
#include <fmt/format.h>
#include <map>
#include <regex>
#include <sstream>
#include <stdexcept>
#include <string>

#include "core/Files.h"

namespace zandrel {
namespace {

/// Around the drawing, so that a sword may reach beyond its edge.
constexpr int MARGIN = 8;
/// Where a figure stands, above the lower edge of its drawing.
constexpr float FEET = 10;
using Colors = std::map<std::string, std::string>;

struct Part {
    std::string name;
    float x = 0;
    float y = 0;
    std::string shapes;
};

struct FigureDrawing {
    int width = 0;
    int height = 0;
    std::string prefixes;  // what a drawing program adds has names with them
    std::vector<Part> parts;
};

/// Seen only at times: from behind, and when what it holds is elsewhere.
bool IsUsuallyHidden(const std::string& part) {
    return part == "head-back" || part == "hand-empty";
}

/// Each guardian moves these.
void CheckGuardian(const FigureDrawing& figure) {
    for (const char* name : {"foot-far", "foot-near", "body", "off", "head", "head-back", "hand"}) {
        const auto isNamed = [name](const Part& part) { return part.name == name; };
        if (std::ranges::none_of(figure.parts, isNamed)) {
            throw std::runtime_error(fmt::format("the guardian lacks the group \"{}\" with its data-joint", name));
        }
    }
}

/// A `<g …>` that is not closed yet.
struct Group {
    std::string attributes;
    std::size_t begin;  // of what it holds
};

std::string AttributeOf(const Group& group, const std::string& name) {
    std::smatch found;
    // The blank before the name keeps "id" from being found at the end of a longer name such as
    // "data-id". An attribute that is absent gives the same empty string as one without a value,
    // and ReadPart refuses both.
    std::regex_search(group.attributes, found, std::regex("\\s" + name + "=[\"']([^\"']*)"));
    return found.empty() ? "" : found[1].str();
}

bool IsPart(const Group& group) {
    return group.attributes.find("data-joint=") != std::string::npos;
}

/// Such as a colour for all that it holds.
bool HasLook(const Group& group) {
    // A group with only id="hand" and data-joint="3 4" has no look; one with fill= or transform=
    // has.
    static const std::regex LOOK("\\s(?!id=|data-)[\\w-]+=");
    return std::regex_search(group.attributes, LOOK);
}

/// The last of the groups, which lies in those before it.
Part ReadPart(const std::vector<Group>& groups, std::string shapes) {
    Part part{.name = AttributeOf(groups.back(), "id")};
    std::istringstream joint(AttributeOf(groups.back(), "data-joint"));
    if (part.name.empty() || !(joint >> part.x >> part.y)) {
        throw std::runtime_error("a group with a data-joint needs an id, and the joint two numbers");
    }
    // The part itself counts as one, so a second means that a group around it has a joint too.
    if (std::ranges::count_if(groups, IsPart) > 1) {
        throw std::runtime_error(fmt::format("the part \"{}\" lies in another one", part.name));
    }
    // Cut out alone, a part would lose the colour or shift that the groups around it give. They
    // are wrapped around it again from the inside out, beginning with its own: a part with a
    // transform in a group with a fill becomes <g fill><g transform>…</g></g>. Groups without a
    // look would add nothing and are left out.
    for (auto group = groups.rbegin(); group != groups.rend(); ++group) {
        if (HasLook(*group)) shapes = "<g" + group->attributes + ">" + shapes + "</g>";
    }
    // It would lose what the first three refer to, and the last hides it.
    for (const char* word : {"url(#", "href=", "class=", "display:none"}) {
        // Looked for only after the wrapping, so that the attributes of the groups around the part
        // are checked as well.
        if (shapes.find(word) == std::string::npos) continue;
        throw std::runtime_error(fmt::format("the part \"{}\" cannot be cut out with {} in it", part.name, word));
    }
    part.shapes = std::move(shapes);
    return part;
}

std::vector<Part> ReadParts(const std::string& text) {
    std::vector<Part> parts;
    std::vector<Group> open;
    const std::regex tag("<(/?)g(\\s[^>]*)?>");
    for (std::sregex_iterator found(text.begin(), text.end(), tag), end; found != end; ++found) {
        const auto begin = static_cast<std::size_t>(found->position());
        const std::string attributes = (*found)[2];
        if ((*found)[1].length() == 0) {
            // A group such as <g id="a"/> has no closing tag. If it were pushed, the next </g>
            // would close it instead of the group that is really open, and all later parts would
            // get the wrong shapes.
            const bool isEmpty = attributes.ends_with('/');
            if (!isEmpty) open.push_back({attributes, begin + static_cast<std::size_t>(found->length())});
            continue;
        }
        if (open.empty()) throw std::runtime_error("a </g> closes nothing");
        // The shapes run from behind the opening tag up to this closing one. Since no part lies in
        // another, the parts are added in the order in which they are drawn, and the whole figure
        // relies on that for what covers what.
        if (IsPart(open.back()))
            parts.push_back(ReadPart(open, text.substr(open.back().begin, begin - open.back().begin)));
        open.pop_back();
    }
    if (!open.empty()) throw std::runtime_error("a group of a figure is not closed");
    return parts;
}

FigureDrawing ReadFigure(const std::string& text) {
    std::smatch size;
    if (!std::regex_search(text, size, std::regex("viewBox=\"0 0 (\\d+) (\\d+)\""))) {
        throw std::runtime_error("a figure needs a viewBox that begins at 0 0");
    }
    FigureDrawing figure{std::stoi(size[1]), std::stoi(size[2]), "", ReadParts(text)};
    const std::regex prefix("\\sxmlns:[\\w-]+=\"[^\"]*\"");
    // Only the first tag is searched. It is kept in a variable because the iterator points into
    // the string and does not copy it.
    const std::string first = text.substr(0, text.find('>', text.find("<svg")));
    for (std::sregex_iterator found(first.begin(), first.end(), prefix), end; found != end; ++found)
        figure.prefixes += found->str();
    return figure;
}

/// In one pass, so that two colours can change places.
std::string Recolored(std::string text, const Colors& colors) {
    constexpr std::size_t LENGTH = 7;  // of "#1aa0b3"
    for (std::size_t at = text.find('#'); at != std::string::npos; at = text.find('#', at + 1)) {
        // Seven characters are compared exactly, so a skin must write a colour as the drawing
        // does, with the same case and not shortened to "#fff". The search goes on behind the "#"
        // just handled, so a new colour is not looked up again.
        if (const auto color = colors.find(text.substr(at, LENGTH)); color != colors.end())
            text.replace(at, LENGTH, color->second);
    }
    return text;
}

// The viewBox begins at -8 -8 and grows by 16 each way, so the shapes keep their coordinates and
// only gain a margin. The pivot is a share of that larger size, and is counted from below while y
// in SVG runs downwards. With a figure of 112 x 112 and a joint at 56 24, the size is 128, and the
// pivot is 64 / 128 = 0.5 and 1 - 32 / 128 = 0.75.
std::string DrawingOf(const FigureDrawing& figure, float x, float y, const std::string& shapes) {
    const int width = figure.width + 2 * MARGIN;
    const int height = figure.height + 2 * MARGIN;
    return fmt::format(
        "<svg xmlns=\"http://www.w3.org/2000/svg\"{6} width=\"{0}\" height=\"{1}\" viewBox=\"-{2} -{2} {0} {1}\" "
        "data-pivot=\"{3:.4f} {4:.4f}\">{5}</svg>\n",
        width, height, MARGIN, (x + MARGIN) / static_cast<float>(width), 1 - (y + MARGIN) / static_cast<float>(height),
        shapes, figure.prefixes);
}

Colors ReadSkin(const std::filesystem::path& path) {
    Colors colors;
    std::istringstream words(ReadFile(path));
    // Takes words in pairs, whatever the line breaks. A single word left at the end is dropped,
    // and of two entries for the same colour the later one counts.
    for (std::string from, to; words >> from >> to;)
        colors[from] = to;
    return colors;
}

/// By what is added to the name of the drawing; the drawing itself is one of them.
std::map<std::string, Colors> SkinsOf(const std::filesystem::path& drawing) {
    std::map<std::string, Colors> skins{{"", {}}};
    // With the dot, "warrior" does not take the skins of a "warrior-maid". The stem of
    // "warrior.ember.skin" is "warrior.ember", which leaves "ember" and so the ending "-ember".
    // The map sorts the endings, so their order does not hang on that of the directory.
    const std::string begin = drawing.stem().string() + ".";
    for (const auto& entry : std::filesystem::directory_iterator(drawing.parent_path())) {
        const std::string name = entry.path().stem().string();
        if (entry.path().extension() == ".skin" && name.starts_with(begin)) {
            skins["-" + name.substr(begin.size())] = ReadSkin(entry.path());
        }
    }
    return skins;
}

}  // namespace

bool HasJoints(const std::filesystem::path& drawing) {
    return ReadFile(drawing).find("data-joint=") != std::string::npos;
}

std::vector<std::filesystem::path> CutFigure(const std::filesystem::path& folder, const std::filesystem::path& drawing,
                                             const std::filesystem::path& target) {
    const std::string text = ReadFile(drawing);
    FigureDrawing figure;
    try {
        figure = ReadFigure(text);
        if (drawing.parent_path() == folder / "guardians") CheckGuardian(figure);
    } catch (const std::exception& error) {
        // The checks name only the broken rule, so the file is added here for all of them.
        throw std::runtime_error(drawing.string() + ": " + error.what());
    }
    const std::filesystem::path name = target / drawing.lexically_relative(folder).replace_extension();
    std::vector<std::filesystem::path> written;
    const auto write = [&](std::filesystem::path path, float x, float y, const std::string& shapes) {
        path += ".svg";
        WriteFile(path, DrawingOf(figure, x, y, shapes));
        written.push_back(path);
    };
    for (const auto& [ending, colors] : SkinsOf(drawing)) {
        // For guardians/warrior.svg with the skin ember, the parts go to
        // guardians/warrior-ember/hand.svg and the like, and the whole to
        // guardians/warrior-ember.svg beside that folder. SvgFile::ReadAll tells the whole from
        // the parts by this difference in depth.
        const std::filesystem::path skin = name.string() + ending;
        std::string whole;
        for (const Part& part : figure.parts) {
            const std::string shapes = Recolored(part.shapes, colors);
            write(skin / part.name, part.x, part.y, shapes);
            if (!IsUsuallyHidden(part.name)) whole += shapes;
        }
        // It has no joint of its own, so its pivot is the middle of the drawing at the height of
        // the feet.
        write(skin, static_cast<float>(figure.width) / 2, static_cast<float>(figure.height) - FEET, whole);
    }
    return written;
}

std::vector<std::filesystem::path> RecolorDrawing(const std::filesystem::path& folder,
                                                  const std::filesystem::path& drawing,
                                                  const std::filesystem::path& target) {
    std::vector<std::filesystem::path> written;
    for (const auto& [ending, colors] : SkinsOf(drawing)) {
        // The drawing in its own colours needs no copy; ReadAll adds it from where it lies.
        if (ending.empty()) continue;
        std::filesystem::path copy = target / drawing.lexically_relative(folder).replace_extension();
        copy += ending + ".svg";
        WriteFile(copy, Recolored(ReadFile(drawing), colors));
        written.push_back(copy);
    }
    return written;
}

}  // namespace zandrel
