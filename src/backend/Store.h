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

    /// A damaged file is put aside under a new name, and so is one of a newer version; where nothing can be written,
    /// the tables last as long as this does. An empty path asks for that.
    Store(LoggerBase& log, const std::filesystem::path& file);
    ~Store();
    Store(const Store&) = delete;
    Store& operator=(const Store&) = delete;

    /// False when everything will be forgotten.
    bool IsKept() const { return isKept; }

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

    /// Everything from its making to `Commit`, or nothing.
    class Transaction {
    public:
        explicit Transaction(Store& store);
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

    std::vector<Row> RunWith(const char* command, const std::vector<Value>& values);
    bool Open(const std::string& file);
    void Prepare();
    void Close();
    [[noreturn]] void Fail(const char* command) const;

    LoggerBase& logger;
    sqlite3* database = nullptr;
    std::map<const char*, sqlite3_stmt*> statements;
    bool isKept = false;
};

}  // namespace zandrel
