#pragma once

#include <optional>
#include <stdlib.h>
#include <string>

namespace zandrel {

/// Sets a variable of the environment for one test.
class Environment {
public:
    Environment(const char* variable, const std::string& value) : name(variable) {
        if (const char* old = getenv(variable)) before = old;
        setenv(variable, value.c_str(), 1);
    }
    ~Environment() { before ? setenv(name, before->c_str(), 1) : unsetenv(name); }

private:
    const char* name;
    std::optional<std::string> before;
};

}  // namespace zandrel
