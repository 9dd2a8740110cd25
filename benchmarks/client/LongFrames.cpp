/*
 * Finds out what the longest frames of a thread spend their processor time on. A second thread
 * keeps sending SIGPROF to the one that made the object, and the handler, TakeSample, notes the
 * call stack and the time worked since the last sample. Begin and End enclose a frame on that same
 * thread; End keeps the longest frames with their samples, and Print looks up the names of the
 * calls afterwards. The handler finds the object through the static pointer running, so just one
 * can be at work at a time.
 */
#include "LongFrames.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <csignal>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <dlfcn.h>
#include <execinfo.h>
#include <iomanip>
#include <map>
#include <ostream>
#include <pthread.h>
#include <set>
#include <sstream>
#include <string_view>
#include <unistd.h>
#include <utility>

namespace zandrel {
namespace {

// At one sample in half a millisecond this lasts for about two seconds of work; what comes later
// in a frame is not sampled.
constexpr std::size_t MOST_SAMPLES = 4000;  // of one frame
constexpr auto BETWEEN_SAMPLES = std::chrono::microseconds(500);

/// Where a function is called from belongs to the call, not to what follows it.
const char* CallBefore(void* returnAddress) {
    // If a call is the last instruction of a function, the address after it may already belong to
    // the next function. One byte before it is still within the call.
    return static_cast<const char*>(returnAddress) - 1;
}

// Makes "Fill" of "zandrel::(anonymous namespace)::Fill(zandrel::TestOffice&)". The unnamed
// namespace has to go before the cut, which would otherwise end the name at its bracket.
std::string WithoutArguments(std::string name) {
    constexpr std::string_view OWN = "zandrel::";
    for (std::size_t place = name.find(OWN); place != std::string::npos; place = name.find(OWN))
        name.erase(place, OWN.size());
    constexpr std::string_view UNNAMED = "(anonymous namespace)::";
    for (std::size_t place = name.find(UNNAMED); place != std::string::npos; place = name.find(UNNAMED))
        name.erase(place, UNNAMED.size());
    return name.substr(0, name.find('('));
}

/// A program's own functions are known to the table that the linker has left in it. A tool of the compiler's reads it,
/// which takes so long that all are asked for together.
std::vector<std::string> NamesOfOwnFunctions(const std::vector<std::ptrdiff_t>& places) {
    std::ostringstream command;
    // The process is named by its number, since /proc/self would be that of the tool. std::hex
    // comes after the number, which has to stay decimal.
    command << "addr2line -Cfe /proc/" << getpid() << "/exe" << std::hex;
    for (const std::ptrdiff_t place : places)
        command << " 0x" << place;
    std::vector<std::string> names;
    FILE* answer = popen(command.str().c_str(), "r");
    if (!answer) return names;
    std::array<char, 10000> line{};
    // With -f the tool answers each address with two lines, the function and then its place in the
    // source, so every second one is dropped.
    for (bool isName = true; std::fgets(line.data(), static_cast<int>(line.size()), answer); isName = !isName) {
        if (isName) names.push_back(WithoutArguments(std::string(line.data(), std::strcspn(line.data(), "\n"))));
    }
    pclose(answer);
    return names;
}

// Calls in shared libraries are named by dladdr, or by the library's file if it knows no symbol.
// Those in the program itself are gathered and asked for in batches.
LongFrames::Names NamesOf(const std::set<const char*>& calls) {
    constexpr std::size_t MOST_AT_ONCE = 5000;  // as many as a command may have
    LongFrames::Names names;
    std::vector<std::ptrdiff_t> places;
    // Points into the map, whose elements stay where they are while others are added, until the
    // batch is answered.
    std::vector<std::string*> wanted;
    const auto ask = [&] {
        const std::vector<std::string> found = NamesOfOwnFunctions(std::exchange(places, {}));
        // Names come in the order of the places. If the tool is missing or answers too little, the
        // rest become "?".
        for (std::size_t number = 0; number < wanted.size(); ++number)
            *wanted[number] = number < found.size() ? found[number] : "?";
        wanted.clear();
    };
    for (const char* call : calls) {
        Dl_info place{};
        std::string& name = names[call] = "code made at run time";
        if (dladdr(call, &place) == 0) continue;
        name = place.dli_fname;
        if (name.find(".so") != std::string::npos) {
            name = place.dli_sname ? place.dli_sname : name.substr(name.rfind('/') + 1);
            continue;
        }
        // The tool counts from the beginning of the file, so the address at which the program was
        // loaded is subtracted: 0x5123 in a program loaded at 0x5000 becomes 0x123.
        places.push_back(call - static_cast<const char*>(place.dli_fbase));
        wanted.push_back(&name);
        if (places.size() == MOST_AT_ONCE) ask();
    }
    if (!places.empty()) ask();
    return names;
}

}  // namespace

LongFrames* LongFrames::running = nullptr;

// The pointer and the handler have to be set before the thread starts: the handler uses the
// pointer unchecked, and without a handler SIGPROF would end the program.
LongFrames::LongFrames(std::size_t numWanted) : numKept(numWanted), samples(MOST_SAMPLES) {
    void* warmUp = nullptr;
    backtrace(&warmUp, 1);  // the first call loads a library, which no signal may
    running = this;
    struct sigaction action {};
    action.sa_handler = TakeSample;
    action.sa_flags = SA_RESTART;
    sigaction(SIGPROF, &action, nullptr);
    // pthread_self is evaluated here, in the thread that makes the object, and not in the new one.
    interrupter = std::jthread([watched = pthread_self()](const std::stop_token& end) {
        while (!end.stop_requested()) {
            pthread_kill(watched, SIGPROF);
            std::this_thread::sleep_for(BETWEEN_SAMPLES);
        }
    });
}

// First the sender ends, so that no new signal comes. The signal is then ignored rather than given
// back its default action, which would end the program, and the pointer is cleared last.
LongFrames::~LongFrames() {
    interrupter.request_stop();
    interrupter.join();
    std::signal(SIGPROF, SIG_IGN);
    running = nullptr;
}

double LongFrames::OwnMilliseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

void LongFrames::TakeSample(int /*signal*/) {
    constexpr double WORTH_A_LOOK = 0.2;  // otherwise the thread waits, for what is drawn by others
    LongFrames& frames = *running;
    const std::size_t number = frames.numSamples;
    const double now = OwnMilliseconds();
    const double worked = now - frames.lastSample;
    // A sample that is passed over leaves lastSample as it is, so its work goes to the next one:
    // after twice 0.15 ms, the second signal records 0.3 ms.
    if (worked < WORTH_A_LOOK || number == frames.samples.size()) return;
    Sample& sample = frames.samples[number];
    sample.milliseconds = worked;
    // Without this function and the one that has called it for the signal.
    constexpr int OWN = 2;
    // Lies on the stack, and the samples were allocated by the constructor, because a signal may
    // interrupt an allocation and must not begin another.
    std::array<void*, DEEPEST + OWN> calls{};
    const int depth = std::max(OWN, backtrace(calls.data(), static_cast<int>(calls.size())));
    sample.depth = static_cast<std::size_t>(depth - OWN);
    std::copy(calls.begin() + OWN, calls.end(), sample.callers.begin());
    frames.numSamples = number + 1;
    frames.lastSample = OwnMilliseconds();
    // What the handler itself takes is summed up, for End to subtract, and lastSample is set after
    // it, so the next sample does not contain it either.
    frames.spentOnSamples = frames.spentOnSamples + frames.lastSample - now;
}

void LongFrames::Begin() {
    start = lastSample = OwnMilliseconds();
    numSamples = 0;
    spentOnSamples = 0;
}

double LongFrames::End(const std::string& moment) {
    const double passed = OwnMilliseconds() - start - spentOnSamples;
    // The frames are sorted with the longest first, so the last one is what a new frame has to
    // exceed once the list is full.
    if (kept.size() == numKept && passed <= kept.back().milliseconds) return passed;
    const auto end = samples.begin() + static_cast<std::ptrdiff_t>(numSamples.load());
    const auto place = std::ranges::find_if(kept, [&](const Frame& frame) { return frame.milliseconds < passed; });
    // The samples are copied, as the next frame overwrites the array from its beginning.
    kept.insert(place, {passed, moment, {samples.begin(), end}});
    if (kept.size() > numKept) kept.pop_back();
    return passed;
}

// Gathers the calls of all frames before asking for names, so that each is looked up once. The
// stream keeps the fixed format with one decimal afterwards.
void LongFrames::Print(std::ostream& out) const {
    std::set<const char*> calls;
    for (const Frame& frame : kept) {
        for (const Sample& sample : frame.samples) {
            for (std::size_t depth = 0; depth < sample.depth; ++depth)
                calls.insert(CallBefore(sample.callers[depth]));
        }
    }
    const Names names = NamesOf(calls);
    out << std::fixed << std::setprecision(1);
    for (const Frame& frame : kept) {
        out << std::setw(6) << frame.milliseconds << " ms " << frame.moment << ": ";
        PrintCauses(out, frame, names);
        out << "\n";
    }
}

/// From the outermost call inwards, as long as one of them takes most of what the frame took.
void LongFrames::PrintCauses(std::ostream& out, const Frame& frame, const Names& names) {
    constexpr double LARGE_PART = 0.3;
    constexpr double SAME = 0.07;
    std::vector<const Sample*> inside;
    for (const Sample& sample : frame.samples)
        inside.push_back(&sample);
    double partBefore = 1;
    std::string last;
    // Level 1 is the outermost call, which stands last in the callers. Stacks that end before a
    // level drop out, which lowers its part.
    for (std::size_t level = 1;; ++level) {
        std::map<std::string, std::pair<double, std::vector<const Sample*>>> calls;
        for (const Sample* sample : inside) {
            if (level > sample->depth) continue;
            auto& [time, samples] = calls[names.at(CallBefore(sample->callers[sample->depth - level]))];
            time += sample->milliseconds;
            samples.push_back(sample);
        }
        const auto longest = std::ranges::max_element(
            calls, [](const auto& one, const auto& other) { return one.second.first < other.second.first; });
        const double part = longest == calls.end() ? 0 : longest->second.first / frame.milliseconds;
        // Calls with nearly the same part make a chain, of which the innermost is printed with the
        // part at its beginning. If A, B, C, D and E take 100, 98, 95, 60 and 20 %, the line reads
        // "> C 100 % > D 60 %".
        if (part < partBefore - SAME || part < LARGE_PART) {
            if (!last.empty()) out << " > " << last << " " << std::lround(partBefore * 100) << " %";
            partBefore = part;
        }
        // Also ends the loop when no stack goes deeper, since the part is 0 then, before longest
        // is used.
        if (part < LARGE_PART) return;
        last = longest->first;
        inside = longest->second.second;
    }
}

}  // namespace zandrel
