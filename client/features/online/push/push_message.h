#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "client/base/core/neighbours/neighbour.h"
#include "engine/culture/date_time.h"
#include "engine/data/value.h"
#include "engine/tasks/task.h"

namespace Kestrow::SDK::Services::OnlineSystem {

/// What becomes of push messages, as the backend counts it.
enum class OnlineMessageStat { PROCESSED, IGNORED, CTA, EXPIRED };
std::vector<engine::EnumValue> EnumNames(OnlineMessageStat*);

/// What came of a message that the player acted on.
struct MessageOutcome {
    bool isDone = true;     ///< all that it promised is the player's
    bool isOver = true;     ///< it has nothing more to give; false when it may have another time
    std::string problem{};  ///< the key of a text that says why not, if the server said so
};

/// A message to the player: texts, perhaps a gift, perhaps a campaign to show.
class OnlineSystemPushMessageHandle : public virtual engine::Tracked {
public:
    OnlineSystemPushMessageHandle(std::string id, engine::Table data);

    const std::string Id;
    const engine::Table Data;  ///< texts by their names, as the backend sent them
    const std::string Title, Body, Icon, Caption;
    const std::string Promo;  ///< the gift; empty without one
    /// The account that it is for. 0 is nobody.
    const std::int64_t IdUser;
    /// The message wants to be seen also while the game is on.
    const bool ShowOnOpen;

    bool HasGift() const { return !Promo.empty(); }
    bool HasCampaign() const { return Data.Contains("campaignData"); }
    bool IsExpired() const;
    bool IsForPlayer() const;

    /// Opens the gift, then shows the campaign; for nobody but the player that it is for.
    engine::Task<MessageOutcome> CallToAction();
    /// Tells the backend. It is counted once, or not at all.
    void Count(OnlineMessageStat stat) const;

private:
    std::optional<engine::DateTime> expires_;
};

/// Where messages wait for the player.
class IInbox : public KestrowLib::Neighbour<IInbox> {
public:
    virtual void AddInboxMessage(std::shared_ptr<OnlineSystemPushMessageHandle>) {}
};

}  // namespace Kestrow::SDK::Services::OnlineSystem
