#pragma once

#include <cstdint>
#include <functional>
#include <random>
#include <span>
#include <vector>

#include "engine/net/game_server_object.h"

namespace test_support {

/// One value of every kind that the game server knows.
engine::GameServerObject SampleObject();

using WireBytes = std::vector<std::uint8_t>;

/// What takes in bytes from outside. Answers whether it accepted them; throws when it misread them.
using WireReader = bool (*)(const WireBytes& bytes);

bool DecodeMessage(const WireBytes& bytes);
/// A client that sits in a room gets them from its server.
bool ReceiveAsClient(const WireBytes& bytes);
/// A server gets them from a user that has logged in.
bool ReceiveAsServer(const WireBytes& bytes);

/// Hands damaged messages to a reader. The same seed gives the same messages.
class WireFuzzer {
public:
    WireFuzzer(WireReader reader, std::uint32_t seed);

    void Step();

    int Accepted() const { return accepted_; }
    int Refused() const { return refused_; }

private:
    std::size_t Below(std::size_t limit) { return limit ? random_() % limit : 0; }
    void Damage(WireBytes& bytes);

    WireReader reader_;
    std::mt19937 random_;
    std::vector<WireBytes> messages_;
    int accepted_ = 0;
    int refused_ = 0;
};

}  // namespace test_support
