/*
 * Lets callers answer a sign-in request without knowing the single operations.
 */
#pragma once

#include <string>

#include "backend/Request.h"

namespace zandrel {

class Office;

/// `/auth/<operation>`
Reply AnswerSignIn(Office& office, const Request& request, const std::string& operation);

}  // namespace zandrel
