/*
 * Declares the entry point that answers a room function by name.
 */
#pragma once

#include <string>

#include "backend/Request.h"

namespace zandrel {

class Office;

/// `/Function/<name>`
Reply AnswerRoomFunction(Office& office, const Request& request, const std::string& name);

}  // namespace zandrel
