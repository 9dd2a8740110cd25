#pragma once

namespace zandrel {

/// What this process has in memory right now. Built with the sanitizer, it includes much that was freed long ago.
long ResidentKilobytes();

}  // namespace zandrel
