/*
 * Makes a uniquely named folder when constructed and removes it with its contents when destroyed.
 */
#pragma once

#include <filesystem>
#include <fstream>
#include <stdlib.h>
#include <string>
#include <string_view>
#include <system_error>

namespace zandrel {

/// A new folder that goes with the test.
class TemporaryFolder {
public:
    TemporaryFolder() {
        // mkdtemp writes the chosen name over the X's, so the pattern has to be a string that can
        // be changed.
        std::string pattern = (std::filesystem::temp_directory_path() / "zandrel-test-XXXXXX").string();
        path = mkdtemp(pattern.data());
    }
    ~TemporaryFolder() {
        // Taking the error code keeps a failed removal from throwing out of the destructor.
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    // A copy would remove the folder while the other still uses it.
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    std::filesystem::path operator/(std::string_view name) const { return path / name; }
    const std::filesystem::path& Path() const { return path; }

    void Write(std::string_view name, std::string_view bytes) const {
        std::filesystem::create_directories((path / name).parent_path());
        std::ofstream(path / name, std::ios::binary) << bytes;
    }

private:
    std::filesystem::path path;
};

}  // namespace zandrel
