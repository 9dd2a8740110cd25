/*
 * Gives each test a throwaway copy of a small set of game content, so that a test can spoil one
 * spot and see which complaints follow. Construction copies the folder, Replace changes a file of
 * the copy, and Problems reads the whole copy anew on each call.
 */
#pragma once

#include <filesystem>
#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "TemporaryFolder.h"
#include "authoring/ContentSources.h"
#include "checks/Problems.h"
#include "core/Files.h"

namespace zandrel {

/// A copy of the small content in tests/authoring/example that a test may change.
class ExampleContent {
public:
    ExampleContent() {
        std::filesystem::copy(SOURCE_FOLDER "/tests/authoring/example", folder,
                              std::filesystem::copy_options::recursive);
    }

    std::string Text(const std::string& file) const { return ReadFile(folder / file); }

    void Replace(const std::string& file, const std::string& from, const std::string& to) const {
        std::string text = Text(file);
        // Only the first occurrence is replaced. An empty from is found at 0, so replacing "" by
        // "" leaves the file as it was.
        const std::size_t at = text.find(from);
        ASSERT_NE(at, std::string::npos) << from << " is not in " << file;
        WriteFile(folder / file, text.replace(at, from.size(), to));
    }

    /// What the compiler says, with paths relative to the content.
    std::vector<std::string> Problems() const {
        zandrel::Problems problems;
        ContentSources::Read(folder, GAME_VERSION, problems);
        std::vector<std::string> lines = problems.Lines();
        for (std::string& line : lines) {
            // Loops because a line can name a second place as well; the added 1 is the slash after
            // the folder.
            for (std::size_t at; (at = line.find(folder.string() + "/")) != std::string::npos;) {
                line.erase(at, folder.string().size() + 1);
            }
        }
        return lines;
    }

    static constexpr int GAME_VERSION = 134;
    // Stays above folder: members are built in this order, and folder takes its path from here.
    const TemporaryFolder temporary;
    const std::filesystem::path folder = temporary.Path();
};

}  // namespace zandrel
