#pragma once

#include <google/protobuf/descriptor.h>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "core/CommandLine.h"
#include "core/Names.h"
#include "core/Text.h"
#include "schema/Names.h"

namespace zandrel {

/// What a command of the console is given, as it is typed.
struct CommandArgument {
    std::string name;
    std::string kind;
    /// All that it takes; empty where anything of its kind will do.
    std::vector<std::string> choices;

    /// The one that was typed, in whatever case. Throws `Misuse`.
    std::size_t Choose(std::string_view typed) const;
    [[noreturn]] void Refuse(std::string_view typed) const;
};

// How a type of C++ is written in the console.

template <class T>
CommandArgument DescribeArgument(std::string name) {
    CommandArgument argument{std::move(name), "string", {}};
    if constexpr (std::is_same_v<T, bool>) {
        argument.kind = "bool";
        argument.choices = {"false", "true"};
    } else if constexpr (SchemaEnum<T>) {
        const auto& names = *google::protobuf::GetEnumDescriptor<T>();
        argument.kind = names.name();
        for (int place = 0; place < names.value_count(); ++place)
            argument.choices.push_back(names.value(place)->name());
    } else if constexpr (std::is_enum_v<T>) {
        argument.kind = CLASS_NAME<T>;
        for (const std::string_view each : names::TABLE<T>) {
            if (!each.empty()) argument.choices.emplace_back(each);
        }
    } else if constexpr (std::is_arithmetic_v<T>) {
        argument.kind = std::is_floating_point_v<T> ? "float" : "int";
    }
    return argument;
}

/// Throws `Misuse` for what is no such value.
template <class T>
T ReadArgument(const CommandArgument& argument, const std::string& typed) {
    if constexpr (std::is_same_v<T, std::string>) {
        return typed;
    } else if constexpr (std::is_same_v<T, bool>) {
        return argument.Choose(typed) == 1;
    } else if constexpr (SchemaEnum<T>) {
        const std::size_t place = argument.Choose(typed);
        return static_cast<T>(google::protobuf::GetEnumDescriptor<T>()->value(static_cast<int>(place))->number());
    } else if constexpr (std::is_enum_v<T>) {
        return *FromName<T>(argument.choices[argument.Choose(typed)]);
    } else {
        const auto number = ParseNumber<T>(typed);
        if (!number) argument.Refuse(typed);
        return *number;
    }
}

}  // namespace zandrel
