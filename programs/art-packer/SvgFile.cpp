/*
 * Finds the drawings, reads what their first tag says about them, and has rsvg-convert turn them
 * into PNG files. ReadAll sends drawings with joints through CutFigure and others through
 * RecolorDrawing, reads each resulting SVG with Read, and then sets the page, which Read leaves
 * open. The name in a source ties the steps together: PictureOf makes the path of the picture from
 * it, for RenderAll to write and for others to read later. RenderAll runs several processes at
 * once and skips pictures that are newer than their drawing.
 */
#include "SvgFile.h"

#include <algorithm>
#include <cerrno>
#include <iterator>
#include <regex>
#include <set>
#include <spawn.h>
#include <sstream>
#include <stdexcept>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#include "FigureCutter.h"
#include "core/Files.h"

namespace zandrel {
namespace {

std::vector<float> Numbers(const std::string& text, std::size_t count) {
    std::istringstream words(text);
    std::vector<float> numbers{std::istream_iterator<float>(words), {}};
    // The count alone would accept "0.5 0.1 x" as two numbers. Reading stops at the x before the
    // end of the text, so eof() is still false and the value is refused; blanks at the end do no
    // harm.
    if (numbers.size() != count || !words.eof()) {
        throw std::runtime_error("\"" + text + "\" should be " + std::to_string(count) + " numbers");
    }
    return numbers;
}

void Apply(const std::string& attribute, const std::string& value, AtlasBuilder::Source& source) {
    if (attribute == "pivot") {
        const auto numbers = Numbers(value, 2);
        source.pivot = {numbers[0], numbers[1]};
    } else if (attribute == "border") {
        const auto numbers = Numbers(value, 4);
        source.border = {numbers[0], numbers[1], numbers[2], numbers[3]};
    } else if (attribute == "unit") {
        source.pixelsPerUnit = Numbers(value, 1)[0];
        if (!(source.pixelsPerUnit > 0)) throw std::runtime_error("data-unit should be above 0");
    } else if (attribute == "detail") {
        source.pixelsPerPixel = Numbers(value, 1)[0];
        if (!(source.pixelsPerPixel > 0)) throw std::runtime_error("data-detail should be above 0");
    } else if (attribute == "repeats" && value == "yes") {
        source.repeats = true;
    } else {
        // Comes here for unknown names and also for data-repeats with any value but "yes", so that
        // a misspelt attribute stops the build instead of being ignored.
        throw std::runtime_error("data-" + attribute + "=\"" + value + "\" has no meaning");
    }
}

/// Before a slip of the pen keeps the build busy for minutes.
void CheckSize(const std::string& tag) {
    constexpr float LARGEST = 2048;
    // The blank in front keeps stroke-width out. Each side is checked alone, in pixels of the
    // drawing and before pixelsPerPixel enlarges it: 2048 passes, 2049 does not. A tag without
    // these attributes passes too.
    const std::regex size("\\s(?:width|height)=\"([0-9.]+)");
    for (std::sregex_iterator found(tag.begin(), tag.end(), size), end; found != end; ++found) {
        if (std::stof((*found)[1]) > LARGEST) throw std::runtime_error("it is larger than 2048 x 2048");
    }
}

/// One rsvg-convert at work. The picture gets its name only when it is complete, since the next build keeps what is
/// there.
struct Rendering {
    pid_t process = 0;
    std::filesystem::path drawing;
    std::filesystem::path part;
    std::filesystem::path picture;
};

Rendering StartRendering(const SvgFile& file, const std::filesystem::path& picture) {
    std::filesystem::create_directories(picture.parent_path());
    Rendering rendering{.drawing = file.path, .part = picture, .picture = picture};
    // It lies in the same folder as the picture, so that Finish only has to rename it.
    rendering.part += ".part";
    std::string words[] = {
        "rsvg-convert",    "-z", std::to_string(file.source.pixelsPerPixel), "-o", rendering.part.string(),
        file.path.string()};
    // The call wants pointers to writable characters and a null at the end. They point into words,
    // which must therefore live until posix_spawnp has returned.
    char* arguments[] = {words[0].data(), words[1].data(), words[2].data(), words[3].data(),
                         words[4].data(), words[5].data(), nullptr};
    if (posix_spawnp(&rendering.process, arguments[0], nullptr, nullptr, arguments, environ) != 0) {
        throw std::runtime_error("rsvg-convert is missing; on Debian it comes with the package librsvg2-bin");
    }
    return rendering;
}

/// False when the drawing could not be turned into a picture.
bool Finish(const Rendering& rendering) {
    int status = 0;
    while (waitpid(rendering.process, &status, 0) < 0 && errno == EINTR) {
    }
    // The status is 0 only for a process that ended by itself with exit code 0, so one killed by a
    // signal counts as failed too. The picture then does not get its name, and the next build
    // tries again.
    if (status != 0) return false;
    std::filesystem::rename(rendering.part, rendering.picture);
    return true;
}

bool IsFresh(const std::filesystem::path& picture, const std::filesystem::path& drawing) {
    std::error_code missing;
    const auto rendered = std::filesystem::last_write_time(picture, missing);
    // Pictures of the same age as their drawing are drawn again, as the order of the two is
    // unknown. Only the times count: a change of USUAL_DETAIL or DETAIL alone does not renew the
    // pictures that are there.
    return !missing && rendered > std::filesystem::last_write_time(drawing);
}

/// Whose emote, mark or tombstone this is, such as "shield-maiden" for "items/mark-shield-maiden-bow"; empty for what
/// belongs to everybody.
std::string WearerOf(const std::filesystem::path& folder, const std::filesystem::path& drawing) {
    const std::string name = drawing.stem().string();
    const bool isLook = name.starts_with("emote-") || name.starts_with("mark-") || name.starts_with("tombstone-");
    if (!isLook) return "";
    const std::size_t start = name.find('-') + 1;
    // Names of guardians may contain dashes, so longer and longer beginnings are tried. For
    // "mark-shield-maiden-bow" these are "shield" and then "shield-maiden"; the first with a
    // drawing in guardians wins. The last word is never tried as part of a name, so "emote-wave"
    // belongs to everybody.
    for (std::size_t end = name.find('-', start); end != std::string::npos; end = name.find('-', end + 1)) {
        const std::string guardian = name.substr(start, end - start);
        if (std::filesystem::exists(folder / "guardians" / (guardian + ".svg"))) return guardian;
    }
    return "";
}

/// What lies in one folder is shown together. What every match shows lies together, too: fewer pages have less empty
/// space, and take less time to draw. What home shows as well lies apart, since the game opens as soon as that is read.
/// Looks of a guardian have a page of their own, since few of them are ever seen, and so has each picture that fills
/// the screen.
std::string PageOf(const std::filesystem::path& folder, const std::filesystem::path& drawing) {
    static const std::set<std::string> AT_HOME{"effects/shadow",  "guardians/warrior", "icons",
                                               "icons/abilities", "interface",         "items"};
    static const std::set<std::string> IN_EVERY_MATCH{
        "arrows", "controls", "creatures", "decorations", "effects", "emotes", "guardians",
        "map",    "objects",  "previews",  "projectiles", "teams",   "terrain"};
    const std::string wearer = WearerOf(folder, drawing);
    if (!wearer.empty()) return "looks-" + wearer;
    const std::filesystem::path name = drawing.lexically_relative(folder).replace_extension();
    std::string page = name.parent_path().generic_string();
    // Asked before IN_EVERY_MATCH, because effects/shadow and guardians/warrior are single
    // drawings from folders that otherwise go to the page "match".
    if (AT_HOME.contains(page) || AT_HOME.contains(name.generic_string())) return "home";
    // Only the folder itself counts, not those in it: a drawing in terrain/ember is not found here
    // and gets the page "terrain-ember" below.
    if (IN_EVERY_MATCH.contains(page)) return "match";
    if (page == "scenes") return "scenes-" + name.filename().string();
    std::replace(page.begin(), page.end(), '/', '-');
    return page.empty() ? "other" : page;
}

/// Another colouring for one land is only needed there, together with its ground.
std::string PageOfCopy(const std::filesystem::path& folder, const std::filesystem::path& drawing,
                       const std::filesystem::path& copy) {
    // Undoes the name that RecolorDrawing gave: "tree-ember" without "tree" and the dash is
    // "ember". If terrain/ember exists, the copy gets the page "terrain-ember", the same that
    // PageOf gives to the drawings in that folder.
    const std::string skin = copy.stem().string().substr(drawing.stem().string().size() + 1);
    const bool isOfLand = std::filesystem::is_directory(folder / "terrain" / skin);
    return isOfLand ? "terrain-" + skin : PageOf(folder, drawing);
}

/// The same with more pixels, for who or what stands in the middle of the screen. Each guardian has a page of his own.
SvgFile CloseUp(SvgFile part) {
    constexpr float DETAIL = 4;
    // The new name also gives the close-up a picture file of its own, so that it does not
    // overwrite the usual one drawn from the same SVG. For "guardians/warrior/hand" the page
    // becomes "close-guardians-warrior".
    part.source.name = "close/" + part.source.name;
    part.source.page = std::filesystem::path(part.source.name).parent_path().generic_string();
    std::replace(part.source.page.begin(), part.source.page.end(), '/', '-');
    part.source.pixelsPerPixel = DETAIL;
    part.source.isReadAhead = false;
    return part;
}

}  // namespace

SvgFile SvgFile::Read(const std::filesystem::path& folder, const std::filesystem::path& path) {
    // Large screens show a world unit with about twice as many pixels as the drawings have.
    constexpr float USUAL_DETAIL = 2;
    SvgFile file{path, {}};
    // Set before the attributes are read, so that data-detail can replace it.
    file.source.pixelsPerPixel = USUAL_DETAIL;
    const std::filesystem::path within = path.lexically_relative(folder);
    file.source.name = std::filesystem::path(within).replace_extension().generic_string();
    const std::string text = ReadFile(path);
    try {
        std::smatch tag;
        if (!std::regex_search(text, tag, std::regex("<svg\\s[^>]*>"))) throw std::runtime_error("it has no <svg> tag");
        if (text.find("<text") != std::string::npos) throw std::runtime_error("it contains text; draw its outlines");
        // A copy that outlives the loop below, since the iterator points into it.
        const std::string first = tag.str();
        CheckSize(first);
        const std::regex attribute("\\sdata-([a-z]+)=\"([^\"]*)\"");
        for (std::sregex_iterator found(first.begin(), first.end(), attribute), end; found != end; ++found) {
            Apply((*found)[1], (*found)[2], file.source);
        }
    } catch (const std::exception& error) {
        throw std::runtime_error(path.string() + ": " + error.what());
    }
    return file;
}

std::vector<SvgFile> SvgFile::ReadAll(const std::filesystem::path& folder, const std::filesystem::path& partsFolder) {
    std::vector<SvgFile> files;
    const auto add = [&files](const std::filesystem::path& within, const std::filesystem::path& path,
                              std::string page) {
        files.push_back(Read(within, path));
        files.back().source.page = std::move(page);
    };
    for (const std::filesystem::path& path : FilesBelow(folder, ".svg")) {
        if (HasJoints(path)) {
            const auto folderOfWhole = partsFolder / path.lexically_relative(folder).parent_path();
            for (const std::filesystem::path& part : CutFigure(folder, path, partsFolder)) {
                // The name comes from the place below partsFolder, but the page from the original
                // drawing. So all parts and skins of a figure share one page, although they lie a
                // folder deeper.
                add(partsFolder, part, PageOf(folder, path));
                // The whole lies where the drawing did, such as guardians/warrior.svg, and the
                // parts one folder below it.
                files.back().isWholeFigure = part.parent_path() == folderOfWhole;
                files.back().isPartOfFigure = !files.back().isWholeFigure;
                // The flags must be set by now, since CloseUp copies them: its parts stay off the
                // contact sheet as well.
                if (files.back().isPartOfFigure && path.parent_path().filename() == "guardians")
                    files.push_back(CloseUp(files.back()));
            }
            continue;
        }
        add(folder, path, PageOf(folder, path));
        if (path.lexically_relative(folder).parent_path() == "icons/abilities") files.push_back(CloseUp(files.back()));
        for (const std::filesystem::path& copy : RecolorDrawing(folder, path, partsFolder))
            add(partsFolder, copy, PageOfCopy(folder, path, copy));
    }
    if (files.empty()) throw std::runtime_error("There is no .svg below " + folder.string());
    return files;
}

std::filesystem::path PictureOf(const SvgFile& file, const std::filesystem::path& folder) {
    return folder / (file.source.name + ".png");
}

void RenderAll(const std::vector<SvgFile>& files, const std::filesystem::path& folder) {
    // hardware_concurrency() may give 0 when the number is unknown, and then finishOne would be
    // called with nothing running.
    const std::size_t most = std::max(1U, std::thread::hardware_concurrency());
    std::vector<Rendering> running;
    std::string failed;
    const auto finishOne = [&] {
        // Waits for the one started first, even if another is done sooner. Failures are only
        // collected, so that one build names all the drawings that cannot be drawn.
        if (!Finish(running.front())) failed += "\n" + running.front().drawing.string();
        running.erase(running.begin());
    };
    for (const SvgFile& file : files) {
        const std::filesystem::path picture = PictureOf(file, folder);
        if (IsFresh(picture, file.path)) continue;
        if (running.size() == most) finishOne();
        running.push_back(StartRendering(file, picture));
    }
    while (!running.empty())
        finishOne();
    if (!failed.empty()) throw std::runtime_error("These cannot be drawn:" + failed);
}

}  // namespace zandrel
