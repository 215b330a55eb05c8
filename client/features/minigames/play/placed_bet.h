#pragma once

#include <cstdint>
#include <optional>

#include "client/features/minigames/records/minigame_records.h"
#include "client/shell/app/game_controller.h"

namespace KestrowLib::Minigames {

/// A bet on its way: the screen shows it as spent before the server has answered, and then its counters stand still as
/// long as this lives. Who ends without an answer has the money back, whatever has ended it: a closed popup, a travel,
/// an error.
///   bet_.emplace(CurrencyType::Coins, 500);
///   bet_->Settle(play.Extract);   // it was played
///   bet_.reset();                 // the player has seen what it brought
class PlacedBet {
public:
    /// Without an amount, as with a ticket, only the counters stand still.
    explicit PlacedBet(KestrowLib::CurrencyType currency = KestrowLib::CurrencyType::Coins, std::int64_t amount = 0);
    ~PlacedBet();
    PlacedBet(const PlacedBet&) = delete;
    PlacedBet& operator=(const PlacedBet&) = delete;

    /// What the server says the player has now. The counters tell it when this ends.
    void Settle(const REST::Minigames::UserExtractWrapper& balances);
    /// The bet was played, but the answer has no balances: the game server is asked for them.
    void Settle();
    /// These balances differ from the one that the bet was taken from.
    bool HasChanged(const REST::Minigames::UserExtractWrapper& balances) const;

private:
    const KestrowLib::CurrencyType currency_;
    std::int64_t amount_;
    std::int64_t player_ = 0, version_ = 0, balance_ = 0;  ///< that it was taken from
    std::optional<MutedNotifications> silence_;
};

}  // namespace KestrowLib::Minigames
