#pragma once

#include <cstddef>
#include <filesystem>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/content/ContentFile.h"

namespace zandrel {

/// All files below one folder, by name. Names are only ever looked up here: whatever one holds, it is never made into a
/// path.
class ContentIndex {
public:
    ContentIndex() = default;
    explicit ContentIndex(const std::filesystem::path& folder);

    /// The file of that name and kind. Without one, the file of another kind that has the name, so that a caller can
    /// tell "of the wrong kind" from "missing", which is none.
    const ContentFile* Find(const std::string& name, ContentKind kind = ContentKind::DATA) const;
    std::size_t Size() const { return size; }

private:
    std::unordered_map<std::string, std::vector<ContentFile>> files;
    std::size_t size = 0;
};

}  // namespace zandrel
