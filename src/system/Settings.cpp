/*
 * Keeps settings in a map that answers every read, with an SQLite table behind it that each change
 * is written to. Opening fills the map from the table and prepares the two statements that Set and
 * Remove use again and again. When opening fails, a damaged file is renamed and a new one tried;
 * if that does not help either, the values are read once and the database stays null. From then on
 * a null database means that changes reach the map only.
 */
#include "system/Settings.h"

#include <sqlite3.h>
#include <system_error>
#include <utility>

#include "core/LoggerBase.h"
#include "system/ReadOnlyTables.h"

namespace zandrel {

namespace {

constexpr int WAIT_FOR_OTHERS_MS = 500;  // a second game on this machine may be writing

void Bind(sqlite3_stmt* statement, int place, const std::string& text) {
    // SQLITE_STATIC makes no copy, so the text must stay unchanged until Finish has run the
    // statement and cleared its bindings.
    sqlite3_bind_text(statement, place, text.data(), static_cast<int>(text.size()), SQLITE_STATIC);
}
void Bind(sqlite3_stmt* statement, int place, std::int32_t number) {
    sqlite3_bind_int(statement, place, number);
}
void Bind(sqlite3_stmt* statement, int place, float number) {
    sqlite3_bind_double(statement, place, static_cast<double>(number));
}

std::string ColumnText(sqlite3_stmt* statement, int column) {
    const unsigned char* text = sqlite3_column_text(statement, column);
    // Asked after the text, since fetching that may convert the value and change its size.
    const auto size = static_cast<std::size_t>(sqlite3_column_bytes(statement, column));
    return text ? std::string(reinterpret_cast<const char*>(text), size) : std::string();
}

template <class Wanted, class Values>
Wanted Read(const Values& values, const std::string& key, const Wanted& missing) {
    const auto entry = values.find(key);
    // get_if gives null for another type, so a stored whole number is not converted for GetFloat:
    // the caller's default comes back.
    const Wanted* value = entry == values.end() ? nullptr : std::get_if<Wanted>(&entry->second);
    return value ? *value : missing;
}

template <class Values>
bool ReadAll(sqlite3* database, Values& values) {
    sqlite3_stmt* rows = nullptr;
    if (sqlite3_prepare_v2(database, "SELECT key, value FROM settings", -1, &rows, nullptr) != SQLITE_OK) return false;
    int step = sqlite3_step(rows);
    for (; step == SQLITE_ROW; step = sqlite3_step(rows)) {
        const std::string key = ColumnText(rows, 0);
        // The stored type picks the variant's alternative. Rows with a blob or NULL match none of
        // the three and are left out.
        const int type = sqlite3_column_type(rows, 1);
        if (type == SQLITE_INTEGER) values[key] = static_cast<std::int32_t>(sqlite3_column_int(rows, 1));
        if (type == SQLITE_FLOAT) values[key] = static_cast<float>(sqlite3_column_double(rows, 1));
        if (type == SQLITE_TEXT) values[key] = ColumnText(rows, 1);
    }
    sqlite3_finalize(rows);
    // Any other end, such as a damaged page, counts as failure, though the rows read before it
    // stay in the map.
    return step == SQLITE_DONE;
}

/// Where nothing can be written, such as on a full disk: what the file holds is still what the player has chosen.
template <class Values>
void ReadOnly(const std::filesystem::path& file, Values& values) {
    sqlite3* database = OpenReadOnly(file);
    ReadAll(database, values);
    sqlite3_close(database);
}

void SetAside(const std::filesystem::path& file) {
    std::error_code ignored;
    // The log and its index move along under matching names, "s.db-wal" to "s.db.broken-wal", so
    // that the new database does not meet the old log. Parts that do not exist are passed over,
    // and an earlier .broken file is replaced.
    for (const char* part : {"", "-wal", "-shm"}) {
        std::filesystem::path from = file;
        from += part;
        std::filesystem::path to = file;
        to.concat(".broken").concat(part);
        std::filesystem::rename(from, to, ignored);
    }
}

}  // namespace

Settings::Settings(LoggerBase& log) : logger(log) {}

Settings::Settings(LoggerBase& log, const std::filesystem::path& file) : logger(log) {
    std::error_code ignored;  // opening reports what is wrong
    std::filesystem::create_directories(file.parent_path(), ignored);
    if (Open(file)) return;
    // Must be read before Close, which gives up the connection that holds it.
    const int error = sqlite3_errcode(database);
    Close();
    if (error == SQLITE_CORRUPT || error == SQLITE_NOTADB) {
        logger.Error("Settings are damaged and begin anew; the old file has the ending .broken: {0}", file.string());
        SetAside(file);
        if (Open(file)) return;
        Close();
    }
    ReadOnly(file, values);
    logger.Error("Settings cannot be kept, they last for this run only: {0}", file.string());
}

Settings::~Settings() {
    Close();
}

bool Settings::Open(const std::filesystem::path& file) {
    // A second attempt must not keep rows that the first one read from the damaged file.
    values.clear();
    return sqlite3_open(file.c_str(), &database) == SQLITE_OK && Load();
}

bool Settings::Load() {
    // Set first, so that the commands below already wait for another writer instead of failing at
    // once.
    sqlite3_busy_timeout(database, WAIT_FOR_OTHERS_MS);
    const bool ready = Execute("PRAGMA journal_mode=WAL") && Execute("PRAGMA synchronous=NORMAL") &&
                       Execute("CREATE TABLE IF NOT EXISTS settings (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
    if (!ready) return false;
    // Both statements name the settings table, so they can be prepared only once it exists.
    const auto prepare = [this](const char* command, sqlite3_stmt*& statement) {
        return sqlite3_prepare_v2(database, command, -1, &statement, nullptr) == SQLITE_OK;
    };
    if (!prepare("INSERT OR REPLACE INTO settings VALUES (?1, ?2)", writing)) return false;
    if (!prepare("DELETE FROM settings WHERE key = ?1", removing)) return false;

    return ReadAll(database, values);
}

void Settings::Close() {
    // Statements go before the connection, because sqlite3_close refuses while any are left. The
    // exchange leaves null behind, which makes a second Close harmless and lets Open start afresh.
    sqlite3_finalize(std::exchange(writing, nullptr));
    sqlite3_finalize(std::exchange(removing, nullptr));
    sqlite3_close(std::exchange(database, nullptr));
}

std::int32_t Settings::GetInt(const std::string& key, std::int32_t missing) const {
    return Read(values, key, missing);
}
float Settings::GetFloat(const std::string& key, float missing) const {
    return Read(values, key, missing);
}
std::string Settings::GetText(const std::string& key, const std::string& missing) const {
    return Read(values, key, missing);
}

void Settings::Set(const std::string& key, Value value) {
    const auto entry = values.find(key);
    // An equal value of the same type costs no write; 1 and 1.0f are different alternatives and do
    // count as a change.
    if (entry != values.end() && entry->second == value) return;
    // Bind needs text that outlives the step, so it gets the value inside the map and not the
    // parameter, which has been moved from.
    const Value& kept = values.insert_or_assign(key, std::move(value)).first->second;
    if (!database) return;
    Bind(writing, 1, key);
    std::visit([this](const auto& written) { Bind(writing, 2, written); }, kept);
    Finish(writing);
}

void Settings::Remove(const std::string& key) {
    // A key that is not in the map is not looked for in the table.
    if (values.erase(key) == 0 || !database) return;
    Bind(removing, 1, key);
    Finish(removing);
}

void Settings::RemoveAll() {
    values.clear();
    if (database) Execute("DELETE FROM settings");
}

void Settings::Save() {
    // Copies the write-ahead log into the database file and syncs it; with synchronous=NORMAL a
    // single commit need not reach the disk by itself.
    if (database) Execute("PRAGMA wal_checkpoint(FULL)");
}

bool Settings::Execute(const char* command) {
    if (sqlite3_exec(database, command, nullptr, nullptr, nullptr) == SQLITE_OK) return true;
    logger.Error("Settings: {0}", sqlite3_errmsg(database));
    return false;
}

void Settings::Finish(sqlite3_stmt* statement) {
    if (sqlite3_step(statement) != SQLITE_DONE) logger.Error("Settings: {0}", sqlite3_errmsg(database));
    // Runs after a failure too: the statement must be reset before it can be bound again.
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
}

}  // namespace zandrel
