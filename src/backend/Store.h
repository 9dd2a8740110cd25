#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <utility>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace zandrel {

class LoggerBase;

/// The backend's tables. What a transaction has written when `Commit` returns survives a crash and a loss of power; of
/// any other transaction nothing stays. For one thread at a time.
class Store {
public:
    using Value = std::variant<std::monostate, std::int64_t, std::string>;

    /// A damaged file is put aside under a new name. One that cannot be used for another reason, such as a full disk,
    /// stays as it is: then the tables hold what can be read of it, and last as long as this does. An empty path asks
    /// for tables that begin empty and last as long.
    Store(LoggerBase& log, const std::filesystem::path& file);
    ~Store();
    Store(const Store&) = delete;
    Store& operator=(const Store&) = delete;

    /// False when everything will be forgotten.
    bool IsKept() const { return isKept; }
    /// What was wrong with the file, if anything.
    const std::string& Problem() const { return problem; }
    /// True when the file could not be read any more and was put aside.
    bool WasDamaged() const { return wasDamaged; }
    /// By which clients know these tables again, wherever they are.
    std::string Id() { return Run("SELECT value FROM facts WHERE name = 'id'").at(0).Text(0); }

    class Row {
    public:
        explicit Row(std::vector<Value> columnValues) : columns(std::move(columnValues)) {}
        /// 0 and empty for what is missing.
        std::int64_t Number(std::size_t column) const;
        std::string Text(std::size_t column) const;

    private:
        std::vector<Value> columns;
    };

    /// The values stand for ?1, ?2 … The command is a literal: it is kept, prepared, by its address.
    template <class... Values>
    std::vector<Row> Run(const char* command, const Values&... values) {
        return RunWith(command, {ToValue(values)...});
    }
    /// How many rows the last command changed.
    int NumChanged() const;

    /// `LATER` does not wait for the disk: a crash may take back what nobody was told, until the next one that waits.
    enum class Kept { NOW, LATER };
    /// Everything from its making to `Commit`, or nothing.
    class Transaction {
    public:
        explicit Transaction(Store& store, Kept kept = Kept::NOW);
        ~Transaction();
        Transaction(const Transaction&) = delete;
        Transaction& operator=(const Transaction&) = delete;
        void Commit();

    private:
        Store& store;
        bool isOpen = true;
    };

private:
    static Value ToValue(std::monostate) { return {}; }
    static Value ToValue(std::int64_t number) { return number; }
    static Value ToValue(const std::string& text) { return text; }

    enum class Opening { DONE, DAMAGED, IMPOSSIBLE };

    std::vector<Row> RunWith(const char* command, const std::vector<Value>& values);
    bool OpenFile(const std::filesystem::path& file);
    bool OpenCopy(const std::filesystem::path& file);
    Opening Open(const std::string& file);
    Opening PrepareOrClose(const std::string& file);
    void Prepare();
    void Close();
    [[noreturn]] void Fail(const char* command) const;

    LoggerBase& logger;
    sqlite3* database = nullptr;
    std::map<const char*, sqlite3_stmt*> statements;
    bool isKept = false;
    bool wasDamaged = false;
    std::string problem;
};

}  // namespace zandrel
