#include "system/ReadOnlyTables.h"

#include <sqlite3.h>
#include <string>
#include <string_view>
#include <system_error>

#include "core/Format.h"

namespace zandrel {

sqlite3* OpenReadOnly(const std::filesystem::path& file) {
    std::string address = "file:";
    for (const char sign : file.string()) {
        const bool hasMeaning = std::string_view("%?#").find(sign) != std::string_view::npos;
        address += hasMeaning ? Format("%{0:02x}", int{sign}) : std::string(1, sign);
    }
    // Its latest changes may lie in another file. The library would make that one, too, and fail where it cannot.
    std::filesystem::path changes = file;
    std::error_code unknown;
    if (!std::filesystem::exists(changes += "-wal", unknown)) address += "?immutable=1";
    sqlite3* database = nullptr;
    constexpr const char* ASKS_NOBODY = "unix-none";
    sqlite3_open_v2(address.c_str(), &database, SQLITE_OPEN_READONLY | SQLITE_OPEN_URI, ASKS_NOBODY);
    sqlite3_exec(database, "PRAGMA locking_mode=EXCLUSIVE", nullptr, nullptr, nullptr);  // needs no file beside it
    return database;
}

}  // namespace zandrel
