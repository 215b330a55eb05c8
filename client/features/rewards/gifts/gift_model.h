#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "client/features/goods/records/older_benefit.h"
#include "client/servers/net/users/user_records.h"

namespace KestrowLib {

/// A present that waits at the backend until the player takes it. What is in it, itself or its Benefit tells.
struct GiftModel : ServerObjectWrapper<GiftModel, engine::Tracked, Core::IGive> {
    enum class ReasonEnum : std::int32_t {
        GIVE_ADMIN,
        GIVE_LEVELUP,
        GIVE_AFFILIATE,
        GIVE_SERVER,
        GIVE_FRIEND_GIFT,
        GIVE_FRIEND_BUY,
        GIVE_FRIEND_PAYMENT,
        GIVE_FRIEND_INVENTARY,
        GIVE_RANKWEEK_WINNER,
        BINGO_CARD_GIFT,
        GIVE_REQUEST,
        RESTAURANT_FREESPIN,
        GIVE_TOURNAMENT_WINNER,
        GIVE_SUBSCRIPTION,
        GIVE_FASTPROMO,
        GIVE_LUCKYBALL,
        GIVE_ACTION,
        GIVE_MINIGAME,
        GIVE_CHEST,
        GIVE_QUIZ,
        WOF_MYSTERYPRIZE,
        TANDRELSLOTS_FREE_SPIN,
        AFFILIATE_INSTALL,
        GUEST_MERGE,
        GIVE_BINGOTOURNAMENT_WINNER
    };

    std::int32_t Id = -1;
    std::int32_t Value = -1;
    std::int32_t Aggregation = 1;  ///< how many times it is given
    ReasonEnum Reason = ReasonEnum::GIVE_ADMIN;
    std::string Message;  ///< JSON, see CustomMessage
    std::optional<User> Sender;
    std::shared_ptr<KestrowLib::Item> Item;
    std::shared_ptr<BenefitWrapper> Benefit;

    /// What whoever gave it has written; mostly nothing.
    std::string CustomMessage() const;
    /// What the player gets.
    const Core::IGive& Give() const { return Benefit ? static_cast<const Core::IGive&>(*Benefit) : *this; }

    Core::BenefitTypeEnum GiveTypeEnum() const override { return type_; }
    Core::BenefitDesc GiveDesc() const override { return description_; }
    std::int32_t Amount() const override { return 1; }

    void UpdateObject(const ServerObject& source);

protected:
    engine::Value HeldValue() const override;

private:
    Core::BenefitTypeEnum type_ = Core::BenefitTypeEnum::Unknown;
    Core::BenefitDesc description_ = Core::BenefitDesc::Unkown;
    ServerObject source_;
};
using GiftPtr = std::shared_ptr<const GiftModel>;

/// One that a step of the tutorial only shows: a picture of the game.
struct TutorialClientGift {
    std::string SpriteName;
};

}  // namespace KestrowLib
