#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "client/base/core/serialization/hashable.h"

namespace KestrowLib {

/// A reward that the backend grants for a number of actions, at most every so often or up to a limit, such as one for
/// watching adverts.
struct PeriodicAction : Kestrow::SDK::Serialization::Record<PeriodicAction> {
    std::int32_t Id = -1;
    std::string Description;
    engine::ValueList Benefits;  ///< tables; the wallet knows what they mean
    std::int32_t Amount = -1;    ///< of actions for one reward
    std::int64_t EveryMs = 0;
    std::int32_t GivenLimit = -1;

    static void Describe(ClassBuilder<PeriodicAction>& type);
};

/// What a campaign's command asks for.
struct PeriodicActionParameters : Kestrow::SDK::Serialization::Record<PeriodicActionParameters> {
    std::string PeriodicAction;  ///< its name
    std::int32_t IdBenefit = -1;
    std::int32_t IncAmount = 1;  ///< how many actions this call counts

    static void Describe(ClassBuilder<PeriodicActionParameters>& type);

    /// Where to post them to. Throws an engine::EngineException for a name that can't stand in a path.
    std::string GetPath(std::int32_t gameId) const;
};

enum class PeriodicActionResultType : std::int32_t {
    OK_BENEFIT_GRANTED,
    OK_NEED_MORE_ACTIONS,
    KO_NEED_MORE_TIME,
    KO_LIMIT_REACHED
};
std::vector<engine::EnumValue> EnumNames(PeriodicActionResultType*);

/// What came of it.
struct PeriodicActionResponse : Kestrow::SDK::Serialization::Record<PeriodicActionResponse> {
    PeriodicActionResponse() = default;
    explicit PeriodicActionResponse(const engine::Table& answer) { FromHash(answer, true); }

    bool IsGranted = false;
    PeriodicActionResultType Status = PeriodicActionResultType::OK_BENEFIT_GRANTED;
    KestrowLib::PeriodicAction PeriodicAction;
    std::int64_t Amount = 0;  ///< of actions counted so far
    std::int64_t LastUpdate = 0;
    std::int64_t TotalGiven = 0;

    static void Describe(ClassBuilder<PeriodicActionResponse>& type);
};

}  // namespace KestrowLib
