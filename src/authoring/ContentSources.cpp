/*
 * Reads a folder of source files into the content of the game, checks it and writes it in the form
 * that the game loads. Read gathers problems from the parts before it decides whether the rules
 * are checked at all. The parts meet in CheckRules, where maps, texts, pictures and sounds are
 * held against the configuration. Write builds its output in memory, then writes the files and a
 * list of their names, by which the next Write removes what is no longer there.
 */
#include "authoring/ContentSources.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <stdexcept>
#include <zlib.h>

#include "Configuration.pb.h"

#include "authoring/MapLegend.h"
#include "authoring/ModeValues.h"
#include "authoring/Rules.h"
#include "authoring/SoundMaster.h"
#include "authoring/SourceText.h"
#include "authoring/TextUse.h"
#include "checks/ConfigurationView.h"
#include "checks/Problems.h"
#include "checks/Rules.h"
#include "core/Files.h"
#include "core/Format.h"
#include "core/Text.h"
#include "core/TextPattern.h"
#include "protocol/ByteBuffer.h"
#include "protocol/CastleTemplate.h"
#include "schema/ProtobufJson.h"

namespace zandrel {
namespace {

// The table of this language is the first in languages, even if no file gives it a text, and the
// others are compared with it.
const std::string ORIGINAL_LANGUAGE = "English";
constexpr std::size_t MOST_NAME_BYTES = 128;
constexpr std::size_t LARGEST_SOURCE = 1'000'000;
constexpr const char* FILE_LIST = "files.txt";
constexpr const char* MUSIC = ".ogg";

std::string ReadSource(const std::filesystem::path& path, Problems& problems) {
    // The size is checked before reading, so that a huge file does not get into memory. The empty
    // text lets the reading of the other files go on.
    if (std::filesystem::file_size(path) > LARGEST_SOURCE) {
        problems.Add({path.string()}, Format("a source file has at most {0} bytes", LARGEST_SOURCE));
        return {};
    }
    constexpr std::string_view BYTE_ORDER_MARK = "\xEF\xBB\xBF";
    std::string text = ReadFile(path);
    // The mark is not content and would otherwise stand in front of the first word.
    if (text.starts_with(BYTE_ORDER_MARK)) text.erase(0, BYTE_ORDER_MARK.size());
    // A difference means that something had to be repaired. The text goes on as it was read, with
    // the problem noted.
    if (RepairText(text) != text) problems.Add({path.string()}, "the file is not written in UTF-8");
    return text;
}

std::string Bytes(const CastleTemplate& map) {
    // The map calculates its size first, so the buffer is made to fit before anything is written.
    ByteBuffer buffer = ByteBuffer::Allocate(static_cast<std::size_t>(map.CalculateSize(0)));
    map.WriteTo(buffer, 0);
    const auto bytes = buffer.Written();
    return {bytes.begin(), bytes.end()};
}

/// What the content had when it was written last and lacks now: the game would still find it.
void RemoveFormerFiles(const std::filesystem::path& folder, const std::map<std::string, std::string>& files) {
    // Without a list, as before the first writing, nothing is removed. Files that the list does
    // not name stay in the folder.
    if (!std::filesystem::exists(folder / FILE_LIST)) return;
    const std::string formerNames = ReadFile(folder / FILE_LIST);
    for (const std::string_view name : Split(formerNames, '\n')) {
        // The list ends with a line break, so its last piece is empty; without the check that
        // piece would mean the folder itself.
        if (!name.empty() && !files.contains(std::string(name))) std::filesystem::remove(folder / name);
    }
}

}  // namespace

ContentSources ContentSources::Read(const std::filesystem::path& folder, int gameVersion, Problems& problems) {
    // A missing folder ends the reading at once, whereas flaws inside the files are collected as
    // problems.
    if (!std::filesystem::is_directory(folder)) throw std::runtime_error("There is no folder " + folder.string());
    ContentSources content;
    content.ReadConfiguration(folder / "configuration", problems);
    content.ReadMaps(folder / "maps", problems);
    content.ReadTexts(folder / "texts", problems);
    content.ReadBotNames(folder / "botnames.txt", problems);
    content.ReadRudeWords(folder / "words", problems);
    content.ReadModes(folder / "modes", problems);
    content.ReadSounds(folder / "sounds", problems);
    content.ReadPictures(folder / "art");
    content.ReadBackendRules(folder / "backend", problems);
    // A file that cannot be read leaves gaps, about which the rules would only repeat themselves.
    if (problems.Empty()) content.CheckRules(gameVersion, problems);
    return content;
}

void ContentSources::ReadConfiguration(const std::filesystem::path& folder, Problems& problems) {
    ConfigurationReader reader(problems);
    for (const auto& path : FilesBelow(folder, ".textproto"))
        reader.Read(path.string(), ReadSource(path, problems));
    configuration = reader.Finish();
    // The root of the joined tree belongs to no single file, so it names the folder.
    configuration.places.place.file = folder.string();

    auto& message = *configuration.configuration;
    // The checksum does not cover itself, so a value from the sources has to go first. The bytes
    // must be deterministic, or equal content could get different checksums.
    message.clear_hash32();
    const std::string bytes = DeterministicBytes(message);
    message.set_hash32(static_cast<std::uint32_t>(
        crc32(0, reinterpret_cast<const Bytef*>(bytes.data()), static_cast<uInt>(bytes.size()))));
}

void ContentSources::ReadMaps(const std::filesystem::path& folder, Problems& problems) {
    // The shared legend is optional, and it is complete before the first map is read.
    MapLegend shared;
    if (const auto path = folder / "legend.txt"; std::filesystem::exists(path)) {
        for (const SourceLine& line : ReadLines(ReadSource(path, problems))) {
            shared.Read(line.text, {path.string(), line.number}, problems);
        }
    }
    for (const auto& path : FilesBelow(folder, ".map")) {
        maps.push_back(MapSource::Read(path.string(), ReadSource(path, problems), shared, problems));
    }
}

void ContentSources::ReadTexts(const std::filesystem::path& folder, Problems& problems) {
    languages.emplace_back(ORIGINAL_LANGUAGE);
    for (const auto& path : FilesBelow(folder, ".txt")) {
        // The first folder names the language: "German/items.txt" belongs to "German", together
        // with the other files below that folder.
        const std::string language = path.lexically_relative(folder).begin()->string();
        const auto known = std::find_if(languages.begin(), languages.end(),
                                        [&](const TextTable& table) { return table.Language() == language; });
        TextTable& table = known == languages.end() ? languages.emplace_back(language) : *known;
        table.Read(path.string(), ReadSource(path, problems), problems);
    }
    // Waits until all files are read, since a later one may still add texts in the original
    // language.
    for (const TextTable& table : languages) {
        if (&table != &languages.front()) table.CompareWith(languages.front(), problems);
    }
}

void ContentSources::ReadBotNames(const std::filesystem::path& file, Problems& problems) {
    // Every piece between two line breaks is a name to the game: none follows the last one.
    std::string text;
    std::set<std::string> names;
    for (const SourceLine& line : ReadLines(ReadSource(file, problems))) {
        const Place place{file.string(), line.number};
        // Bytes count here, not letters: 64 letters of two bytes each just fit, and 65 do not.
        if (line.text.size() > MOST_NAME_BYTES) problems.Add(place, "a name has at most 128 bytes");
        if (!names.insert(line.text).second) problems.Add(place, "the name " + line.text + " is there already");
        text += (text.empty() ? "" : "\n") + line.text;
    }
    plainFiles.push_back({"GameData/botnames.txt", text});
}

void ContentSources::ReadRudeWords(const std::filesystem::path& folder, Problems& problems) {
    const auto read = [&](const std::filesystem::path& path) {
        std::string entries;
        for (const SourceLine& line : ReadLines(ReadSource(path, problems))) {
            try {
                // Built only to see whether the line is a valid pattern. It throws before the line
                // is added, so a bad entry is reported and left out.
                const TextPattern pattern(line.text);
                entries += line.text + "\n";
            } catch (const std::runtime_error& error) {
                problems.Add({path.string(), line.number}, error.what());
            }
        }
        return entries;
    };
    // Some words are rude in every language.
    const std::filesystem::path everywhere = folder / "everywhere.txt";
    // Each entry ends with a line break, so the common ones can be appended to the words of a
    // language without running into them.
    const std::string common = std::filesystem::exists(everywhere) ? read(everywhere) : "";
    for (const auto& path : FilesBelow(folder, ".txt")) {
        if (path != everywhere) plainFiles.push_back({"Words/" + path.filename().string(), read(path) + common});
    }
}

void ContentSources::ReadModes(const std::filesystem::path& folder, Problems& problems) {
    for (const auto& path : FilesBelow(folder, ".txt")) {
        // Kept twice: under its path for CheckRules, and as a plain file for Write.
        const std::string& text = modes[path.string()] = ReadSource(path, problems);
        plainFiles.push_back({"GameData/" + path.filename().string(), text});
    }
}

void ContentSources::ReadSounds(const std::filesystem::path& folder, Problems& problems) {
    for (const auto& path : FilesBelow(folder, ".tune")) {
        std::filesystem::path name = path.lexically_relative(folder);
        // The first folder decides: "music/battle.tune" becomes "Sounds/music/battle.ogg", and
        // "abilities/slash.tune" becomes "Sounds/abilities/slash.wav". Write picks the encoder by
        // this ending.
        name.replace_extension(*name.begin() == "music" ? MUSIC : ".wav");
        tunes["Sounds/" + name.generic_string()] = Tune::Read(path.string(), ReadSource(path, problems), problems);
    }
}

// Only names are gathered here, for CheckPictures; the files themselves are not opened.
void ContentSources::ReadPictures(const std::filesystem::path& folder) {
    for (const char* ending : {".svg", ".skin"}) {
        for (const auto& path : FilesBelow(folder, ending)) {
            // What "warrior.1.skin" colours anew is "warrior-1".
            std::string name = path.lexically_relative(folder).replace_extension().generic_string();
            std::ranges::replace(name, '.', '-');
            pictures.insert(std::move(name));
        }
    }
}

void ContentSources::ReadBackendRules(const std::filesystem::path& folder, Problems& problems) {
    for (const auto& path : FilesBelow(folder, ".json")) {
        const std::string text = ReadSource(path, problems);
        try {
            // The parsed form is what gets written, so the spaces and line breaks between the
            // values of the source are gone. When parsing or the check throws a JSON error, the
            // file is not taken.
            const auto rules = nlohmann::json::parse(text);
            CheckBackendRules(rules, path.string(), problems);
            plainFiles.push_back({"Backend/" + path.filename().string(), rules.dump()});
        } catch (const nlohmann::json::exception& error) {
            problems.Add({path.string()}, error.what());
        }
    }
}

void ContentSources::CheckRules(int gameVersion, Problems& problems) const {
    std::set<std::string> names;
    for (const MapSource& map : maps)
        names.insert(map.name);
    const ConfigurationView view(*configuration.configuration, configuration.places, problems);
    CheckConfiguration(view, names);
    CheckSeasonsFollowEachOther(view);
    // A configuration that requires version 30 is a problem for a game of version 29; equal
    // versions pass.
    if (view.configuration.requiredgameversion() > gameVersion) {
        view.Broken("requiredGameVersion",
                    Format("the game itself has version {0} and could not load this", gameVersion));
    }
    CheckMaps(view, maps, problems);
    CheckNames(view, languages.front());
    // With no pictures at all, or no tunes, the matching check is skipped.
    if (!pictures.empty()) CheckPictures(view, pictures);
    if (!tunes.empty()) CheckSounds(view, AbilityClips());
    // No match begins with a configuration that breaks a rule.
    if (problems.Empty()) CheckModeValues(view.configuration, modes, problems);
}

std::set<std::string> ContentSources::AbilityClips() const {
    std::set<std::string> clips;
    for (const auto& [file, tune] : tunes) {
        const std::filesystem::path path(file);
        // Only files directly in the folder count: "Sounds/abilities/slash.wav" gives "slash", and
        // a file in a deeper folder gives nothing.
        if (path.parent_path() == "Sounds/abilities") clips.insert(path.stem().string());
    }
    return clips;
}

void ContentSources::CheckTextsOf(const std::filesystem::path& code, Problems& missing, Problems& unused) const {
    TextUse use;
    // Both kinds of use are gathered before the comparison, or a text that only the items need
    // would seem unused.
    use.ReadCode(code);
    AddNamesOfItems(*configuration.configuration, use);
    use.CompareWith(languages.front(), missing, unused);
}

void ContentSources::Write(const std::filesystem::path& folder) const {
    // The map sorts the files by name, so equal content gives an equal list. A later file of the
    // same name replaces an earlier one.
    std::map<std::string, std::string> files{
        {"GameData/Configuration.bytes", DeterministicBytes(*configuration.configuration)}};
    for (const MapSource& map : maps)
        files["CastleTemplates/" + map.name + ".bytes"] = Bytes(map.ToTemplate());
    for (const TextTable& table : languages)
        files["Texts/" + table.Language() + ".txt"] = table.ToGameFile();
    for (const PlainFile& file : plainFiles)
        files[file.name] = file.bytes;
    for (const auto& [name, tune] : tunes)
        files[name] = name.ends_with(MUSIC) ? sound_master::ToOgg(tune.Play()) : sound_master::ToWav(tune.Play());

    std::string names;
    // Starts only when all contents are built, so a failure while building leaves the folder as it
    // was.
    for (const auto& [name, bytes] : files) {
        WriteFile(folder / name, bytes);
        names += name + "\n";
    }
    // Reads the former list, so it has to run before the next line replaces that list.
    RemoveFormerFiles(folder, files);
    WriteFile(folder / FILE_LIST, names);
}

std::string ContentSources::Summary() const {
    const auto& message = *configuration.configuration;
    int objects = message.objectdatas_size();
    int abilities = 0;
    for (const auto& item : message.configdatas()) {
        // The bool counts as 0 or 1: three objects outside the catalogue and two entries with
        // object data make five.
        objects += item.has_objectdata();
        abilities += item.has_abilitydata();
    }
    return Format("objects {0}, abilities {1}, catalogue entries {2}, maps {3}, texts {4}, languages {5}", objects,
                  abilities, message.configdatas_size(), maps.size(), languages.front().Count(), languages.size());
}

// The pointer refers into maps and holds only while that list stays unchanged. Null means that no
// map has the name.
const MapSource* ContentSources::FindMap(const std::string& name) const {
    const auto found = std::find_if(maps.begin(), maps.end(), [&](const MapSource& map) { return map.name == name; });
    return found == maps.end() ? nullptr : &*found;
}

}  // namespace zandrel
