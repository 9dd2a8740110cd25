#pragma once

#include <functional>
#include <string>

#include "accounts/DataWrapper.h"

namespace zandrel {

/// Called once for each question to the backend: "success", "ERROR" or another word, and what came with it. An error
/// has a "message" for the player and may have a "code".
using FirebaseManagerFunctionCallback = std::function<void(const std::string& result, const DataWrapper& data)>;

inline constexpr const char* RESULT_KEY = "result";
inline constexpr const char* RESULT_SUCCESS = "success";
inline constexpr const char* RESULT_ERROR = "ERROR";

/// What an error that was found here tells.
inline DataWrapper ErrorMessage(const std::string& message) {
    return DataWrapper(DataWrapper::Json{{"message", message}});
}

}  // namespace zandrel
