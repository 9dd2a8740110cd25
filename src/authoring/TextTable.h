#pragma once

#include <map>
#include <string>

#include "checks/Problems.h"
#include "core/CountedWords.h"

namespace zandrel {

/// What players read in one language, by id.
class TextTable {
public:
    explicit TextTable(std::string name) : language(std::move(name)), countedForms(language) {}

    void Read(const std::string& file, const std::string& text, Problems& problems);

    /// A translation has the same ids as the original, and the same tokens in each text.
    void CompareWith(const TextTable& original, Problems& problems) const;

    const std::string& Language() const { return language; }
    std::size_t Count() const { return entries.size(); }
    bool Contains(const std::string& id) const { return entries.contains(id); }

    /// Calls `visit` with each id and the place where its text is written.
    template <class Visit>
    void ForEach(const Visit& visit) const {
        for (const auto& [id, entry] : entries)
            visit(id, entry.place);
    }

    /// The file that the game reads: "id = text" in each line.
    std::string ToGameFile() const;

private:
    struct Entry {
        std::string text;
        Place place;
    };

    std::string language;
    CountedForms countedForms;
    std::map<std::string, Entry> entries;
};

}  // namespace zandrel
