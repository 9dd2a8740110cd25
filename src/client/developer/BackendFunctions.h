#pragma once

#include <functional>
#include <string>
#include <vector>

#include "accounts/DataWrapper.h"

namespace zandrel {

struct FirebaseUserInfo;

/// What `TestAppManager` can ask the backend for.
struct BackendFunction {
    using Json = DataWrapper::Json;

    /// What a payload is made of.
    struct Caller {
        const FirebaseUserInfo& user;
        std::string other;  // the free argument
        // From the environment of the program; empty where it has none. The backend decides what they are worth.
        std::string adminPassword;
        std::string grantPassword;
    };

    /// Ends in "*" when it takes the free argument.
    const char* label;
    const char* name;
    std::function<Json(const Caller&)> payload;  // none: there is none
    /// The payload is posted as it stands.
    bool isRaw = false;
};

/// In the order of their buttons.
const std::vector<BackendFunction>& AllBackendFunctions();

}  // namespace zandrel
