// Hands damaged messages to everything that reads from the game's wire, and damaged data to the records of a match, for
// as long as one likes:
//     wire_fuzz [--seconds 600] [--seed 1]
// Ends with an error at the first misreading, crash, hang or growth of memory.

#include <malloc.h>
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <cstring>

#include "tests/match/model/record_fuzzer.h"
#include "tests/support/wire_fuzz.h"

namespace {

constexpr unsigned LongestStepSeconds = 10;
constexpr std::size_t MostGrowthBytes = 32 << 20;

long Option(int count, char** words, const char* name, long standard) {
    for (int i = 1; i + 1 < count; ++i) {
        if (std::strcmp(words[i], name) == 0) return std::atol(words[i + 1]);
    }
    return standard;
}

struct Target {
    const char* name;
    test_support::WireFuzzer fuzzer;
};

}  // namespace

int main(int count, char** words) {
    using Clock = std::chrono::steady_clock;
    const auto seed = std::uint32_t(Option(count, words, "--seed", 1));
    const auto end = Clock::now() + std::chrono::seconds(Option(count, words, "--seconds", 600));
    Target targets[] = {
        {"decoder", {test_support::DecodeMessage, seed}},
        {"client", {test_support::ReceiveAsClient, seed}},
        {"server", {test_support::ReceiveAsServer, seed}},
    };
    TandrelRudivirod::RecordFuzzer records(seed);
    std::size_t settledBytes = 0;
    for (int round = 0; Clock::now() < end; ++round) {
        for (auto& target : targets) {
            alarm(LongestStepSeconds);  // ends the program, should a step hang
            for (int i = 0; i < 100; ++i) target.fuzzer.Step();
        }
        for (int i = 0; i < 100; ++i) records.Step();
        const std::size_t usedBytes = mallinfo2().uordblks;
        if (round == 200) settledBytes = usedBytes;
        if (round > 200 && usedBytes > settledBytes + MostGrowthBytes) {
            std::printf("Memory grows: from %zu to %zu bytes\n", settledBytes, usedBytes);
            return 1;
        }
    }
    for (const auto& [name, fuzzer] : targets) {
        std::printf("%s: %d accepted, %d refused\n", name, fuzzer.Accepted(), fuzzer.Refused());
    }
    std::printf("records: %d accepted, %d refused\n", records.Accepted(), records.Refused());
    return 0;
}
