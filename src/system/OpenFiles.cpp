#include "system/OpenFiles.h"

#include <algorithm>
#include <sys/resource.h>

namespace zandrel {

void AllowManyOpenFiles() {
    constexpr rlim_t ENOUGH = 16'384;  // some libraries set memory aside for as many as there may be
    rlimit files{};
    if (getrlimit(RLIMIT_NOFILE, &files) != 0) return;
    files.rlim_cur = std::max(files.rlim_cur, std::min(files.rlim_max, ENOUGH));
    setrlimit(RLIMIT_NOFILE, &files);
}

}  // namespace zandrel
