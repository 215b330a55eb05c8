#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "client/match/model/model/game_status.h"
#include "client/match/model/model/match_result.h"
#include "client/servers/net/users/player_status.h"
#include "engine/base/random.h"
#include "sandbox/game_server/match_records.h"
#include "sandbox/rules/bot.h"

namespace TandrelRudivirod {

/// Hands damaged data of a match to the records that read it: values of wrong types, missing keys, torn arrays.
class RecordFuzzer {
public:
    explicit RecordFuzzer(std::uint32_t seed) : random_(seed) {
        sandbox::rules::Match match({.seats = 4}, sandbox::rules::Dice(seed));
        const sandbox::MatchRecords records(match);
        sandbox::rules::Bot bot(seed);
        match.Start();
        for (int i = 0; i < 60 && !match.HasEnded(); ++i) {
            bot.Play(match);
            if (i % 10 == 0) sound_.push_back(records.Board());
            sound_.push_back(records.Status());
            sound_.push_back(records.Remaining());
        }
    }

    void Step() {
        const engine::GameServerObject& sound = sound_[std::size_t(random_.Below(int(sound_.size())))];
        const auto damaged = Damage(sound);
        const auto* object = damaged.If<engine::GameServerObject>();
        try {
            Read(object ? *object : engine::GameServerObject(nullptr));
            ++accepted_;
        } catch (const std::exception&) {
            ++refused_;
        }
    }

    int Accepted() const { return accepted_; }
    int Refused() const { return refused_; }

private:
    using Value = engine::GameServerValue;

    Value Damage(const Value& value) {
        if (random_.Below(100) == 0) return Strange();
        if (const auto* object = value.If<engine::GameServerObject>()) {
            engine::GameServerObject damaged;
            for (const auto& [key, content] : *object)
                if (random_.Below(200) != 0) damaged.Put(key, Damage(content));
            return damaged;
        }
        if (const auto* array = value.If<engine::GameServerArray>()) {
            engine::GameServerArray damaged;
            for (const Value& content : *array)
                if (random_.Below(200) != 0) damaged.Add(Damage(content));
            return damaged;
        }
        return value;
    }

    Value Strange() {
        const Value strange[] = {nullptr,
                                 true,
                                 std::uint8_t(255),
                                 std::int16_t(-1),
                                 -2'000'000'000,
                                 2'000'000'000,
                                 std::int64_t(1) << 62,
                                 0.5,
                                 "",
                                 "KILL,BRIDGE",
                                 "99999999999999999999",
                                 std::vector<std::int32_t>{-1},
                                 std::vector<std::string>{"", "7"},
                                 engine::GameServerArray::Of(engine::GameServerArray(), nullptr, 1),
                                 engine::GameServerObject(),
                                 sound_.front()};
        return strange[random_.Below(int(std::size(strange)))];
    }

    /// As every variable and event of a match in turn.
    static void Read(const engine::GameServerObject& object) {
        using namespace Domain::Models;
        const auto status = GameStatus::CreateOrEmpty(object);
        status.GetCurrentDiceRoll();
        status.GetLastPawnFromZone(status.PlayerTurnZone);
        PlayerStatus::CreateOrEmpty(object);
        GameConfig::CreateOrEmpty(object);
        TurnTimer::CreateOrEmpty(object);
        MatchResult::CreateOrEmpty(object);

        const auto board = Board::CreateOrEmpty(object);
        for (const Player& player : status.Players)
            for (const Pawn& pawn : player.Pawns) board.Find(pawn.SquareId);

        auto roll = DiceRollToMovement::CreateOrEmpty(object);
        roll.HasMandatoryMovement();
        roll.HasToRemoveBridge();
        for (const Pawn& pawn : roll.GetSelectablePawns())
            for (const Movement& movement : *roll.GetPossibleMovementsForPawn(pawn.PawnId)) movement.ToString();
    }

    engine::Random random_;
    std::vector<engine::GameServerObject> sound_;
    int accepted_ = 0;
    int refused_ = 0;
};

}  // namespace TandrelRudivirod
