#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace zandrel {

struct SourceLine {
    int number = 0;
    std::string text;
};

/// Throws a `std::runtime_error` that names the file when it cannot be read.
std::string ReadFile(const std::filesystem::path& path);

/// Replaces the file only when the bytes differ, so that nothing that depends on it is built again, and in one step,
/// so that no half-written file is ever seen.
void WriteFile(const std::filesystem::path& path, std::string_view bytes);

/// All files below the folder that end so, in the order of their paths.
std::vector<std::filesystem::path> FilesBelow(const std::filesystem::path& folder, std::string_view extension);

std::string_view Trim(std::string_view text);

/// The pieces between the separators, trimmed.
std::vector<std::string> SplitTrimmed(std::string_view text, char separator);

/// The lines that say something: trimmed, without comments (" // …") and without empty ones.
std::vector<SourceLine> ReadLines(std::string_view text);

}  // namespace zandrel
