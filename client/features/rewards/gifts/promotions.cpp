#include "client/features/rewards/gifts/promotions.h"

#include "client/base/util/collections/enum_extensions.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/rest_client_response.h"
#include "client/servers/settings/project_settings.h"

namespace Kestrow::SDK::Services::promos {

std::vector<engine::EnumValue> EnumNames(PromoStatus*) {
    return {{"OK", 0},
            {"KO_INVALID_PROMO", 1},
            {"KO_EXPIRED", 2},
            {"KO_INVALID_FILTER", 3},
            {"KO_ALREADY_GRANTED", 4},
            {"KO_LIMIT_REACHED", 5},
            {"KO_LIMIT_REACHED_RECEIVER", 6},
            {"KO_LIMIT_REACHED_SENDER", 7}};
}

}  // namespace Kestrow::SDK::Services::promos

namespace KestrowLib {

using namespace Kestrow::SDK::Extensions;

void FastPromo::UpdateObject(const ServerObject& source) {
    Uid = source.GetString("uid");
    source.Read("benefits", Benefits);
}

void FastPromoResponse::UpdateObject(const ServerObject& source) {
    source.Read("fastPromo", Promo);
    Status = EnumExtensions::ToEnumDefault(source.GetString("status"), PromoStatus::KO_INVALID_PROMO);
}

std::string FastPromoResponse::StatusKey() const { return "PopupKWPromo.Status." + EnumExtensions::ToString(Status); }

std::pair<std::string, engine::Table> PromoCall(const std::string& uid) {
    const std::string game = std::to_string(ProjectSettings::GetGameId());
    return {RESTClient::MakePath("/game/{0}/promo/{1}", {game, uid}), {{"giftForce", "true"}}};
}

engine::Task<FastPromoResponse> OpenPromo(std::string uid, std::string key) {
    const auto [path, query] = PromoCall(uid);
    return key.empty() ? Backend::Post<FastPromoResponse>(path, query)
                       : Backend::PostByKey<FastPromoResponse>(key, path, query);
}

engine::Task<std::vector<FastPromo>> GetPromosByUId(std::vector<std::string> uids) {
    const std::string path = "/game/" + std::to_string(ProjectSettings::GetGameId()) + "/promos";
    const engine::Table query{{"promos", engine::ValueList(uids.begin(), uids.end())}};
    co_return co_await Backend::Get<std::vector<FastPromo>>(path, query);
}

}  // namespace KestrowLib
