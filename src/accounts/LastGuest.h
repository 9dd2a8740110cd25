#pragma once

namespace zandrel {

/// The setting that tells whose guest account was used last.
inline constexpr const char* LAST_GUEST = "AnonymousUserIDStore";

}  // namespace zandrel
