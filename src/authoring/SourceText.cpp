#include "authoring/SourceText.h"

#include <algorithm>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace zandrel {
namespace {

constexpr std::string_view BLANKS = " \t\r";

std::string_view WithoutComment(std::string_view line) {
    for (std::size_t at = line.find("//"); at != std::string_view::npos; at = line.find("//", at + 1)) {
        if (at == 0 || BLANKS.find(line[at - 1]) != std::string_view::npos) return line.substr(0, at);
    }
    return line;
}

}  // namespace

std::string ReadFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    std::ostringstream text;
    if (file.peek() != std::ifstream::traits_type::eof()) text << file.rdbuf();
    if (!file.is_open() || file.bad()) throw std::runtime_error("cannot read " + path.string());
    return text.str();
}

void WriteFile(const std::filesystem::path& path, std::string_view bytes) {
    if (std::filesystem::exists(path) && ReadFile(path) == bytes) return;
    std::filesystem::create_directories(path.parent_path());
    std::filesystem::path unfinished = path;
    unfinished += ".new";
    std::ofstream file(unfinished, std::ios::binary);
    file.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    file.close();
    if (!file) throw std::runtime_error("cannot write " + path.string());
    std::filesystem::rename(unfinished, path);
}

std::vector<std::filesystem::path> FilesBelow(const std::filesystem::path& folder, std::string_view extension) {
    std::vector<std::filesystem::path> files;
    if (!std::filesystem::exists(folder)) return files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.is_regular_file() && entry.path().extension() == extension) files.push_back(entry.path());
    }
    std::sort(files.begin(), files.end());
    return files;
}

std::string_view Trim(std::string_view text) {
    const std::size_t first = text.find_first_not_of(BLANKS);
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(BLANKS) - first + 1);
}

std::vector<std::string> SplitTrimmed(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    for (std::size_t start = 0; start <= text.size();) {
        const std::size_t end = std::min(text.find(separator, start), text.size());
        pieces.emplace_back(Trim(text.substr(start, end - start)));
        start = end + 1;
    }
    return pieces;
}

std::vector<SourceLine> ReadLines(std::string_view text) {
    std::vector<SourceLine> lines;
    int number = 0;
    for (std::size_t start = 0; start < text.size();) {
        const std::size_t end = std::min(text.find('\n', start), text.size());
        const std::string_view line = Trim(WithoutComment(text.substr(start, end - start)));
        ++number;
        if (!line.empty()) lines.push_back({number, std::string(line)});
        start = end + 1;
    }
    return lines;
}

}  // namespace zandrel
