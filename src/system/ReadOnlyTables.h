#pragma once

#include <filesystem>

struct sqlite3;

namespace zandrel {

/// Opens an SQLite file as it stands: where nothing can be written, and where somebody else keeps it to themselves.
/// Using it tells whether that went well; `sqlite3_close` ends it.
sqlite3* OpenReadOnly(const std::filesystem::path& file);

}  // namespace zandrel
