#include "client/features/rewards/gifts/gift_model.h"

#include <algorithm>

#include "engine/data/json.h"

namespace KestrowLib {
namespace {

namespace BenefitUtils = Kestrow::SDK::ApiRest::Common::Models::BenefitUtils;

/// In the order of ReasonEnum.
constexpr std::string_view Reasons[] = {"give.admin",
                                        "give.levelUp",
                                        "give.affiliate",
                                        "give.server",
                                        "give.friend.gift",
                                        "give.friend.buy",
                                        "give.friend.payment",
                                        "give.friend.inventary",
                                        "give.rankweek.winner",
                                        "bingo.card.gift",
                                        "give.request",
                                        "restaurant.freespin",
                                        "give.tournament.winner",
                                        "give.subscription",
                                        "give.fastPromo",
                                        "give.luckyBall",
                                        "give.action",
                                        "give.minigame",
                                        "give.chest",
                                        "give.quiz",
                                        "wof.mysteryPrize",
                                        "tandrelSlots.free.spins",
                                        "affiliate.install",
                                        "guest.merge",
                                        "give.bingoTournament.winner"};

}  // namespace

void GiftModel::UpdateObject(const ServerObject& source) {
    source_ = source;
    Id = source.GetInt("id", -1);
    Message = source.GetString("message");
    Aggregation = source.GetInt("aggregation", 1);
    Value = source.GetInt("value", -1);
    source.Read("sender", Sender);
    source.Read("item", Item);
    source.Read("benefit", Benefit);
    type_ = BenefitUtils::GetBenefitTypeEnum(source.GetString("type"));
    description_ = BenefitUtils::GetBenefitDesc(source.GetString("description"));
    const auto reason = std::ranges::find(Reasons, source.GetString("reason"));
    if (reason != std::end(Reasons)) Reason = ReasonEnum(reason - std::begin(Reasons));
}

std::string GiftModel::CustomMessage() const {
    const auto message = engine::ParseJsonTable(Message);
    const auto* const text = message && !message->IsEmpty() ? message->begin()->second.If<std::string>() : nullptr;
    return text ? *text : std::string();
}

engine::Value GiftModel::HeldValue() const {
    const auto held = [](std::shared_ptr<engine::Tracked> object) {
        return object ? engine::Value(std::move(object)) : engine::Value();
    };
    switch (type_) {
        case Core::BenefitTypeEnum::Graphic:
            return held(GraphicResourcesData::CreateOrNull(source_.GetObject("graphic")));
        case Core::BenefitTypeEnum::Int:
            return source_.GetInt("value", 0);
        case Core::BenefitTypeEnum::String:
            return source_.GetString("value");
        case Core::BenefitTypeEnum::Item:
            return held(Item);
        case Core::BenefitTypeEnum::Double:
            return source_.GetDouble("value", 0);
        default:
            return {};
    }
}

}  // namespace KestrowLib
