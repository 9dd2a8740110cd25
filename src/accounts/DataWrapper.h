#pragma once

#include <cstdint>
#include <memory>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <vector>

namespace zandrel {

class LoggerBase;

/// A JSON object of the backend, read leniently: what is missing or of another kind is reported and reads as nothing.
/// Copies and parts share one document, so that all see what one of them changes.
class DataWrapper {
public:
    using Json = nlohmann::ordered_json;

    DataWrapper();
    /// Whatever is no object counts as an empty one. Warnings go to the logger, which outlives the document.
    explicit DataWrapper(const Json& json, LoggerBase* warnings = nullptr);

    Json BaseData() const;
    std::string AsJSONString() const;

    std::vector<std::string> GetKeys() const;
    bool ContainsKey(const std::string& key) const { return Find(key) != nullptr; }
    /// There, and null.
    bool IsNull(const std::string& key) const;
    void RemoveKey(const std::string& key);
    void Set(const std::string& key, const Json& value);

    /// None when it is missing or null; empty when it is no object.
    std::optional<DataWrapper> GetChildData(const std::string& name) const;
    std::vector<DataWrapper> GetChildDataList(const std::string& name) const;

    std::int64_t GetNumber(const std::string& name) const;
    std::int64_t GetNumberOrDefault(const std::string& name, std::int64_t missing) const;
    float GetFloat(const std::string& name) const;
    bool GetBoolean(const std::string& name) const;
    /// None for null and for what is no text; empty when it is missing.
    std::optional<std::string> GetString(const std::string& name) const;
    std::optional<std::string> GetStringOrDefault(const std::string& name, const std::string& missing) const;
    std::optional<std::vector<std::int64_t>> GetNumberList(const std::string& name) const;
    std::optional<std::vector<std::string>> GetStringList(const std::string& name) const;

private:
    struct Value;
    struct Object;

    static Value FromJson(const Json& json);
    static Json ToJson(const Value& value);
    static Json ToJson(const Object& object);
    static std::optional<std::int64_t> ToNumber(const Value& value);

    DataWrapper(std::shared_ptr<Object> part, LoggerBase* warnings);
    const Value* Find(const std::string& key) const;
    /// Reports a member that is missing.
    const Value* Ask(const std::string& name, const char* operation) const;
    std::int64_t ConvertNumber(const std::string& name, const Value& value, std::int64_t otherwise) const;

    std::shared_ptr<Object> data;
    LoggerBase* logger;
};

}  // namespace zandrel
