/*
 * Starts from the seeds of the target, changes them a little and calls the target with each
 * result, up to a number of rounds or a time limit. The number of a round is the seed of its
 * random numbers, so a round can be run again alone and gets the same input. The options decide
 * whether the seeds are written to files, one round is run or all of them are.
 */
#include <array>
#include <chrono>
#include <exception>
#include <filesystem>
#include <string>

#include "FuzzTarget.h"
#include "core/CommandLine.h"
#include "core/Files.h"
#include "core/Random.h"

// Runs a fuzz target without libFuzzer.

namespace zandrel {
namespace {

constexpr int ROUNDS = 100'000;
constexpr std::chrono::seconds TIME_LIMIT(10);

void Change(FuzzInput& input, const std::vector<FuzzInput>& seeds, Random& random) {
    static constexpr std::array<std::uint8_t, 5> SPECIAL = {0x00, 0x01, 0x7F, 0x80, 0xFF};
    const int size = static_cast<int>(input.size());
    // Upper bounds are exclusive: with 4 bytes and place 1, end is 1 to 4, so erasing takes 0 to 3
    // bytes. The checks of size below keep an empty input from being indexed.
    const int place = random.Int(0, size);
    const int end = random.Int(place, size + 1);
    switch (random.Int(0, 6)) {
        case 0:
            if (size > 0) input[place] ^= static_cast<std::uint8_t>(1 << random.Int(0, 8));
            break;
        case 1:
            if (size > 0) input[place] = random.Pick(SPECIAL);
            break;
        case 2:
            input.insert(input.begin() + place, random.Pick(SPECIAL));
            break;
        case 3:
            input.erase(input.begin() + place, input.begin() + end);
            break;
        case 4:
            input.resize(static_cast<std::size_t>(place));
            break;
        default: {
            // Puts the beginning of a seed, perhaps nothing and perhaps all of it, in at the
            // chosen place, so that parts of two messages can meet.
            const FuzzInput& other = random.Pick(seeds);
            const int length = random.Int(0, static_cast<int>(other.size()) + 1);
            input.insert(input.begin() + place, other.begin(), other.begin() + length);
        }
    }
}

void RunRound(int round, const std::vector<FuzzInput>& seeds) {
    Random random(static_cast<std::uint64_t>(round));
    FuzzInput input = random.Pick(seeds);
    // There are 0 to 5 changes, so some seeds go in untouched.
    for (int changes = random.Int(0, 6); changes > 0; --changes)
        Change(input, seeds, random);
    try {
        // A copy of the exact size, so that a sanitizer sees the first byte beyond it.
        LLVMFuzzerTestOneInput(FuzzInput(input).data(), input.size());
    } catch (const std::exception& error) {
        // The number goes into the message, so that it can be given to --round.
        throw std::runtime_error("round " + std::to_string(round) + ": " + error.what());
    }
}

void RunAll(const std::vector<FuzzInput>& seeds, bool trace) {
    const auto start = std::chrono::steady_clock::now();
    int round = 0;
    for (; round < ROUNDS && std::chrono::steady_clock::now() - start < TIME_LIMIT; ++round) {
        // Printed before the round runs, because a crash would leave no chance to do it
        // afterwards.
        if (trace) Print(std::to_string(round) + "\n");
        RunRound(round, seeds);
    }
    Print(std::to_string(round) + " inputs\n");
}

void WriteSeeds(const std::vector<FuzzInput>& seeds, const std::filesystem::path& folder) {
    for (std::size_t i = 0; i < seeds.size(); ++i) {
        const std::string_view bytes(reinterpret_cast<const char*>(seeds[i].data()), seeds[i].size());
        WriteFile(folder / ("seed" + std::to_string(i)), bytes);
    }
}

}  // namespace
}  // namespace zandrel

int main(int count, char** words) {
    bool trace = false;
    // -1 lies outside the range that the option allows and means that no round was asked for.
    int round = -1;
    std::string folder;
    zandrel::CommandLine line(
        std::filesystem::path(words[0]).filename().string(),
        "Feeds a reader with real messages that were changed a little, the same ones in every run.");
    line.Flag("--trace", trace, "prints each round; after a crash the last one is to blame");
    line.Number("--round", round, 0, zandrel::ROUNDS - 1, "runs this round alone, for the debugger");
    line.Text("--write-seeds", "FOLDER", folder, "writes one file for each unchanged message, for libFuzzer");
    return line.Run(count, words, [&] {
        const std::vector<zandrel::FuzzInput> seeds = zandrel::MakeSeeds();
        // Writing the seeds goes before a single round if both are asked for.
        if (!folder.empty()) {
            zandrel::WriteSeeds(seeds, folder);
        } else if (round >= 0) {
            zandrel::RunRound(round, seeds);
        } else {
            zandrel::RunAll(seeds, trace);
        }
    });
}
