#pragma once

#include <cstdint>
#include <optional>
#include <utility>

#include "client/base/core/neighbours/neighbour.h"

namespace KestrowLib {

enum class CurrencyType : int;

/// The questions of the day.
class IQuiz : public Neighbour<IQuiz> {
public:
    /// Asks for the next ones.
    virtual void InitQuiz() {}
    /// What an attempt costs beyond the free one; nothing while no questions are known.
    virtual std::optional<std::pair<CurrencyType, std::int64_t>> NextCost() const { return std::nullopt; }
};

}  // namespace KestrowLib
