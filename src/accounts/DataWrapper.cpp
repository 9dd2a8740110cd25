/*
 * Keeps a JSON object as a tree of its own and reads its fields with forgiving conversions.
 * FromJson copies the input into Values and Objects, ToJson builds JSON from them again, and the
 * getters look a field up by Find, or by Ask when a missing one deserves a warning. Numbers of
 * most kinds pass through ToNumber. Objects are held by shared pointers, so a wrapper for a child
 * works on the same data as its parent, and a change through one is seen through the other. The
 * logger is handed down to children and may be null.
 */
#include "accounts/DataWrapper.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <type_traits>
#include <utility>
#include <variant>

#include "core/LoggerBase.h"
#include "core/Text.h"

namespace zandrel {

struct DataWrapper::Value {
    using List = std::vector<Value>;
    // No value at all, std::monostate, stands for JSON null. Objects and lists sit behind pointers
    // because they contain Values themselves, and a type cannot hold itself directly.
    std::variant<std::monostate, bool, std::int64_t, double, std::string, std::shared_ptr<Object>,
                 std::shared_ptr<List>>
        content;

    template <class T>
    const T* As() const {
        return std::get_if<T>(&content);
    }
    // The pointer is borrowed from this Value and must not be used after the Value is replaced or
    // removed.
    const List* AsList() const {
        const auto* list = As<std::shared_ptr<List>>();
        return list ? list->get() : nullptr;
    }
    std::shared_ptr<Object> AsObject() const {
        const auto* object = As<std::shared_ptr<Object>>();
        return object ? *object : nullptr;
    }
    bool IsNull() const { return As<std::monostate>() != nullptr; }
};

struct DataWrapper::Object {
    // Members stay in the order in which they were added. Adding or removing one can move the
    // others, so pointers and iterators from an earlier Find are no longer valid then.
    std::vector<std::pair<std::string, Value>> members;

    auto Find(const std::string& key) {
        return std::find_if(members.begin(), members.end(), [&](const auto& member) { return member.first == key; });
    }
};

DataWrapper::Value DataWrapper::FromJson(const Json& json) {
    if (json.is_boolean()) return {json.get<bool>()};
    // Has to come before the test for integers, which is also true for unsigned ones.
    // 9223372036854775808 is one too large for std::int64_t, so it is kept as a double and loses
    // precision rather than its sign.
    if (json.is_number_unsigned() && json.get<std::uint64_t>() > static_cast<std::uint64_t>(INT64_MAX)) {
        return {json.get<double>()};
    }
    if (json.is_number_integer()) return {json.get<std::int64_t>()};
    if (json.is_number()) return {json.get<double>()};
    if (json.is_string()) return {json.get<std::string>()};
    if (json.is_array()) {
        auto list = std::make_shared<Value::List>();
        for (const Json& element : json)
            list->push_back(FromJson(element));
        return {std::move(list)};
    }
    if (json.is_object()) {
        auto object = std::make_shared<Object>();
        for (const auto& [key, member] : json.items())
            object->members.emplace_back(key, FromJson(member));
        return {std::move(object)};
    }
    return {};
}

DataWrapper::Json DataWrapper::ToJson(const Value& value) {
    if (const Value::List* list = value.AsList()) {
        Json json = Json::array();
        for (const Value& element : *list)
            json.push_back(ToJson(element));
        return json;
    }
    if (const auto object = value.AsObject()) return ToJson(*object);
    if (const auto* text = value.As<std::string>()) return *text;
    if (const auto* flag = value.As<bool>()) return *flag;
    if (const auto* whole = value.As<std::int64_t>()) return *whole;
    if (const auto* number = value.As<double>()) return *number;
    return nullptr;
}

DataWrapper::Json DataWrapper::ToJson(const Object& object) {
    // Nothing checks for double names here, so they must be unique already; Set keeps them so by
    // looking first.
    Json::object_t members;  // by its own way to add one, it would look through all of them each time
    for (const auto& [key, member] : object.members)
        members.emplace_back(key, ToJson(member));
    return members;
}

DataWrapper::DataWrapper() : DataWrapper(std::make_shared<Object>(), nullptr) {}

// Anything but an object, a list or null for example, gives an empty object, so the methods can
// use `data` without checking it.
DataWrapper::DataWrapper(const Json& json, LoggerBase* warnings)
    : DataWrapper(json.is_object() ? FromJson(json).AsObject() : std::make_shared<Object>(), warnings) {}

DataWrapper::DataWrapper(std::shared_ptr<Object> part, LoggerBase* warnings)
    : data(std::move(part)), logger(warnings) {}

DataWrapper::Json DataWrapper::BaseData() const {
    return ToJson(*data);
}

std::string DataWrapper::AsJSONString() const {
    // Bytes that are not valid UTF-8 are replaced; by default, dump would throw on them.
    return BaseData().dump(-1, ' ', false, Json::error_handler_t::replace);
}

std::vector<std::string> DataWrapper::GetKeys() const {
    std::vector<std::string> keys;
    for (const auto& member : data->members)
        keys.push_back(member.first);
    return keys;
}

const DataWrapper::Value* DataWrapper::Find(const std::string& key) const {
    const auto member = data->Find(key);
    return member == data->members.end() ? nullptr : &member->second;
}

// A field that is there but null is not missing, so it brings no warning.
const DataWrapper::Value* DataWrapper::Ask(const std::string& name, const char* operation) const {
    const Value* value = Find(name);
    if (!value && logger) logger->Warn("DataWrapper {0} missing field named: {1}", operation, name);
    return value;
}

bool DataWrapper::IsNull(const std::string& key) const {
    const Value* value = Find(key);
    return value && value->IsNull();
}

void DataWrapper::RemoveKey(const std::string& key) {
    const auto member = data->Find(key);
    if (member != data->members.end()) data->members.erase(member);
}

void DataWrapper::Set(const std::string& key, const Json& value) {
    const auto member = data->Find(key);
    if (member == data->members.end()) {
        data->members.emplace_back(key, FromJson(value));
    } else {
        // The member keeps its place in the order. A child wrapper taken from the old value still
        // holds the old object and is cut off from this one.
        member->second = FromJson(value);
    }
}

std::optional<DataWrapper> DataWrapper::GetChildData(const std::string& name) const {
    const Value* value = Ask(name, "GetChildData");
    if (!value || value->IsNull()) return std::nullopt;
    auto object = value->AsObject();
    // A field of another type, such as a number, gives an empty wrapper. That one is new, so
    // changes to it do not reach the parent.
    return DataWrapper(object ? std::move(object) : std::make_shared<Object>(), logger);
}

std::vector<DataWrapper> DataWrapper::GetChildDataList(const std::string& name) const {
    const Value* value = Ask(name, "GetChildDataList");
    std::vector<DataWrapper> parts;
    if (!value || value->IsNull()) return parts;
    const Value::List* list = value->AsList();
    if (!list && logger) logger->Warn("DataWrapper GetChildDataList null child data list named {0}", name);
    if (!list) return parts;
    for (const Value& element : *list) {
        // An element that is not an object becomes an empty wrapper and is not skipped, so
        // positions match those in the list.
        auto object = element.AsObject();
        parts.push_back(DataWrapper(object ? std::move(object) : std::make_shared<Object>(), logger));
    }
    return parts;
}

// Null counts as 0 and a flag as 1 or 0. No value comes back for lists, objects, text that is no
// whole number and doubles out of range.
std::optional<std::int64_t> DataWrapper::ToNumber(const Value& value) {
    if (value.IsNull()) return 0;
    if (const auto* flag = value.As<bool>()) return *flag ? 1 : 0;
    if (const auto* whole = value.As<std::int64_t>()) return *whole;
    if (const auto* number = value.As<double>()) {
        constexpr double LIMIT = 9223372036854775808.0;  // 2^63
        const double rounded = std::nearbyint(*number);  // halves to even
        // The upper bound is exclusive, as 2^63 itself no longer fits and the largest std::int64_t
        // has no exact double. NaN fails both comparisons, so it does not reach the cast either.
        if (rounded >= -LIMIT && rounded < LIMIT) return static_cast<std::int64_t>(rounded);
        return std::nullopt;
    }
    if (const auto* text = value.As<std::string>()) {
        std::string_view digits = Trim(*text);
        if (digits.starts_with('+')) digits.remove_prefix(1);
        return ParseNumber<std::int64_t>(digits);
    }
    return std::nullopt;
}

std::int64_t DataWrapper::ConvertNumber(const std::string& name, const Value& value, std::int64_t otherwise) const {
    if (const auto number = ToNumber(value)) return *number;
    if (logger) logger->Error("DataWrapper GetNumber can't convert field named: {0}", name);
    return otherwise;
}

std::int64_t DataWrapper::GetNumber(const std::string& name) const {
    const Value* value = Ask(name, "GetNumber");
    return value ? ConvertNumber(name, *value, 0) : 0;
}

// The default is for a missing field or one that cannot be converted. A null field gives 0,
// because ToNumber takes it for a number.
std::int64_t DataWrapper::GetNumberOrDefault(const std::string& name, std::int64_t missing) const {
    const Value* value = Find(name);
    return value ? ConvertNumber(name, *value, missing) : missing;
}

float DataWrapper::GetFloat(const std::string& name) const {
    const Value* value = Ask(name, "GetFloat");
    if (!value || value->IsNull()) return 0;
    // Taken directly, since ConvertNumber would round it to a whole number: 0.75 would become 1.
    if (const auto* number = value->As<double>()) return static_cast<float>(*number);
    if (const auto* text = value->As<std::string>()) {
        if (const auto number = ParseNumber<float>(Trim(*text))) return *number;
    }
    return static_cast<float>(ConvertNumber(name, *value, 0));
}

bool DataWrapper::GetBoolean(const std::string& name) const {
    const Value* value = Ask(name, "GetBoolean");
    if (!value) return false;
    // Compared without rounding, so 0.4 is true; by ToNumber it would be 0 and false.
    if (const auto* number = value->As<double>()) return *number != 0;
    // Text is true only for the word itself, in upper or lower case and with space around it; "1"
    // is false.
    if (const auto* text = value->As<std::string>()) return FoldCase(Trim(*text)) == "true";
    return ToNumber(*value).value_or(0) != 0;
}

// A missing field gives empty text, while null or another type gives no value; the number 5 is not
// turned into "5".
std::optional<std::string> DataWrapper::GetString(const std::string& name) const {
    return Ask(name, "GetString") ? GetStringOrDefault(name, "") : "";
}

std::optional<std::string> DataWrapper::GetStringOrDefault(const std::string& name, const std::string& missing) const {
    const Value* value = Find(name);
    if (!value) return missing;
    const auto* text = value->As<std::string>();
    return text ? std::optional(*text) : std::nullopt;
}

std::optional<std::vector<std::int64_t>> DataWrapper::GetNumberList(const std::string& name) const {
    const Value* value = Ask(name, "GetNumberList");
    const Value::List* list = value ? value->AsList() : nullptr;
    if (!list) return std::nullopt;
    std::vector<std::int64_t> numbers;
    for (const Value& element : *list) {
        const auto number = ToNumber(element);
        // One element that cannot be converted discards the whole list: [1, "2", null] gives 1, 2,
        // 0, but [1, "x"] gives nothing.
        if (!number) return std::nullopt;
        numbers.push_back(*number);
    }
    return numbers;
}

std::optional<std::vector<std::string>> DataWrapper::GetStringList(const std::string& name) const {
    const Value* value = Ask(name, "GetStringList");
    const Value::List* list = value ? value->AsList() : nullptr;
    if (!list) return std::nullopt;
    std::vector<std::string> texts;
    for (const Value& element : *list) {
        const auto* text = element.As<std::string>();
        // Other types are written as JSON here, unlike in GetString: ["a", null, 5] gives "a", ""
        // and "5".
        texts.push_back(text ? *text : element.IsNull() ? "" : ToJson(element).dump());
    }
    return texts;
}

}  // namespace zandrel
