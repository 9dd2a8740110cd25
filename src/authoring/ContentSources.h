#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "authoring/ConfigurationReader.h"
#include "authoring/MapSource.h"
#include "authoring/TextTable.h"
#include "authoring/Tune.h"

namespace zandrel {

/// Everything that is written under content/ and becomes data of the game.
class ContentSources {
public:
    /// Reads all source files and checks every rule. What is broken goes to `problems`; throws a `std::runtime_error`
    /// when there is no such folder. `gameVersion` is that of the game which will load the content.
    static ContentSources Read(const std::filesystem::path& folder, int gameVersion, Problems& problems);

    /// Reports texts that the program below the folder asks for in vain, and those that nobody asks for.
    void CheckTextsOf(const std::filesystem::path& code, Problems& missing, Problems& unused) const;

    /// Writes the files that the game reads, touching only those that changed, and removes those that it wrote for
    /// sources which are gone. To be called without problems only.
    void Write(const std::filesystem::path& folder) const;

    /// "objects 148, abilities 94, …"
    std::string Summary() const;

    /// None when no map has the name.
    const MapSource* FindMap(const std::string& name) const;

private:
    /// A file that is ready for the game as soon as it is read.
    struct PlainFile {
        std::string name;
        std::string bytes;
    };

    void ReadConfiguration(const std::filesystem::path& folder, Problems& problems);
    void ReadMaps(const std::filesystem::path& folder, Problems& problems);
    void ReadTexts(const std::filesystem::path& folder, Problems& problems);
    void ReadBotNames(const std::filesystem::path& file, Problems& problems);
    void ReadRudeWords(const std::filesystem::path& folder, Problems& problems);
    void ReadModes(const std::filesystem::path& folder, Problems& problems);
    void ReadSounds(const std::filesystem::path& folder, Problems& problems);
    void ReadPictures(const std::filesystem::path& folder);
    void ReadBackendRules(const std::filesystem::path& folder, Problems& problems);
    std::set<std::string> AbilityClips() const;
    void CheckRules(int gameVersion, Problems& problems) const;

    ConfigurationSource configuration;
    std::vector<MapSource> maps;
    std::vector<TextTable> languages;  // English first
    std::vector<PlainFile> plainFiles;
    std::map<std::string, std::string> modes;  // the values that each changes, by the path of its file
    std::set<std::string> pictures;            // by name; the art is packed by a program of its own
    std::map<std::string, Tune> tunes;         // by the name of the file that they become
};

}  // namespace zandrel
