#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "engine/tasks/task.h"

namespace KestrowLib {

/// Something that the player pays for, over a line that may lose the answer. It is done once: when no answer has come,
/// the servers are asked whether it was done, and as long as nobody says so, the next try begins with that question.
///   const std::optional<bool> isBought = co_await purchase_.Try(buy, isOwned);
/// Copies stand for the same payment.
class PaidOnce {
public:
    /// Whether it is done; nothing without an answer.
    using Step = std::function<engine::Task<std::optional<bool>>()>;

    /// In doubt: somebody has begun with it, and nobody knows how it ended.
    explicit PaidOnce(bool isInDoubt = false) : isInDoubt_(std::make_shared<bool>(isInDoubt)) {}

    /// Nothing when nobody knows yet.
    engine::Task<std::optional<bool>> Try(Step pay, Step look) const { return Try(isInDoubt_, pay, look); }
    /// Pays nothing, but finds out what became of the last try; false without one.
    engine::Task<std::optional<bool>> Settle(Step look) const { return Settle(isInDoubt_, look); }
    bool IsInDoubt() const { return *isInDoubt_; }

private:
    using Doubt = std::shared_ptr<bool>;
    static engine::Task<std::optional<bool>> Try(Doubt isInDoubt, Step pay, Step look);
    static engine::Task<std::optional<bool>> Settle(Doubt isInDoubt, Step look);

    Doubt isInDoubt_;
};

}  // namespace KestrowLib
