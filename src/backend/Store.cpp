/*
 * Keeps the tables in SQLite and runs commands on them. The constructor tries the file, then a
 * copy of it in memory, then empty tables in memory; a connection counts as opened once `Prepare`
 * has checked it and brought it to the newest version. From then on `Run` leads to `RunWith`,
 * which reuses one prepared statement for each literal. Failures become exceptions, and `Damage`
 * is told apart because it alone makes `OpenFile` put a file aside. All of this shares one
 * connection, so a `Transaction` covers whatever is run through the store while it is open.
 */
#include "backend/Store.h"

#include <cerrno>
#include <fcntl.h>
#include <iterator>
#include <sqlite3.h>
#include <stdexcept>
#include <system_error>
#include <unistd.h>

#include "core/Format.h"
#include "core/LoggerBase.h"
#include "system/ReadOnlyTables.h"

namespace zandrel {

namespace {

// What each version of the file has added to the one before. Files with real players exist of all of them, so a change
// is always a new entry.
constexpr const char* VERSIONS[] = {
    R"(
CREATE TABLE accounts (uid TEXT PRIMARY KEY, nameKey TEXT UNIQUE, document TEXT, state TEXT, notes TEXT);
CREATE TABLE signIns (uid TEXT PRIMARY KEY, emailKey TEXT UNIQUE, email TEXT, salt TEXT, passwordKey TEXT);
CREATE TABLE sessions (token TEXT PRIMARY KEY, uid TEXT, lastUse INTEGER) WITHOUT ROWID;
CREATE INDEX sessionsByUser ON sessions (uid);
CREATE TABLE nodes (path TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID;
CREATE TABLE groupings (id TEXT PRIMARY KEY, name TEXT UNIQUE, document TEXT) WITHOUT ROWID;
CREATE TABLE privateRooms (code TEXT PRIMARY KEY, creator TEXT, settings TEXT, lastUse INTEGER) WITHOUT ROWID;
CREATE TABLE results (room TEXT, start INTEGER, uid TEXT, answer TEXT, PRIMARY KEY (room, start, uid)) WITHOUT ROWID;
CREATE TABLE reports (id INTEGER PRIMARY KEY, time INTEGER, uid TEXT, kind TEXT, content TEXT);
)",
    R"(
CREATE TABLE friendships (asker TEXT, asked TEXT, state INTEGER, time INTEGER, PRIMARY KEY (asker, asked)) WITHOUT ROWID;
CREATE INDEX friendshipsByAsked ON friendships (asked);
CREATE TABLE alliances (id TEXT PRIMARY KEY, nameKey TEXT UNIQUE, name TEXT, description TEXT) WITHOUT ROWID;
CREATE TABLE members (alliance TEXT, uid TEXT, status INTEGER, since INTEGER, PRIMARY KEY (alliance, uid)) WITHOUT ROWID;
CREATE INDEX membersByUser ON members (uid);
)",
    R"(
CREATE TABLE matchChats (channel TEXT, uid TEXT, end INTEGER, PRIMARY KEY (channel, uid)) WITHOUT ROWID;
)",
    // The rankings follow from the accounts. Guardian 0 stands for all of them together.
    R"(
CREATE TABLE medals (guardian INTEGER, medals INTEGER, nameKey TEXT, name TEXT, uid TEXT,
                     PRIMARY KEY (guardian, medals DESC, nameKey)) WITHOUT ROWID;
CREATE INDEX medalsByUser ON medals (uid, guardian);
CREATE TABLE medalCounts (guardian INTEGER, medals INTEGER, players INTEGER,
                          PRIMARY KEY (guardian, medals)) WITHOUT ROWID;
CREATE TRIGGER medalsCounted AFTER INSERT ON medals BEGIN
    INSERT INTO medalCounts VALUES (new.guardian, new.medals, 1)
    ON CONFLICT (guardian, medals) DO UPDATE SET players = players + 1;
END;
CREATE TRIGGER medalsLost AFTER DELETE ON medals BEGIN
    UPDATE medalCounts SET players = players - 1 WHERE guardian = old.guardian AND medals = old.medals;
    DELETE FROM medalCounts WHERE guardian = old.guardian AND medals = old.medals AND players = 0;
END;
CREATE VIEW medalsOfAccounts AS
    SELECT 0 AS guardian, document ->> 'totalMedals' AS medals, nameKey, document ->> 'userName' AS name, uid
    FROM accounts WHERE nameKey IS NOT NULL AND medals > 0
    UNION ALL
    SELECT value ->> 'metaID', value ->> 'medals' AS medals, nameKey, document ->> 'userName', uid
    FROM accounts, json_each(document, '$.unlockedCharacters') WHERE nameKey IS NOT NULL AND medals > 0;
CREATE TRIGGER accountRanked AFTER INSERT ON accounts BEGIN
    INSERT INTO medals SELECT * FROM medalsOfAccounts WHERE uid = new.uid;
END;
CREATE TRIGGER accountRankedAnew AFTER UPDATE ON accounts
WHEN old.nameKey IS NOT new.nameKey OR old.document ->> 'userName' IS NOT new.document ->> 'userName'
    OR old.document ->> 'totalMedals' IS NOT new.document ->> 'totalMedals'
    OR old.document ->> 'unlockedCharacters' IS NOT new.document ->> 'unlockedCharacters' BEGIN
    DELETE FROM medals WHERE uid = new.uid;
    INSERT INTO medals SELECT * FROM medalsOfAccounts WHERE uid = new.uid;
END;
CREATE TRIGGER accountRankedNoMore AFTER DELETE ON accounts BEGIN
    DELETE FROM medals WHERE uid = old.uid;
END;
INSERT INTO medals SELECT * FROM medalsOfAccounts;
CREATE INDEX accountsByPeriod ON accounts (coalesce(notes ->> 'rankingPeriod', 0));
CREATE TABLE paidPeriods (period INTEGER PRIMARY KEY);
)",
    R"(
CREATE TABLE openResults (room TEXT, start INTEGER, uid TEXT, report TEXT);
)",
    // Sessions are counted in days on which the backend ran. Those that there are begin anew.
    R"(
CREATE TABLE facts (name TEXT PRIMARY KEY, value) WITHOUT ROWID;
INSERT INTO facts VALUES ('id', lower(hex(randomblob(16)))), ('date', 0), ('daysRun', 0);
ALTER TABLE sessions RENAME COLUMN lastUse TO lastDay;
UPDATE sessions SET lastDay = 0;
)",
    R"(
CREATE TABLE looks (uid TEXT PRIMARY KEY, inSmallLetters TEXT, inCapitals TEXT, asRead TEXT) WITHOUT ROWID;
CREATE INDEX looksInSmallLetters ON looks (inSmallLetters);
CREATE INDEX looksInCapitals ON looks (inCapitals);
CREATE INDEX looksAsRead ON looks (asRead);
)",
    R"(
CREATE TABLE openPrizes (period INTEGER, rank INTEGER, uid TEXT, PRIMARY KEY (period, rank)) WITHOUT ROWID;
)",
    R"(
CREATE INDEX guestsByName ON accounts (notes ->> 'guestName' COLLATE NOCASE) WHERE nameKey IS NULL;
)",
    // What others read of somebody. Their accounts are long, and lists of friends name many.
    R"(
CREATE TABLE people (uid TEXT PRIMARY KEY, name TEXT, guestName TEXT, medals INTEGER,
                     timeWonToday INTEGER, timeWonYesterday INTEGER) WITHOUT ROWID;
INSERT INTO people SELECT uid, coalesce(document ->> 'userName', ''), coalesce(notes ->> 'guestName', ''),
    document ->> 'totalMedals', notes ->> 'timeWonToday', notes ->> 'timeWonYesterday' FROM accounts;
)",
    // Who belongs to which team follows from the teams.
    R"(
CREATE TABLE teamMembers (uid TEXT PRIMARY KEY, team TEXT) WITHOUT ROWID;
CREATE INDEX teamMembersByTeam ON teamMembers (team);
CREATE TRIGGER teamChanged AFTER INSERT ON groupings BEGIN
    DELETE FROM teamMembers WHERE team = new.id;
    INSERT OR REPLACE INTO teamMembers SELECT value, new.id FROM json_each(new.document, '$.members');
END;
CREATE TRIGGER teamEnded AFTER DELETE ON groupings BEGIN
    DELETE FROM teamMembers WHERE team = old.id;
END;
INSERT OR REPLACE INTO teamMembers SELECT value, groupings.id FROM groupings, json_each(document, '$.members');
)",
    // For what is asked each minute or of everybody, however many they are.
    R"(
ALTER TABLE alliances ADD COLUMN inSmallLetters TEXT;
ALTER TABLE alliances ADD COLUMN inCapitals TEXT;
ALTER TABLE alliances ADD COLUMN asRead TEXT;
DROP INDEX membersByUser;
CREATE INDEX membersByUser ON members (uid, status, since);
CREATE INDEX membersWhoJoined ON members (alliance, status) WHERE status IN (1, 2, 3);
CREATE INDEX membersByTime ON members (since);
CREATE INDEX openInvitations ON members (since) WHERE status NOT IN (1, 2, 3);
DROP INDEX friendshipsByAsked;
CREATE INDEX friendshipsByAsked ON friendships (asked, state, time);
CREATE INDEX friendshipsByTime ON friendships (time);
CREATE INDEX openRequests ON friendships (time) WHERE state != 1;
CREATE INDEX privateRoomsByTime ON privateRooms (lastUse);
CREATE INDEX resultsByUser ON results (uid);
CREATE INDEX resultsByTime ON results (start);
CREATE INDEX matchChatsByUser ON matchChats (uid);
CREATE INDEX matchChatsByEnd ON matchChats (end);
CREATE INDEX chatBySender ON nodes (value ->> 'senderId') WHERE path > 'chat/' AND path < 'chat0';
CREATE INDEX chatByKey ON nodes (substr(path, -24)) WHERE path > 'chat/' AND path < 'chat0';
)",
    // Without the inner brackets COLLATE would belong to the text 'guestName', and nothing would use the index.
    R"(
DROP INDEX guestsByName;
CREATE INDEX guestsByName ON accounts ((notes ->> 'guestName') COLLATE NOCASE) WHERE nameKey IS NULL;
)"};
// A file of version n has had the first n entries applied, so the order of the entries must not
// change.
constexpr std::int64_t VERSION = std::size(VERSIONS);

constexpr int WAIT_FOR_OTHERS_MS = 2000;  // who saves a copy of the file, for example

/// The file holds no tables any more that could be read.
struct Damage : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Sorts the last error of the connection, so nothing else may run on it between the failure and
// this call. The codes compared are primary ones, which SQLite reports unless extended codes are
// switched on.
[[noreturn]] void FailWith(sqlite3* database, const std::string& message) {
    const int reason = sqlite3_errcode(database);
    if (reason == SQLITE_CORRUPT || reason == SQLITE_NOTADB) throw Damage(message);
    const bool isOfSystem = reason == SQLITE_IOERR || reason == SQLITE_CANTOPEN;
    // SQLite's own message for these codes speaks merely of a disk error or a file that cannot be
    // opened, so the real reason is added here.
    if (isOfSystem && sqlite3_system_errno(database) == ENOSPC)
        throw std::runtime_error(message + ": the disk is full");
    throw std::runtime_error(message);
}

// Takes several commands in one text, unlike `RunWith`, and stops at the first that fails. A
// transaction begun in the text is then still open.
void Execute(sqlite3* database, const char* commands) {
    if (sqlite3_exec(database, commands, nullptr, nullptr, nullptr) != SQLITE_OK) {
        FailWith(database, sqlite3_errmsg(database));
    }
}

// With ".aside1" already there, the answer ends in ".aside2", so an earlier damaged file is not
// overwritten.
std::filesystem::path FreeNameBeside(const std::filesystem::path& file) {
    for (int number = 1;; ++number) {
        std::filesystem::path name = file;
        name += Format(".aside{0}", number);
        if (!std::filesystem::exists(name)) return name;
    }
}

/// Made before the library does it, since nobody else may read it.
void MakePrivate(const std::filesystem::path& file) {
    // Without O_EXCL or O_TRUNC a file that exists keeps its content and its mode. A new one is
    // empty, which SQLite takes for a new database. No connection of this process may have the
    // file open at this point, since closing any descriptor of a file drops the process's POSIX
    // locks on it. If this fails, the opening by SQLite reports it.
    close(open(file.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, S_IRUSR | S_IWUSR));
}

/// Gives its new name.
std::filesystem::path PutAside(const std::filesystem::path& file) {
    std::filesystem::path target = FreeNameBeside(file);
    std::error_code ignored;  // opening anew tells whether it helped
    // The log and its index belong to the database by name. They move along so that the old file
    // stays readable with its last commits, and so that the new one does not meet a foreign log.
    // Either may be missing, which is no failure here.
    for (const char* part : {"", "-wal", "-shm"}) {
        // Fresh copies for each part, because `+=` below changes them.
        std::filesystem::path from = file;
        std::filesystem::path to = target;
        std::filesystem::rename(from += part, to += part, ignored);
    }
    return target;
}

}  // namespace

Store::Store(LoggerBase& log, const std::filesystem::path& file) : logger(log) {
    // `isKept` becomes true here alone, so both ways through memory leave it false.
    if (!file.empty()) isKept = OpenFile(file);
    if (isKept) return;
    if (!file.empty()) logger.Error("Store: nothing can be kept in {0}", file.string());
    if (!file.empty() && OpenCopy(file)) return;
    // A success does not clear `problem`, so it still tells why the file could not be used.
    if (Open(":memory:") != Opening::DONE) throw std::runtime_error("Store: there is no memory for the tables");
}

Store::~Store() {
    Close();
}

/// Only what is damaged makes way for a new file: everything else may be better at the next start.
bool Store::OpenFile(const std::filesystem::path& file) {
    MakePrivate(file);
    Opening opening = Open(file.string());
    // Noted before `opening` is used again for the second attempt, which would hide that the first
    // file was damaged.
    wasDamaged = opening == Opening::DAMAGED;
    if (wasDamaged) {
        // The argument does the actual moving, so the call of `PutAside` has to stay even if the
        // message goes. The failed `Open` has closed its connection by then, and nothing here
        // holds the files any more.
        logger.Warn("Store: what was there lies in {0} now, and the accounts begin anew", PutAside(file).string());
        MakePrivate(file);
        opening = Open(file.string());
    }
    return opening == Opening::DONE;
}

/// What the file holds, but in memory: it can be read where nothing can be written, and where somebody else keeps it to
/// themselves. Whether it was whole then is checked like that of any other.
bool Store::OpenCopy(const std::filesystem::path& file) {
    sqlite3* source = OpenReadOnly(file);
    // Closing the last connection to a database with a write-ahead log would otherwise move the
    // log into the file and delete it. The source is to stay as it is.
    sqlite3_db_config(source, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    sqlite3_open(":memory:", &database);
    sqlite3_backup* copying = sqlite3_backup_init(database, "main", source, "main");
    // -1 asks for all pages in one step, and SQLITE_DONE means that all arrived. A source that is
    // busy or cannot be read gives another code, and a copy that could not begin is null.
    const bool isCopied = copying && sqlite3_backup_step(copying, -1) == SQLITE_DONE;
    // Must come before the closing of the source, which SQLite refuses while a backup still uses
    // it.
    sqlite3_backup_finish(copying);
    sqlite3_close(source);
    // An older version is brought up to date in the copy alone; the file keeps its own. When this
    // fails, it has closed the connection already, so the `Close` below is for a copy that did not
    // succeed.
    if (isCopied) return PrepareOrClose(file.string()) == Opening::DONE;
    Close();
    return false;
}

Store::Opening Store::Open(const std::string& file) {
    // SQLite gives a connection even when opening fails, and that one has to be closed as well.
    sqlite3_open(file.c_str(), &database);  // using it tells whether that went well
    return PrepareOrClose(file);
}

Store::Opening Store::PrepareOrClose(const std::string& file) {
    try {
        Prepare();
        return Opening::DONE;
    } catch (const std::exception& error) {
        problem = error.what();
        logger.Error("Store: {0} cannot be used: {1}", file, problem);
        // The next `Open` or `OpenCopy` overwrites `database`, so the failed connection and its
        // statements must be gone before.
        Close();
        // `IMPOSSIBLE` leaves the file where it is, whether the disk is full, the version unknown
        // or somebody else holds the lock.
        return dynamic_cast<const Damage*>(&error) ? Opening::DAMAGED : Opening::IMPOSSIBLE;
    }
}

void Store::Prepare() {
    // Comes first, so that the commands below already wait for a lock instead of failing at once.
    sqlite3_busy_timeout(database, WAIT_FOR_OTHERS_MS);
    // `sqlite3_open` falls back to reading alone when the file may not be written. Refusing that
    // here leads to the copy in memory, which can be written, instead of a failure at some later
    // change.
    if (sqlite3_db_readonly(database, "main") == 1) throw std::runtime_error("it can be read, but not written");
    // Neither setting can be changed inside a transaction, so this stands before the BEGIN below.
    Execute(database, "PRAGMA journal_mode=WAL; PRAGMA synchronous=FULL");
    // Stops at the first fault found, and gives the single row "ok" when there is none. Where the
    // file is too broken for the check itself to run, `FailWith` throws `Damage` instead.
    if (Run("PRAGMA quick_check(1)").at(0).Text(0) != "ok") throw Damage("it is damaged");
    const std::int64_t version = Run("PRAGMA user_version").at(0).Number(0);
    if (version == VERSION) return;
    // A higher number comes from a newer program, whose tables this one does not know. It is no
    // `Damage`, so the file is not put aside; its copy has the same number and is refused too,
    // which leaves empty tables in memory.
    if (version < 0 || version > VERSION) throw std::runtime_error(Format("its version {0} is unknown", version));
    std::string commands;
    // A new file has version 0 and gets every entry. One of version 11 gets VERSIONS[11] and
    // whatever follows.
    for (std::int64_t next = version; next < VERSION; ++next)
        commands += VERSIONS[next];
    // The entries and the new number are committed together, so a crash cannot leave a file whose
    // number disagrees with its tables. If a command fails, `PrepareOrClose` closes the
    // connection, and that rolls the open transaction back.
    Execute(database, Format("BEGIN; {0} PRAGMA user_version={1}; COMMIT", commands, VERSION).c_str());
}

void Store::Close() {
    // `sqlite3_close` refuses to close a connection that still has statements.
    for (const auto& [command, statement] : statements)
        sqlite3_finalize(statement);
    // `OpenFile` may open a second connection, and the same literals would otherwise find
    // statements of the first, already finalized.
    statements.clear();
    sqlite3_close(std::exchange(database, nullptr));
}

void Store::Fail(const char* command) const {
    FailWith(database, Format("Store: {0}: {1}", command, sqlite3_errmsg(database)));
}

// Prepares the command at its first use, binds the values, and collects all rows before it
// returns. Just the first command in the text is compiled, so each call takes one. A text built at
// run time must not come here: another at the same address later would run the old statement.
std::vector<Store::Row> Store::RunWith(const char* command, const std::vector<Value>& values) {
    // A reference into the map: a new entry starts as null, and stays null when preparing fails,
    // so that the next call tries again.
    sqlite3_stmt*& statement = statements[command];
    if (!statement && sqlite3_prepare_v2(database, command, -1, &statement, nullptr) != SQLITE_OK) Fail(command);
    for (std::size_t index = 0; index < values.size(); ++index) {
        // SQLite counts places from 1: the first value is ?1.
        const int place = static_cast<int>(index) + 1;
        if (const auto* text = std::get_if<std::string>(&values[index])) {
            // SQLITE_STATIC makes SQLite keep the pointer without copying. That holds because
            // `values` outlives the steps and the bindings are cleared before the return.
            sqlite3_bind_text(statement, place, text->data(), static_cast<int>(text->size()), SQLITE_STATIC);
        } else if (const auto* number = std::get_if<std::int64_t>(&values[index])) {
            sqlite3_bind_int64(statement, place, *number);
        } else {
            sqlite3_bind_null(statement, place);
        }
    }
    std::vector<Row> rows;
    // A command without rows, such as an INSERT, does all its work in this first step and skips
    // the loop.
    int step = sqlite3_step(statement);
    for (; step == SQLITE_ROW; step = sqlite3_step(statement)) {
        std::vector<Value> columns;
        for (int column = 0; column < sqlite3_column_count(statement); ++column) {
            const int type = sqlite3_column_type(statement, column);
            if (type == SQLITE_INTEGER) {
                columns.emplace_back(std::int64_t{sqlite3_column_int64(statement, column)});
            } else if (type == SQLITE_NULL) {
                // An empty `Value`, which `Number` reads as 0 and `Text` as "".
                columns.emplace_back();
            } else {
                // Fractions come here too, so 1.5 is kept as the text "1.5". The text has to be
                // asked for before its size, because the conversion settles how many bytes there
                // are.
                const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
                const int size = sqlite3_column_bytes(statement, column);
                columns.emplace_back(std::string(text, static_cast<std::size_t>(size)));
            }
        }
        rows.emplace_back(std::move(columns));
    }
    // Done before the check for failure, so that the statement is ready for its next use either
    // way; a statement left in the middle would hold its read transaction open. The reset keeps
    // the error of the step on the connection, where `Fail` reads it.
    sqlite3_reset(statement);
    // Without this a later call with fewer values would reuse old ones, through pointers to texts
    // that are gone. Cleared places are null.
    sqlite3_clear_bindings(statement);
    if (step != SQLITE_DONE) Fail(command);
    return rows;
}

// Counts for the last INSERT, UPDATE or DELETE, without what its triggers did: deleting one
// account gives 1, however many rows of medals go with it. A SELECT leaves the count as it was.
int Store::NumChanged() const {
    return sqlite3_changes(database);
}

// Nothing is converted: the text "12" gives 0 here, and the number 12 gives "" from `Text`. The
// caller has to know which kind a column holds; in `facts`, 'id' is a text and 'date' a number. A
// column that the command did not ask for throws.
std::int64_t Store::Row::Number(std::size_t column) const {
    const auto* number = std::get_if<std::int64_t>(&columns.at(column));
    return number ? *number : 0;
}

std::string Store::Row::Text(std::size_t column) const {
    const auto* text = std::get_if<std::string>(&columns.at(column));
    return text ? *text : "";
}

Store::Transaction::Transaction(Store& whole, Kept kept) : store(whole) {
    // Set anew each time, since the setting stays with the connection, and before BEGIN, since
    // SQLite does not change it within a transaction. With the write-ahead log, FULL syncs the log
    // at each commit, while NORMAL leaves that to the checkpoints.
    store.Run(kept == Kept::NOW ? "PRAGMA synchronous=FULL" : "PRAGMA synchronous=NORMAL");
    // Transactions do not nest: a second BEGIN fails. If this throws, the destructor does not run,
    // and no ROLLBACK follows.
    store.Run("BEGIN");
}

void Store::Transaction::Commit() {
    store.Run("COMMIT");
    // Reached when COMMIT has succeeded. If it throws, `isOpen` stays true and the destructor
    // rolls back.
    isOpen = false;
}

Store::Transaction::~Transaction() {
    if (!isOpen) return;
    // An exception that left a destructor would end the program, and this one often runs while
    // another exception is already on its way.
    try {
        store.Run("ROLLBACK");
    } catch (const std::exception& error) {  // a full disk has rolled it back already
        store.logger.Warn("{0}", error.what());
    }
}

}  // namespace zandrel
