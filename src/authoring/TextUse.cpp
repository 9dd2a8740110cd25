/*
 * Finds out which texts the program asks for and compares them with a table. ReadCode gathers
 * quoted words, enumerators and complete ids from source files, while Add and AddWordsOf
 * contribute words alone. CompareWith needs all of that gathered first: it then reports ids
 * without a text, and texts that IsAskedFor cannot put together from the words and enumerators.
 */
#include "authoring/TextUse.h"

#include <algorithm>
#include <cctype>

#include "authoring/TextTable.h"
#include "core/Files.h"
#include "core/Text.h"
#include "schema/Names.h"

namespace zandrel {
namespace {

/// Calls `take` with each word in quotes, up to a comment.
template <class Take>
void ForEachWord(std::string_view line, const Take& take) {
    // The end value means outside of quotes. Each line starts that way, and a quote that is not
    // closed gives no word.
    std::size_t begin = std::string_view::npos;
    for (std::size_t at = 0; at < line.size(); ++at) {
        const bool isInside = begin != std::string_view::npos;
        if (line[at] == '\\') {
            // Skips the escaped letter, so that \" does not end a word.
            ++at;
        } else if (line[at] == '"') {
            if (isInside) take(std::string(line.substr(begin, at - begin)));
            begin = isInside ? std::string_view::npos : at + 1;
        } else if (!isInside && line.substr(at, 2) == "//") {
            return;
        }
    }
}

/// Such as GROUND_DECALS.
template <class Take>
void ForEachEnumerator(std::string_view line, const Take& take) {
    const auto isPart = [](unsigned char letter) { return std::isalnum(letter) || letter == '_'; };
    const auto isSmall = [](unsigned char letter) { return std::islower(letter); };
    for (auto begin = line.begin(); begin != line.end();) {
        begin = std::find_if(begin, line.end(), isPart);
        const auto end = std::find_if_not(begin, line.end(), isPart);
        // One letter is too short, and a small letter rules a name out. Plain numbers of two or
        // more digits pass as well.
        if (end - begin > 1 && std::none_of(begin, end, isSmall)) take(std::string_view(begin, end));
        begin = end;
    }
}

/// "Lobby/Play", but neither "Lobby/" nor "Sounds/music.wav".
bool LooksLikeAnId(std::string_view word) {
    const auto isPlain = [](unsigned char letter) { return std::isalnum(letter) || letter == '/'; };
    // The slash is looked for first because back() needs a word that is not empty.
    return word.find('/') != std::string_view::npos && word.back() != '/' && std::ranges::all_of(word, isPlain);
}

std::string_view Family(std::string_view id) {
    // "Settings/Controls/Left" gives "Settings/". Without a slash, npos + 1 is 0 and the family is
    // empty.
    return id.substr(0, id.find('/') + 1);
}

}  // namespace

void TextUse::AddWordsOf(std::string_view source) {
    for (const std::string_view line : Split(source, '\n'))
        ForEachWord(line, [this](std::string word) { words.insert(std::move(word)); });
}

void TextUse::ReadCode(const std::filesystem::path& folder) {
    for (const char* ending : {".cpp", ".h", ".inc"}) {
        for (const std::filesystem::path& path : FilesBelow(folder, ending)) {
            const std::string source = ReadFile(path);
            int number = 0;
            for (const std::string_view line : Split(source, '\n')) {
                ++number;
                ForEachEnumerator(line, [this](std::string_view name) {
                    enumerators.emplace(name);
                    enumerators.insert(ProgramName(name));
                });
                ForEachWord(line, [&](std::string word) {
                    // Must come before the next line, which moves the word away.
                    if (LooksLikeAnId(word)) idsInCode.push_back({word, {path.string(), number}});
                    words.insert(std::move(word));
                });
            }
        }
    }
}

void TextUse::CompareWith(const TextTable& texts, Problems& missing, Problems& unused) const {
    std::set<std::string, std::less<>> families;
    texts.ForEach([&](const std::string& id, const Place& place) {
        if (id.find('/') != std::string::npos) families.emplace(Family(id));
        if (!IsAskedFor(id)) unused.Add(place, "nobody asks for the text " + id);
    });
    for (const Asked& asked : idsInCode) {
        // A word counts as an id only if some text shares its first part. With no text below
        // "objects/", "objects/tree" is taken for something else and not reported.
        if (families.contains(Family(asked.id)) && !texts.Contains(asked.id))
            missing.Add(asked.place, texts.Language() + " has no text " + asked.id);
    }
}

bool TextUse::IsAskedFor(const std::string& id) const {
    if (words.contains(id) || IsWordAndWord(id)) return true;
    // Tries each slash from the right: "Settings/Controls/" with "Left", then "Settings/" with
    // "Controls/Left". A slash at the very front ends the search, since end - 1 would wrap around
    // and start it again.
    for (std::size_t end = id.rfind('/'); end != std::string::npos && end > 0; end = id.rfind('/', end - 1)) {
        const std::string_view rest = std::string_view(id).substr(end + 1);
        if (!words.contains(std::string_view(id).substr(0, end + 1))) continue;
        // The first digit decides, so "News/12" needs only "News/" among the words.
        const bool isNumber = !rest.empty() && std::isdigit(static_cast<unsigned char>(rest.front()));
        if (isNumber || enumerators.contains(rest) || BeginsWithAWord(rest)) return true;
    }
    return false;
}

/// The second one begins with a capital letter.
bool TextUse::IsWordAndWord(std::string_view id) const {
    // Starting at 1 keeps both halves filled: "FailedMessage" is split at 6 into "Failed" and
    // "Message".
    for (std::size_t at = 1; at < id.size(); ++at) {
        const bool begins = std::isupper(static_cast<unsigned char>(id[at]));
        if (begins && words.contains(id.substr(0, at)) && words.contains(id.substr(at))) return true;
    }
    return false;
}

/// Ids write "easy" as "Easy".
bool TextUse::BeginsWithAWord(std::string_view rest) const {
    constexpr std::size_t SHORTEST = 2;
    std::string word(rest);
    std::string plain(rest);
    if (!plain.empty()) plain.front() = static_cast<char>(std::tolower(static_cast<unsigned char>(plain.front())));
    // Shortens both spellings together from the end, so "EasyMode" is found by "easy". Single
    // letters do not count, as they would match nearly anything.
    for (; word.size() >= SHORTEST; word.pop_back(), plain.pop_back()) {
        if (words.contains(word) || words.contains(plain)) return true;
    }
    return false;
}

}  // namespace zandrel
