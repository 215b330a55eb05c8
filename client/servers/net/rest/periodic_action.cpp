#include "client/servers/net/rest/periodic_action.h"

#include "client/servers/net/rest/rest_client.h"

namespace KestrowLib {

void PeriodicAction::Describe(ClassBuilder<PeriodicAction>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("id", &PeriodicAction::Id)
        .Field("description", &PeriodicAction::Description)
        .Field("benefits", &PeriodicAction::Benefits)
        .Field("amount", &PeriodicAction::Amount)
        .Field("everyMs", &PeriodicAction::EveryMs)
        .Field("givenLimit", &PeriodicAction::GivenLimit);
}

void PeriodicActionParameters::Describe(ClassBuilder<PeriodicActionParameters>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("periodicAction", &PeriodicActionParameters::PeriodicAction)
        .Field("idBenefit", &PeriodicActionParameters::IdBenefit)
        .Field("incAmount", &PeriodicActionParameters::IncAmount);
}

std::string PeriodicActionParameters::GetPath(std::int32_t gameId) const {
    return RESTClient::MakePath("/game/{0}/periodicAction/{1}", {std::to_string(gameId), PeriodicAction});
}

std::vector<engine::EnumValue> EnumNames(PeriodicActionResultType*) {
    return {{"OK_BENEFIT_GRANTED", 0}, {"OK_NEED_MORE_ACTIONS", 1}, {"KO_NEED_MORE_TIME", 2}, {"KO_LIMIT_REACHED", 3}};
}

void PeriodicActionResponse::Describe(ClassBuilder<PeriodicActionResponse>& type) {
    type.With(CaseBehaviourAttribute(CaseBehaviourType::None))
        .Field("isGranted", &PeriodicActionResponse::IsGranted)
        .Field("status", &PeriodicActionResponse::Status)
        .Field("periodicAction", &PeriodicActionResponse::PeriodicAction)
        .Field("amount", &PeriodicActionResponse::Amount)
        .Field("lastUpdate", &PeriodicActionResponse::LastUpdate)
        .Field("totalGiven", &PeriodicActionResponse::TotalGiven);
}

}  // namespace KestrowLib
