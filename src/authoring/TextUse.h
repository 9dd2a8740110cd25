#pragma once

#include <filesystem>
#include <set>
#include <string>
#include <string_view>

#include "checks/Problems.h"

namespace zandrel {

class TextTable;

/// Which texts are asked for, found by the words in quotes of the program and of its configuration. An id may be put
/// together: "Settings/Controls/" and "Left" ask for the text Settings/Controls/Left. So do "Entity/" and the
/// enumerator WRAITH for Entity/Wraith, "News/" and any number, and "Failed" and "Message" for FailedMessage.
class TextUse {
public:
    /// All source files below the folder.
    void ReadCode(const std::filesystem::path& folder);
    void Add(std::string id) { words.insert(std::move(id)); }
    void AddWordsOf(std::string_view source);

    /// Reports ids of the program that have no text. Texts that nobody asks for go to a list of their own, since they
    /// may be written before the screen that shows them.
    void CompareWith(const TextTable& texts, Problems& missing, Problems& unused) const;

private:
    struct Asked {
        std::string id;
        Place place;
    };

    bool IsAskedFor(const std::string& id) const;
    bool BeginsWithAWord(std::string_view rest) const;
    bool IsWordAndWord(std::string_view id) const;

    std::set<std::string, std::less<>> words;
    std::set<std::string, std::less<>> enumerators;  // as they are declared, and as the game calls them
    std::vector<Asked> idsInCode;
};

}  // namespace zandrel
