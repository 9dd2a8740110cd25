#pragma once

namespace zandrel {

/// The system lets a process have few files open at first, and each connection is one. Call it before a server is made.
void AllowManyOpenFiles();

}  // namespace zandrel
