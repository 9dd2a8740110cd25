/*
 * Turns the resident page count from /proc into kilobytes: 3 pages of 4096 bytes give 12.
 */
#include "system/MemoryUse.h"

#include <fstream>
#include <unistd.h>

namespace zandrel {

long ResidentKilobytes() {
    long total = 0;
    long resident = 0;
    std::ifstream("/proc/self/statm") >> total >> resident;  // in pages
    return resident * sysconf(_SC_PAGESIZE) / 1024;
}

}  // namespace zandrel
