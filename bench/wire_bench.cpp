/*
 * Measures how fast the codec turns one match-sized object into bytes and back. The encoding
 * benchmark writes the object again and again into one buffer. The decoding benchmark encodes it
 * once before the timing starts and then reads the same bytes each time. Both report objects and
 * bytes per second beside the time of an iteration.
 */
#include <benchmark/benchmark.h>

#include "engine/net/frame_channel.h"
#include "engine/net/game_server_codec.h"

namespace {

using namespace engine;

// Objects handled in one iteration. A time of 50 ms therefore means 5 microseconds for each
// object.
constexpr int Objects = 10'000;

/// As large as the status of a match of four: some 250 values.
GameServerObject MatchStatus() {
    GameServerArray players;
    for (int zone = 0; zone < 4; ++zone) {
        GameServerArray pawns;
        for (int id = 0; id < 4; ++id) {
            pawns.Add(GameServerObject{{"pawnId", GameServerObject{{"id", id}, {"zone", zone}}},
                                       {"square", GameServerObject{{"zone", zone}, {"zonePosition", id * 3}}}});
        }
        const GameServerObject die{{"diceValue", 3}, {"used", false}};
        const GameServerObject roll{{"dices", GameServerArray::Of(die, die)}};
        players.Add(GameServerObject{
            {"zone", zone}, {"pawns", pawns}, {"diceContainer", GameServerObject{{"currentDiceRoll", roll}}}});
    }
    return {{"players", players},          {"playerTurnZone", 2},  {"state", "PREPARING_MOVE"},
            {"previousState", "END_TURN"}, {"action", "END_TURN"}, {"endTurnReason", "NONE"},
            {"lastInvalidExtraMove", -1}};
}

void EncodeObjects(benchmark::State& state) {
    const auto status = MatchStatus();
    Frame bytes;
    for (auto _ : state) {
        for (int i = 0; i < Objects; ++i) {
            // The buffer starts empty for each object, so that its size after the loop is that of
            // one object, which the byte rate below multiplies.
            bytes.clear();
            GameServerCodec::Encode(status, bytes);
            benchmark::DoNotOptimize(bytes.data());
        }
    }
    state.SetItemsProcessed(state.iterations() * Objects);
    state.SetBytesProcessed(state.iterations() * Objects * std::int64_t(bytes.size()));
}
BENCHMARK(EncodeObjects)->Unit(benchmark::kMillisecond);

void DecodeObjects(benchmark::State& state) {
    Frame bytes;
    GameServerCodec::Encode(MatchStatus(), bytes);
    for (auto _ : state) {
        // The decoded object is used nowhere else; DoNotOptimize keeps the compiler from dropping
        // the work.
        for (int i = 0; i < Objects; ++i) benchmark::DoNotOptimize(GameServerCodec::Decode(bytes));
    }
    state.SetItemsProcessed(state.iterations() * Objects);
    state.SetBytesProcessed(state.iterations() * Objects * std::int64_t(bytes.size()));
}
BENCHMARK(DecodeObjects)->Unit(benchmark::kMillisecond);

}  // namespace
