#pragma once

#include <memory>
#include <string>

#include "backend/Request.h"
#include "backend/live/EventStream.h"

namespace zandrel {

class Office;

/// `/database/<operation>`
Reply AnswerDatabase(Office& office, const Request& request, const std::string& operation);

/// GET `/database/events` for this client. Throws for who is not signed in.
std::shared_ptr<EventStream> OpenEventStream(Office& office, const Request& request, const std::string& client);

// What clients are told of a path.
bool MaySee(Office& office, const std::string& uid, const std::string& path);
Json ReadToTell(const Office& office, const std::string& path);

}  // namespace zandrel
