#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/features/goods/records/older_benefit.h"
#include "client/servers/net/records/server_object_wrapper.h"
#include "engine/tasks/task.h"

namespace Kestrow::SDK::Services::promos {

/// What the backend says to somebody who opens a promotion.
enum class PromoStatus : std::int32_t {
    OK,
    KO_INVALID_PROMO,
    KO_EXPIRED,
    KO_INVALID_FILTER,
    KO_ALREADY_GRANTED,
    KO_LIMIT_REACHED,
    KO_LIMIT_REACHED_RECEIVER,
    KO_LIMIT_REACHED_SENDER
};
std::vector<engine::EnumValue> EnumNames(PromoStatus*);

}  // namespace Kestrow::SDK::Services::promos

namespace KestrowLib {

/// What opening it gives.
struct FastPromo : ServerObjectWrapper<FastPromo> {
    std::string Uid;
    std::vector<BenefitQuantity> Benefits;

    void UpdateObject(const ServerObject& source);
};

/// What came of a promotion. Whoever doesn't get what it gives reads a text for why not.
struct FastPromoResponse : ServerObjectWrapper<FastPromoResponse> {
    using PromoStatus = Kestrow::SDK::Services::promos::PromoStatus;

    PromoStatus Status = PromoStatus::KO_INVALID_PROMO;
    std::optional<FastPromo> Promo;

    bool IsGranted() const { return Status == PromoStatus::OK; }
    /// The key of that text.
    std::string StatusKey() const;
    void UpdateObject(const ServerObject& source);
};

/// Gives the player what a promotion promises: a present behind a link or a push message, the picture of a guest. Fails
/// as all calls of the backend do; then it can be opened again, with the same key if the first answer may have got
/// lost.
engine::Task<FastPromoResponse> OpenPromo(std::string uid, std::string key = {});
/// The path and the query of that call.
std::pair<std::string, engine::Table> PromoCall(const std::string& uid);
/// To show what they give before one is opened.
engine::Task<std::vector<FastPromo>> GetPromosByUId(std::vector<std::string> uids);

}  // namespace KestrowLib
