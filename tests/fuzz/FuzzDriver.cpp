#include <algorithm>
#include <array>
#include <chrono>
#include <exception>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <string>

#include "FuzzTarget.h"
#include "core/Random.h"

// Runs a fuzz target without libFuzzer: seeds with a few changes, the same ones in every run.
//
//     fuzz-x                       the short run of the tests
//     fuzz-x --trace               prints each round; after a crash the last one is to blame
//     fuzz-x --round N             this round alone, for the debugger
//     fuzz-x --write-seeds FOLDER  one file for each seed, for libFuzzer

namespace zandrel {
namespace {

constexpr int ROUNDS = 100'000;
constexpr std::chrono::seconds TIME_LIMIT(10);

void Change(FuzzInput& input, const std::vector<FuzzInput>& seeds, Random& random) {
    static constexpr std::array<std::uint8_t, 5> SPECIAL = {0x00, 0x01, 0x7F, 0x80, 0xFF};
    const int size = static_cast<int>(input.size());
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
            const FuzzInput& other = random.Pick(seeds);
            const int length = random.Int(0, static_cast<int>(other.size()) + 1);
            input.insert(input.begin() + place, other.begin(), other.begin() + length);
        }
    }
}

void RunRound(int round, const std::vector<FuzzInput>& seeds) {
    Random random(static_cast<std::uint64_t>(round));
    FuzzInput input = random.Pick(seeds);
    for (int changes = random.Int(0, 6); changes > 0; --changes)
        Change(input, seeds, random);
    try {
        // A copy of the exact size, so that a sanitizer sees the first byte beyond it.
        LLVMFuzzerTestOneInput(FuzzInput(input).data(), input.size());
    } catch (const std::exception& error) {
        throw std::runtime_error("round " + std::to_string(round) + ": " + error.what());
    }
}

void RunAll(const std::vector<FuzzInput>& seeds, bool trace) {
    const auto start = std::chrono::steady_clock::now();
    int round = 0;
    for (; round < ROUNDS && std::chrono::steady_clock::now() - start < TIME_LIMIT; ++round) {
        if (trace) std::cout << round << std::endl;
        RunRound(round, seeds);
    }
    std::cout << round << " inputs" << std::endl;
}

void WriteSeeds(const std::vector<FuzzInput>& seeds, const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    for (std::size_t i = 0; i < seeds.size(); ++i) {
        std::ofstream file(folder / ("seed" + std::to_string(i)), std::ios::binary);
        file.write(reinterpret_cast<const char*>(seeds[i].data()), static_cast<std::streamsize>(seeds[i].size()));
    }
}

}  // namespace
}  // namespace zandrel

int main(int count, char** words) {
    try {
        const std::vector<zandrel::FuzzInput> seeds = zandrel::MakeSeeds();
        const std::string mode = count > 1 ? words[1] : "";
        if (mode == "--write-seeds" && count > 2) {
            zandrel::WriteSeeds(seeds, words[2]);
        } else if (mode == "--round" && count > 2) {
            zandrel::RunRound(std::stoi(words[2]), seeds);
        } else {
            zandrel::RunAll(seeds, mode == "--trace");
        }
    } catch (const std::exception& error) {
        std::cerr << error.what() << std::endl;
        return 1;
    }
    return 0;
}
