#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "client/features/goods/records/older_benefit.h"

namespace KestrowLib {

/// A present that waits at the game server until the player takes it. Equal are those with one id.
class Gift : public ServerObjectWrapper<Gift, engine::Tracked> {
public:
    enum class ReasonType : std::int32_t {
        Unkown = -1,
        Admin,
        LevelUp,
        Affiliate,
        Server,
        FriendBuy,
        FriendPayment,
        FriendInventory,
        RankWeekWinner,
        BingoCardGift,
        RequestGift,
        RestaurantSlotsFreeSpins,
        TournamentWinner,
        Subscription,
        FastPromo,
        LuckyBallWin,
        Action,
        MiniGameWin,
        WOFMysteryPrize,
        TandrelSlotsFreeSpins,
        GIVE_BINGOTOURNAMENT_WINNER
    };

    std::int64_t Id = -1;
    ReasonType Reason = ReasonType::Unkown;
    std::string ReasonRaw, Message;
    std::int32_t Amount = -1;
    bool IsPetition = false;  ///< somebody asks for it
    std::optional<Core::Benefit> Benefit;

    bool IsUsed = false;
    engine::Delegate<void()> OnAccepted;

    /// With the number of them, if there are several.
    std::string GetLocalTitle() const;
    std::string GetLocalDescription() const;

    void Accept();
    /// Once the player has read what it is. Not twice, and not without a scene.
    void AcceptWithDialog();

    void UpdateObject(const ServerObject& source);
    bool operator==(const Gift& other) const { return Id == other.Id; }
};

}  // namespace KestrowLib
