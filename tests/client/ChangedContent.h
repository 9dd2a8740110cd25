/*
 * Makes a temporary copy of the built resources in which just the game data is real and the rest
 * is linked. A test changes a copy of `original` and hands it to `Write`, which replaces the
 * configuration file.
 */
#pragma once

#include <filesystem>

#include "Configuration.pb.h"

#include "TemporaryFolder.h"
#include "core/Files.h"

namespace zandrel {

/// The compiled content in a folder of its own, where a test can write other rules.
struct ChangedContent {
    ChangedContent() {
        namespace fs = std::filesystem;
        const fs::path current = BUILD_FOLDER "/data/Resources";
        for (const auto& entry : fs::directory_iterator(current)) {
            // Through a link, `Write` would change the compiled content itself.
            if (entry.path().filename() != "GameData") {
                // The target is made absolute because a relative one would be looked up from the
                // temporary folder.
                fs::create_symlink(fs::absolute(entry.path()), folder / entry.path().filename().string());
            }
        }
        fs::copy(current / "GameData", folder / "GameData", fs::copy_options::recursive);
        original.ParseFromString(ReadFile(Rules()));
    }
    void Write(const ::Configuration::Configuration& rules) const { WriteFile(Rules(), rules.SerializeAsString()); }

    // Declared first, since `Rules` and the constructor's body build their paths from it.
    TemporaryFolder folder;
    ::Configuration::Configuration original;

private:
    std::filesystem::path Rules() const { return folder / "GameData/Configuration.bytes"; }
};

}  // namespace zandrel
