#pragma once

#include <array>
#include <atomic>
#include <cstddef>
#include <iosfwd>
#include <map>
#include <string>
#include <thread>
#include <vector>

namespace zandrel {

/// The longest frames by their thread's own time, whatever else the machine does, and what they were busy with: twice
/// in each millisecond another thread interrupts this one and notes where it is.
class LongFrames {
public:
    /// Of functions, by an address within them.
    using Names = std::map<const char*, std::string>;

    explicit LongFrames(std::size_t numWanted);
    ~LongFrames();
    LongFrames(const LongFrames&) = delete;
    LongFrames& operator=(const LongFrames&) = delete;

    void Begin();
    /// `moment` says when it was. Returns how many milliseconds it took.
    double End(const std::string& moment);
    void Forget() { kept.clear(); }
    /// The longest first, each with the calls that took most of it.
    void Print(std::ostream& out) const;

    /// Of the calling thread.
    static double OwnMilliseconds();

private:
    static constexpr std::size_t DEEPEST = 64;
    struct Sample {
        double milliseconds = 0;  // since the one before
        std::size_t depth = 0;
        std::array<void*, DEEPEST> callers{};  // the innermost first
    };
    struct Frame {
        double milliseconds = 0;
        std::string moment;
        std::vector<Sample> samples;
    };

    static void TakeSample(int signal);
    static void PrintCauses(std::ostream& out, const Frame& frame, const Names& names);

    static LongFrames* running;
    std::size_t numKept;
    std::vector<Frame> kept;  // the longest first
    std::vector<Sample> samples;
    std::atomic<std::size_t> numSamples = 0;
    double start = 0;
    double lastSample = 0;
    double spentOnSamples = 0;
    std::jthread interrupter;
};

}  // namespace zandrel
