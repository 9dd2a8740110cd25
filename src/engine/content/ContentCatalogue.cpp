/*
 * Turns the JSON text of a catalogue into files by address, and refuses it as a whole when one
 * entry is broken or the sizes go beyond the limits. Nothing is fetched here: the sizes are only
 * what the text claims.
 */
#include "engine/content/ContentCatalogue.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace zandrel {

namespace {

// What is listed is fetched without a question, and must not fill the player's disk.
constexpr std::int64_t MOST_BYTES_OF_A_FILE = 64LL << 20U;
constexpr std::int64_t MOST_BYTES = 1LL << 30U;

}  // namespace

ContentCatalogue ContentCatalogue::Parse(std::string_view text, std::string_view place) {
    // Keeps all up to the last slash: "content/v2/list.json" gives "content/v2/". Without a slash,
    // `rfind` gives npos, which plus one is 0, and the folder is empty.
    const std::string folder(place.substr(0, place.rfind('/') + 1));
    ContentCatalogue catalogue;
    std::int64_t bytes = 0;
    const auto document = nlohmann::json::parse(text);
    for (const auto& [address, entry] : document.at("files").items()) {
        File file;
        file.url = entry.at("file").get<std::string>();
        file.kind = KindOfFile(file.url);
        file.bytes = entry.at("bytes").get<std::int64_t>();
        file.sha256 = entry.at("sha256").get<std::string>();
        // Names of files are made from it.
        const bool valid =
            file.sha256.size() == 64 && file.sha256.find_first_not_of("0123456789abcdef") == std::string::npos;
        // A negative size counts as 0, so that it cannot make room for others in the sum; the
        // entry itself is refused below.
        const bool isTooLarge =
            file.bytes > MOST_BYTES_OF_A_FILE || (bytes += std::max<std::int64_t>(0, file.bytes)) > MOST_BYTES;
        if (isTooLarge) throw std::runtime_error("The catalogue names more than a player has room for: " + address);
        if (!valid || file.bytes < 0) throw std::runtime_error("The catalogue has a broken entry: " + address);
        if (file.url.find("://") == std::string::npos) file.url.insert(0, folder);
        catalogue.files.emplace(address, std::move(file));
    }
    return catalogue;
}

}  // namespace zandrel
