#pragma once

#include <memory>
#include <string>

#include "engine/base/delegate.h"
#include "engine/data/value.h"

namespace Kestrow::SDK::Campaign {

/// A moment of the game, as it is told to the campaigns. Whoever told it hears exactly once what became of it: in the
/// frame after everybody has let go of the knock, whether it was answered, refused, forgotten or overtaken by events.
/// So nobody who handles one has to think of the answer, and nobody who waits for it stays locked.
class KnockData {
public:
    using Completed = engine::Delegate<void(bool isProcessed)>;
    static constexpr const char* None = "NONE";

    explicit KnockData(std::string decisionPoint, engine::Table clientData = {}, Completed onKnockCompleted = {},
                       engine::Table metaData = {});
    ~KnockData();
    KnockData(const KnockData&) = delete;

    const std::string DecisionPoint;  ///< its name, such as "NO_COINS"
    const engine::Table ClientData;   ///< what the backend chooses by
    const engine::Table MetaData;     ///< for the page that is shown

    /// The answer: the player has been given something, or is elsewhere by now. Whoever hears false may offer something
    /// of their own.
    bool CampaignHandledKnock = false;
    /// The backend could be asked, also when it has nothing for this moment.
    bool IsKnownToBackend = false;

private:
    Completed onKnockCompleted_;
};
using KnockPtr = std::shared_ptr<KnockData>;

}  // namespace Kestrow::SDK::Campaign
