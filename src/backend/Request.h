#pragma once

#include <cstddef>
#include <cstdint>
#include <nlohmann/json.hpp>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

namespace zandrel {

using Json = nlohmann::json;

/// What somebody asks of the backend, whichever way it came.
struct Request {
    std::string path;  // below the base address, without the query
    std::string body;
    std::string idToken;
    std::string sender;  // the address of the asker
    std::string host;    // the name by which the backend was reached
    bool isLocal = true;
};

struct Reply {
    int status = 200;
    std::string body;
};

/// A request that is not done. What it had changed so far is taken back.
class RequestError : public std::runtime_error {
public:
    RequestError(int httpStatus, const std::string& message, int errorCode = 0)
        : std::runtime_error(message), status(httpStatus), code(errorCode) {}

    Reply ToReply() const;

    const int status;
    const int code;  // of a sign-in; 0 elsewhere
};

/// A game function that says no: its caller is told by a text such as "Backend/NotFound".
class Refusal : public std::runtime_error {
public:
    explicit Refusal(std::string_view reason) : std::runtime_error("Backend/" + std::string(reason)) {}
};

/// An object from outside. Throws a `RequestError` for everything else, for one nested too deeply and for one of too
/// many values; its texts are valid UTF-8.
Json ParseRequest(std::string_view text);

// --- The members of a request, by name. A missing or unfitting one is malformed. -----------------------------------

bool Has(const Json& request, const char* name);  // false for null, too
std::string TextOf(const Json& request, const char* name, std::size_t mostBytes = 256);
/// Empty where it is missing.
std::string OptionalText(const Json& request, const char* name, std::size_t mostBytes = 256);
std::int64_t NumberOf(const Json& request, const char* name, std::int64_t lowest, std::int64_t highest);
bool FlagOf(const Json& request, const char* name);
/// An object, or one written as JSON text.
Json ObjectOf(const Json& request, const char* name);
Json ListOf(const Json& request, const char* name, std::size_t mostEntries);

}  // namespace zandrel
