#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <unordered_map>
#include <variant>

struct sqlite3;
struct sqlite3_stmt;

namespace zandrel {

class LoggerBase;

/// Whole numbers, decimals and texts by key, kept across runs. Every change is written at once and as a whole, so that
/// a process killed in the middle leaves the value before or after it. Reading costs a look into memory.
class Settings {
public:
    /// Kept in memory only.
    explicit Settings(LoggerBase& log);
    /// Kept in this file, which is made when it is missing. A file that cannot be read is set aside and begun anew;
    /// where nothing can be written, the settings last for this run and the log says so.
    Settings(LoggerBase& log, const std::filesystem::path& file);
    ~Settings();
    Settings(const Settings&) = delete;
    Settings& operator=(const Settings&) = delete;

    // The reader's own default comes back when the key is missing or holds a value of another type.
    std::int32_t GetInt(const std::string& key, std::int32_t missing = 0) const;
    float GetFloat(const std::string& key, float missing = 0) const;
    std::string GetText(const std::string& key, const std::string& missing = {}) const;
    bool Has(const std::string& key) const { return values.contains(key); }

    void SetInt(const std::string& key, std::int32_t value) { Set(key, value); }
    void SetFloat(const std::string& key, float value) { Set(key, value); }
    void SetText(const std::string& key, std::string value) { Set(key, std::move(value)); }
    void Remove(const std::string& key);
    void RemoveAll();

    /// Forces what was written down to the disk, so that it also survives a loss of power.
    void Save();

private:
    using Value = std::variant<std::int32_t, float, std::string>;

    bool Open(const std::filesystem::path& file);
    bool Load();
    void Close();
    void Set(const std::string& key, Value value);
    bool Execute(const char* command);
    void Finish(sqlite3_stmt* statement);

    LoggerBase& logger;
    std::unordered_map<std::string, Value> values;
    sqlite3* database = nullptr;
    sqlite3_stmt* writing = nullptr;
    sqlite3_stmt* removing = nullptr;
};

}  // namespace zandrel
