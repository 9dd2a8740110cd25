/*
 * Writes the current calls as text, one per line with the innermost first. Each address is
 * described as well as the loader's tables allow: by function and file, by file and offset, or as
 * a bare number.
 */
#include "engine/platform/StackTrace.h"

#include <array>
#include <cstdlib>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <filesystem>
#include <fmt/format.h>
#include <memory>

namespace zandrel {
namespace {

std::string PlainName(const char* symbol) {
    int status = 0;
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(symbol, nullptr, nullptr, &status),
                                                           &std::free);
    // Names that are not C++ ones, such as main, cannot be demangled and stay as they are.
    return name ? name.get() : symbol;
}

std::string Describe(void* address) {
    Dl_info info{};
    if (dladdr(address, &info) == 0 || !info.dli_fname) return fmt::format("{}", address);
    const std::string file = std::filesystem::path(info.dli_fname).filename();
    if (info.dli_sname) return PlainName(info.dli_sname) + " in " + file;
    // The distance from where the file was loaded stays the same between runs, unlike the address.
    return fmt::format("{}+{:#x}", file, static_cast<char*>(address) - static_cast<char*>(info.dli_fbase));
}

}  // namespace

// Its own frame must exist, as the loop leaves it out with the added 1: skipping 1 starts at index
// 2, the caller's caller.
[[gnu::noinline]] std::string StackTrace(int skipped) {
    std::array<void*, 64> calls{};
    const int count = backtrace(calls.data(), static_cast<int>(calls.size()));
    std::string text;
    for (int call = skipped + 1; call < count; ++call)
        text += Describe(calls[static_cast<std::size_t>(call)]) + '\n';
    return text;
}

}  // namespace zandrel
