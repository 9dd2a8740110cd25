/*
 * Keeps JSON values by path in SQLite, one row for each path written. CommandsFor sends paths
 * below the presence prefix to a temporary table and the rest to the lasting one, so Read and
 * Write work the same way on both. Read puts an object together from the rows at and below a path,
 * and Write swaps that whole range for at most one row. The constructor has to run first, as it
 * creates the temporary table.
 */
#include "backend/live/Nodes.h"

#include "backend/Store.h"
#include "backend/live/Paths.h"
#include "core/Text.h"

namespace zandrel {

namespace {

struct Commands {
    const char* read;
    const char* remove;
    const char* write;
};

// Everything below "a/b" lies between "a/b/" and "a/b0", since 0 follows the slash.
constexpr Commands KEPT_NODES = {
    "SELECT path, value FROM nodes WHERE path = ?1 OR (path > ?1 || '/' AND path < ?1 || '0')",
    "DELETE FROM nodes WHERE path = ?1 OR (path > ?1 || '/' AND path < ?1 || '0')",
    "INSERT INTO nodes VALUES (?1, ?2)"};
constexpr Commands FORGOTTEN = {
    "SELECT path, value FROM presence WHERE path = ?1 OR (path > ?1 || '/' AND path < ?1 || '0')",
    "DELETE FROM presence WHERE path = ?1 OR (path > ?1 || '/' AND path < ?1 || '0')",
    "INSERT INTO presence VALUES (?1, ?2)"};

const Commands& CommandsFor(const std::string& path) {
    return path.starts_with(PRESENCE) ? FORGOTTEN : KEPT_NODES;
}

}  // namespace

Nodes::Nodes(Store& keptTables) : store(keptTables) {
    store.Run("PRAGMA temp_store=MEMORY");
    store.Run("CREATE TEMP TABLE presence (path TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID");
    // Nobody is here yet, and friends see since when.
    for (const auto& [path, size] : ListBelow("last_seen")) {
        // With the prefix cut off and the other put on, "last_seen/u1" becomes
        // "connection_status/u1".
        const std::string status = PathOf(PRESENCE, path.substr(LAST_SEEN.size()));
        Write(status + "/state", "offline");
        Write(status + "/last_changed", Read(path));
    }
}

Json Nodes::Read(const std::string& path) const {
    Json whole;
    for (const Store::Row& row : store.Run(CommandsFor(path).read, path)) {
        // Each row walks down from the root by its keys, and missing objects appear on the way.
        // Reading "a" with rows "a/b" = 1 and "a/c/d" = 2 gives {"b":1,"c":{"d":2}}. The row at
        // the path itself has no keys left and sets the root.
        Json* place = &whole;
        const std::string below = row.Text(0).substr(path.size());
        for (const std::string_view key : Split(below, '/')) {
            if (!key.empty()) place = &(*place)[std::string(key)];
        }
        *place = Json::parse(row.Text(1));
    }
    return whole;
}

void Nodes::Write(const std::string& path, const Json& value) {
    store.Run(CommandsFor(path).remove, path);
    if (!value.is_null()) store.Run(CommandsFor(path).write, path, value.dump());
}

std::vector<Nodes::Written> Nodes::ListBelow(const std::string& place) const {
    std::vector<Written> list;
    for (const Store::Row& row :
         store.Run("SELECT path, length(value) FROM nodes WHERE path > ?1 || '/' AND path < ?1 || '0' ORDER BY path",
                   place)) {
        list.push_back({row.Text(0), static_cast<std::size_t>(row.Number(1))});
    }
    return list;
}

std::vector<std::string> Nodes::ListChatOutside(const std::string& first, const std::string& last,
                                                std::int64_t most) const {
    // The key is the last 24 characters of a path. Both bounds are strict, so messages with
    // exactly these keys are left out. INDEXED BY makes the query fail rather than scan the table
    // if the index is missing.
    std::vector<std::string> list;
    for (const Store::Row& row :
         store.Run("SELECT path, substr(path, -24) AS key FROM nodes INDEXED BY chatByKey "
                   "WHERE path > 'chat/' AND path < 'chat0' AND substr(path, -24) < ?1 UNION ALL "
                   "SELECT path, substr(path, -24) FROM nodes INDEXED BY chatByKey "
                   "WHERE path > 'chat/' AND path < 'chat0' AND substr(path, -24) > ?2 ORDER BY key LIMIT ?3",
                   first, last, most))
        list.push_back(row.Text(0));
    return list;
}

}  // namespace zandrel
